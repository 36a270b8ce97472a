// Which beams of the fixture a channel acts on: those that it lists by number, or all of them if it lists none. The
// fine half of a pair acts where its coarse half does. Whoever adds, removes or changes channels or beams decides it
// here.
//
// A channel keeps what the author has set, or follows the rule, which `hasGivenBeams` marks:
// 1. The channels of a type get one beam each, in their order. The only one of its type gets all, and so do all of a
//    type that isn't repeated for each beam, such as Gobo.
// 2. What the author has set takes one place in that order. A master, which is for all beams or for the first ones,
//    takes none, except beside a single other channel: that one keeps its beam.
// 3. What the author chooses, or a file says, follows the rule if it is just what the rule gives.
// 4. Where two or more channels of a type all act on all beams, as in libraries from before there were beams, a new one
//    does, too.
// 5. If the author has set only one channel of a type, masters aside, and it has just the beam of its place in the
//    order, its copies follow the rule, and so does the channel itself once a drag changes its place.
// White, amber and ultraviolet are emitters: they belong to the beam of the colours that they stand with.
#pragma once

#include "editor/model/CMode.h"

namespace zephora {

struct FixtureProperties;

// A channel names its beams by one byte each.
constexpr int kMaxBeamCount = 256;

bool actsOnBeam(const CZFLChannel& channel, int beam);
// Marks the channels that follow the rule in a mode from a file.
void findGivenBeams(CMode& mode);
// The author's choice among the fixture's beams, which are no longer withdrawn then. An empty list means all beams.
void assignBeams(CMode& mode, CChannel& channel, const QVector<quint8>& beams, FixtureProperties& fixture);

// Call this after a channel has come to a type. It keeps its beams unless it is marked.
void giveBeams(CMode& mode, CChannel& channel, FixtureProperties& fixture);
// The channel of point 5, or null if there is none.
CChannel* channelAtItsPlace(const CMode& mode, ChannelType type);
// Call this after channels of a type have gone. One that would get a beam beyond the first `limit` keeps its own.
// Returns how many beams the fixture needs for them.
int shareBeams(CMode& mode, ChannelType type, int limit = kMaxBeamCount);
// Call this after a channel of a type has moved. A master and a single other channel keep their beams in either order.
void reorderBeams(CMode& mode, ChannelType type);

// One more than the highest beam number in the mode.
int namedBeamCount(const CMode& mode);
// Adds beams, to the right of the others, until there are `count`.
void provideBeams(FixtureProperties& fixture, int count);
// Removes the last beams again as far as provideBeams has added them, but leaves `count`.
void withdrawBeams(FixtureProperties& fixture, int count);
// Forgets beams that the fixture doesn't have. A channel that would be left without any keeps its list, since an empty
// one would mean all.
void dropMissingBeams(CZFLChannel& channel, int beamCount);

} // namespace zephora
