// Text libraries name an icon by a category letter and a word ("JIntensity"), the model by its path.
#pragma once

#include "editor/formats/text/Function2002.h"

namespace zephora {

class CZFLPreset;

// The icon path for a name. An unknown name becomes a file of the "Undef" folder.
QString translateIconFrom2002(const QString& name, FunctionCode2002 code);
// The name for a preset's icon. An unknown path leaves its file name.
QString iconNameFor2002(const CZFLPreset& preset);

} // namespace zephora
