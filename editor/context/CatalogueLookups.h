// The explanation of a preset function, and the places of the channel types in the effect palette.
#pragma once

#include "editor/model/ChannelType.h"
#include "editor/model/PresetFunction.h"

namespace zephora {

// The sentence that the property dialogs show, in the current language; empty for functions without one.
QString effectHelpText(PresetFunction function);

// The type at a place of the channel-type list: ChannelTemplate::listPosition + 8. Undef for the rows that stand for
// several channels, and outside the list.
ChannelType channelTypeFromListPos(int position);
// The row of the effect palette that holds a type; 0 for types without a row of their own.
int channelStyleIndex(ChannelType type);

} // namespace zephora
