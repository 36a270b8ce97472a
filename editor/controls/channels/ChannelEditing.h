// What the channel strip does to the channels of a mode, without any window. Every function leaves the links free of
// dangling pointers and the stored positions up to date.
#pragma once

#include "editor/model/CMode.h"

namespace zephora {

struct FixtureProperties;

// Replaces "&", "+", "%" and "-", and appends a number if another channel of the mode has the name.
void makeNameUnique(const CMode& mode, CChannel& channel);

// These two name and number the new channel, decide which beams it acts on, and return it. `position` may be the
// channel count. A copy is linked as its source is.
CChannel& insertChannel(CMode& mode, int position, ChannelType type, const QString& name, FixtureProperties& fixture);
CChannel& insertChannelCopy(CMode& mode, int position, const CChannel& source, FixtureProperties& fixture);

// A coarse channel takes its fine channel with it; the partner of a fine channel becomes an 8-bit channel.
void removeChannel(CMode& mode, int index);
// The channel ends up at position `to`.
void moveChannel(CMode& mode, int from, int to);
void retypeChannel(CMode& mode, CChannel& channel, ChannelType type, const QString& name, FixtureProperties& fixture);

// Makes a channel the coarse half of a 16-bit pair; the fine half follows it.
void addFine(CMode& mode, int index);
// Returns false, and changes nothing, if the channel has no fine half.
bool removeFine(CMode& mode, int index);

// The second preset group is made when it is first needed, and kept when the mode is switched off.
void setTwoPresets(CChannel& channel, bool on);

} // namespace zephora
