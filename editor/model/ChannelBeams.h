// Which beams of the fixture a channel acts on: those that it lists by number, or all of them if it lists none. The
// fine half of a pair acts where its coarse half does. Whoever adds, removes or changes channels or beams decides it
// here.
//
// Two channels of one type mean two beams, so each gets one of its own. White, amber and ultraviolet are emitters: they
// belong to the beam whose colours stand before them. What a channel gets in this way is marked by `hasGivenBeams` and
// taken back when the other channels go; what the user or a file says stays.
#pragma once

#include "editor/model/CMode.h"

namespace zephora {

struct FixtureProperties;

// A channel names its beams by one byte each.
constexpr int kMaxBeamCount = 256;

bool actsOnBeam(const CZFLChannel& channel, int beam);
// The user's choice. An empty list means all beams.
void assignBeams(CChannel& channel, const QVector<quint8>& beams);

// `channel` has come into the mode, or has got another type. The fixture gets the beams that are missing.
void shareBeams(CMode& mode, CChannel& channel, FixtureProperties& fixture);
// `channel` is about to leave the mode or its type.
void returnBeams(CMode& mode, CChannel& channel);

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
