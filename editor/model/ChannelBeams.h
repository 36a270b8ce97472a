// Which beams of the fixture a channel acts on: those that it lists by number, or all of them if it lists none. The
// fine half of a pair acts where its coarse half does. Whoever adds, removes or changes channels or beams decides it
// here.
//
// Two channels of one type mean two beams: each gets one of its own, in the order of the channels. White, amber and
// ultraviolet are emitters: they belong to the beam of the colours that they stand with. Beams that follow this rule
// are marked by `hasGivenBeams` and go on following it, whatever comes, goes or moves. Others were set by the author,
// and stay.
#pragma once

#include "editor/model/CMode.h"

namespace zephora {

struct FixtureProperties;

// A channel names its beams by one byte each.
constexpr int kMaxBeamCount = 256;

bool actsOnBeam(const CZFLChannel& channel, int beam);
// A file doesn't tell which beams follow the rule: those that are just as it would share them out.
void findGivenBeams(CMode& mode);
// The author's choice among the fixture's beams, which are no longer withdrawn then. An empty list means all beams.
void assignBeams(CMode& mode, CChannel& channel, const QVector<quint8>& beams, FixtureProperties& fixture);

// Whether several channels of a type act on all beams and none on a single one, as in libraries from before there were
// beams. A new one should do the same.
bool haveAllBeamsInCommon(const CMode& mode, ChannelType type);
// Call this after channels of a type have come, gone or moved. Returns how many beams the fixture needs for them.
int shareBeams(CMode& mode, ChannelType type);

// These two let a channel keep the beams that the author has set for it when it is moved by Copy, Paste and Delete, in
// any order. While the source is still there, its copy counts as one more channel.
void copyBeams(const CMode& mode, const CChannel& source, CChannel& copy, const FixtureProperties& fixture);
void bequeathBeams(const CMode& mode, const CChannel& leaving);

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
