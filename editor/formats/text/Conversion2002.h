// Converts between one mode of a fixture type and the record of a text library.
#pragma once

#include "editor/formats/TextLibraryFile.h"
#include "editor/formats/text/CLibZFL2002.h"

namespace zephora {

// Replaces the fixture type with the record's single mode. Gaps between presets are filled and overlaps removed.
void fromZfl2002(CLibZFL& fixture, const CLibZFL2002& record);

// Nothing if the mode has more than 299 channels. An index that names no mode gives a record without channels.
std::optional<CLibZFL2002> toZfl2002(const CLibZFL& fixture, int modeIndex, ColorExport colors);

} // namespace zephora
