// Converts one preset between the model and a text library.
#pragma once

#include "editor/formats/TextLibraryFile.h"
#include "editor/formats/text/Channel2002.h"

namespace zephora {

class CZFLPreset;

// Fills a fresh preset. DMX values are held within 0 to 255.
void fromZfl2002(CZFLPreset& preset, const zflPreset2002& slot);
zflPreset2002 toZfl2002(const CZFLPreset& preset, ColorExport colors);

} // namespace zephora
