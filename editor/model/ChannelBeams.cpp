/*
 * Computes the beams that the rule gives to the channels of one type, and writes them to the
 * channels marked with hasGivenBeams. Adding, choosing and reordering first settle the marks and
 * then go through shareBeams, which does the writing. Its result tells provideBeams how many beam
 * positions the fixture needs. Emitters read their beams from the colour channels, so colours have
 * to be settled before them.
 */
#include "editor/model/ChannelBeams.h"

#include "editor/model/CLibZFL.h"
#include "editor/model/ChannelLinks.h"

#include <algorithm>
#include <cmath>

namespace zephora {
namespace {

using Beams = QVector<quint8>;
using Channels = QVector<CChannel*>;

void setBeams(CChannel& channel, const Beams& beams)
{
    channel.beams = beams;
    // The fine half is left out of every list made by channelsOf, so it gets its beams here.
    if (CZFLChannel* const fine = fineHalfOf(channel)) fine->beams = beams;
}

// In their order, without fine halves.
Channels channelsOf(const CMode& mode, ChannelType type)
{
    Channels channels;
    for (int i = 0; i < mode.channelCount(); ++i)
        if (mode.channel(i).type == type && !mode.channel(i).lsb) channels += &mode.channel(i);
    return channels;
}

bool isEmitter(ChannelType type)
{
    return type == ChannelType::WhiteAmber;
}

// Most lamps have the emitters of a beam behind its colours, some before them. Where they stand apart from all colours,
// they take turns like the channels of one colour, unless there are too few for that.
QVector<Beams> beamsOfEmitters(const CMode& mode)
{
    QVector<int> emitters;
    QVector<int> colors;
    for (int i = 0; i < mode.channelCount(); ++i)
        if (const CChannel& channel = mode.channel(i); isColorMixType(channel.type) && !channel.lsb)
            (isEmitter(channel.type) ? emitters : colors) += i;
    // Empty lists mean all beams, which is what emitters get in a mode without colours.
    QVector<Beams> beams(emitters.size());
    if (emitters.isEmpty() || colors.isEmpty()) return beams;

    // Holds at least the last colour channel itself, so the remainder below never divides by zero.
    const Channels heads = channelsOf(mode, mode.channel(colors.last()).type);
    const bool standApart = emitters.first() > colors.last() || emitters.last() < colors.first();
    // True for W RGB W RGB, where each white belongs to the colours after it. In RGB W RGB W it is
    // false, and each white looks back.
    const bool comeFirst = emitters.first() < colors.first() && emitters.last() < colors.last();
    for (int i = 0; i < emitters.size(); ++i) {
        const auto next = std::upper_bound(colors.begin(), colors.end(), emitters[i]);
        // In RGB RGB W W the heads are the two blues, so the whites take the beams of the first
        // and the second. A single white after them doesn't divide evenly and takes those of the
        // last blue.
        if (standApart && emitters.size() % heads.size() == 0)
            beams[i] = heads[i % heads.size()]->beams;
        else
            beams[i] = mode.channel(comeFirst || next == colors.begin() ? *next : next[-1]).beams;
    }
    return beams;
}

bool takesOneBeam(ChannelType type)
{
    return isBeamType(type) && !isEmitter(type);
}

bool isMaster(const CChannel& channel)
{
    // The list 0, 1, 2 ends in its size minus one and so names the first three beams, provided it
    // is in ascending order without duplicates.
    const Beams& beams = channel.beams;
    const bool actsOnFirstOnes = beams.size() > 1 && beams.last() == beams.size() - 1;
    return !channel.hasGivenBeams && (beams.isEmpty() || actsOnFirstOnes);
}

// Points 1 and 2 of the rule, for the first of `count` channels.
QVector<Beams> beamsInOrder(const Channels& channels, int count)
{
    QVector<Beams> beams;
    int place = 0;
    for (const CChannel* channel : channels) {
        beams += Beams{quint8(qMin(place, kMaxBeamCount - 1))};
        // If the middle one of three channels is a master, the others get beams 0 and 1. Of two
        // channels, the master counts as well, so the one behind it gets beam 1.
        if (!isMaster(*channel) || count == 2) ++place;
    }
    return beams;
}

// What the rule gives to each of the channels of one type, with `more` of them to come.
QVector<Beams> beamsByRule(const CMode& mode, const Channels& channels, ChannelType type, int more = 0)
{
    if (isEmitter(type)) return beamsOfEmitters(mode);
    const int count = channels.size() + more;
    return takesOneBeam(type) && count > 1 ? beamsInOrder(channels, count) : QVector<Beams>(channels.size());
}

void findGivenBeams(const CMode& mode, ChannelType type)
{
    const Channels channels = channelsOf(mode, type);
    // Worked out before any mark of this type changes, because isMaster reads the marks.
    const QVector<Beams> beams = beamsByRule(mode, channels, type);
    for (int i = 0; i < channels.size(); ++i)
        channels[i]->hasGivenBeams = channels[i]->beams == beams[i];
}

} // namespace

bool actsOnBeam(const CZFLChannel& channel, int beam)
{
    return channel.beams.isEmpty() || channel.beams.contains(beam);
}

void findGivenBeams(CMode& mode)
{
    for (int type = 0; type < kChannelTypeCount; ++type)
        findGivenBeams(mode, ChannelType(type));
}

void assignBeams(CMode& mode, CChannel& channel, const QVector<quint8>& beams, FixtureProperties& fixture)
{
    setBeams(channel, beams);
    for (const int beam : beams)
        if (beam < fixture.beamPositions.size()) fixture.beamPositions[beam].isProvided = false;
    const Channels channels = channelsOf(mode, channel.type);
    // The channel must belong to the mode and not be a fine half, or indexOf finds nothing. Its
    // old mark doesn't matter, since its place depends on the channels before it.
    channel.hasGivenBeams = beamsByRule(mode, channels, channel.type)[channels.indexOf(&channel)] == beams;
    provideBeams(fixture, shareBeams(mode, channel.type));
}

void giveBeams(CMode& mode, CChannel& channel, FixtureProperties& fixture)
{
    // Beams that were set in another fixture may mean nothing here.
    const int beamCount = qMax(1, fixture.beamPositions.size());
    for (const int beam : qAsConst(channel.beams))
        if (beam >= beamCount) channel.hasGivenBeams = true;
    // Emptied so that the test below sees the channel as acting on all beams. If it stays marked,
    // shareBeams fills in its beams.
    if (channel.hasGivenBeams) setBeams(channel, {});

    // Point 4.
    const Channels channels = channelsOf(mode, channel.type);
    const bool allActOnAll =
        std::all_of(channels.begin(), channels.end(), [](auto* each) { return each->beams.isEmpty(); });
    // More than two, since the new channel is already counted. Unmarked, it stays on all beams
    // like the others, whereas the second of two gets a beam of its own.
    if (takesOneBeam(channel.type) && channels.size() > 2 && allActOnAll) channel.hasGivenBeams = false;
    provideBeams(fixture, shareBeams(mode, channel.type));
}

CChannel* channelAtItsPlace(const CMode& mode, ChannelType type)
{
    const Channels channels = channelsOf(mode, type);
    // Counts the copy to come. A lone channel with beam 0 is then at its place, while without the
    // copy the rule would give it all beams.
    const QVector<Beams> beams = beamsByRule(mode, channels, type, 1);
    CChannel* found = nullptr;
    for (int i = 0; i < channels.size(); ++i) {
        if (channels[i]->hasGivenBeams || isMaster(*channels[i])) continue;
        // A second channel set by the author rules out the answer, even if both are at their
        // places.
        if (found || channels[i]->beams != beams[i]) return nullptr;
        found = channels[i];
    }
    return found;
}

int shareBeams(CMode& mode, ChannelType type, int limit)
{
    const Channels channels = channelsOf(mode, type);
    const QVector<Beams> beams = beamsByRule(mode, channels, type);
    int count = 0;
    for (int i = 0; i < channels.size(); ++i) {
        // With a limit of 2, a channel due for beam 2 loses its mark and keeps the beams it has.
        if (!beams[i].isEmpty() && beams[i].last() >= limit) channels[i]->hasGivenBeams = false;
        if (!channels[i]->hasGivenBeams) continue;
        setBeams(*channels[i], beams[i]);
        for (const int beam : beams[i])
            count = qMax(count, beam + 1);
    }
    // Emitters follow the beams just written to the colours. The call doesn't recurse further,
    // since WhiteAmber is itself an emitter.
    if (isColorMixType(type) && !isEmitter(type)) shareBeams(mode, ChannelType::WhiteAmber);
    return count;
}

void reorderBeams(CMode& mode, ChannelType type)
{
    const Channels channels = channelsOf(mode, type);
    const bool isPair = takesOneBeam(type) && channels.size() == 2;
    // Beams that don't fit the new order count as set by the author.
    if (isPair && (isMaster(*channels[0]) || isMaster(*channels[1]))) findGivenBeams(mode, type);
    // The limit keeps a move from bringing in beams that no channel named before.
    shareBeams(mode, type, namedBeamCount(mode));
}

int namedBeamCount(const CMode& mode)
{
    int count = 0;
    for (const auto& channel : mode.channels)
        for (const int beam : qAsConst(channel->beams))
            count = qMax(count, beam + 1);
    return count;
}

void provideBeams(FixtureProperties& fixture, int count)
{
    QVector<zflBeamPos>& beams = fixture.beamPositions;
    // A fixture with one beam may leave its list empty, so nothing has to be added.
    if (count <= 1) return;
    float x = 0;
    // Beams at x 0.5 and 2 put the next one at 3, in the cell right of the furthest.
    for (const zflBeamPos& beam : qAsConst(beams))
        x = qMax(x, std::floor(beam.x) + 1);
    for (; beams.size() < count; ++x)
        beams += zflBeamPos{x, 0, true};
}

void withdrawBeams(FixtureProperties& fixture, int count)
{
    QVector<zflBeamPos>& beams = fixture.beamPositions;
    // Stops at the first beam from the end that provideBeams didn't add. A last remaining provided
    // beam goes as well, since an empty list already stands for one beam.
    while (!beams.isEmpty() && beams.last().isProvided && (beams.size() > qMax(1, count) || beams.size() == 1))
        beams.removeLast();
}

void dropMissingBeams(CZFLChannel& channel, int beamCount)
{
    QVector<quint8> present;
    for (const quint8 beam : qAsConst(channel.beams))
        if (beam < beamCount) present += beam;
    // With 4 beams, the list 1, 4 becomes 1, but a list of only 5 stays.
    if (!present.isEmpty()) channel.beams = present;
}

} // namespace zephora
