// The corrections that repair what the rules of CheckRules.h find. Unless a comment says otherwise, they return true on
// success and leave continuous and fine channels alone.
#pragma once

#include "editor/check/CheckRules.h"
#include "editor/model/ChannelType.h"

#include <functional>

namespace zephora {

// Marks the preset that suits the channel's type best as its default. Other marks stay.
bool setDefaultPreset(CZFLChannel& channel);
// Names any channel after its type. Fails for an unknown type.
bool setNameFromType(CZFLChannel& channel);

// Pairs a 16-bit half with the first free opposite half of its type; sound pairs are left alone. Without any free half
// of that type, it becomes an ordinary channel.
bool pairMicroChannel(CZFLMode& mode, CZFLChannel& channel);

// Completes the mix that starts with `first` (Red or Cyan): `insert` must put a channel of the type at the position,
// which is beside the colours that are there.
bool completeColorMix(CZFLMode& mode, ChannelType first, const std::function<void(int position, ChannelType)>& insert);

// Aims each preset at its function's usual target. Those that find none remain in the list.
bool assignTargetChannels(CZFLMode& mode, PresetList& presets);
// Limits the angles of the zoom presets in both groups of any channel.
bool clampZoomToBeamOpening(CZFLChannel& channel, int limit);
// Turns a preset that has the "ShutterOpen" icon and no function into the shutter's only default preset.
bool setShutterOpenDefault(CZFLChannel& channel);
// Gives all presets that do the same as those of a group one label.
bool nameSimilarGroups(CZFLChannel& channel, const SimilarGroups& groups);

// Gives presets without function the one that their icon shows. Returns whether a preset changed, and true for
// continuous and fine channels.
bool assignFunctionsFromIcons(CZFLChannel& channel);
// Repairs one finding per call and returns true once there is none.
bool makeFixPreset(CZFLChannel& channel);

} // namespace zephora
