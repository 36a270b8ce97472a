// The preset icons that stand for a function. Old libraries often have the icon but not the function.
#pragma once

#include "editor/model/ChannelType.h"
#include "editor/model/EnumSet.h"
#include "editor/model/PresetFunction.h"

namespace zephora {

struct IconFunction
{
    const char* fileNames; // separated by blanks
    PresetFunction function;
    // The channel types on which a preset with the icon gets the function if it has none ...
    EnumSet<ChannelType> assignedOn;
    // ... and if it has another.
    EnumSet<ChannelType> repairedOn = assignedOn;
};

// The entry for the file name of an icon path, or null.
const IconFunction* findIconFunction(const QString& icon, Qt::CaseSensitivity sensitivity);

} // namespace zephora
