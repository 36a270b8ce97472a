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
// Appends the usual preset of the channel's type, over the whole DMX range.
bool addDefaultPreset(CZFLChannel& channel);

// Pairs a 16-bit half with the first free opposite half of its type; sound pairs are left alone. Without any free half
// of that type, it becomes an ordinary channel.
bool pairMicroChannel(CZFLMode& mode, CZFLChannel& channel);

// Insert the colours that a mix lacks, beside those it has.
bool completeRgb(CZFLMode& mode);
bool completeCmy(CZFLMode& mode);
// The same for the mix that starts with `first` (Red or Cyan); `insert` must put a channel of the type at the position.
bool completeColorMix(CZFLMode& mode, ChannelType first, const std::function<void(int position, ChannelType)>& insert);

// Aims each preset at the first channel that its function can act on. Those that find none remain in the list.
bool assignTargetChannels(CZFLMode& mode, PresetList& presets);
bool clampZoomToBeamOpening(CZFLChannel& channel, int limit);
// Turns a preset that has the "ShutterOpen" icon and no function into the shutter's only default preset.
bool setShutterOpenDefault(CZFLChannel& channel);
// Gives each of the channel's groups a label that no other preset of the channel bears.
bool nameSimilarGroups(CZFLChannel& channel, const SimilarGroups& groups);

// These three return whether a preset changed.

// Gives presets without function the one that their icon shows. True for continuous and fine channels.
bool assignFunctionsFromIcons(CZFLChannel& channel);
// Replaces a function that contradicts its icon.
bool repairFunctionsFromIcons(CZFLChannel& channel);
bool fixDefaultValues(const PresetList& presets);

// These two repair one finding per call and return true once there is none.

bool makeFixPreset(CZFLChannel& channel);
bool repairBeamAssign(CZFLChannel& channel, int beamCount);

} // namespace zephora
