#include "editor/model/ChannelBeams.h"

#include "editor/model/CLibZFL.h"
#include "editor/model/ChannelLinks.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace zephora {
namespace {

using Beams = QVector<quint8>;
using Channels = QVector<CChannel*>;

void setBeams(CChannel& channel, const Beams& beams)
{
    channel.beams = beams;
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
    QVector<Beams> beams(emitters.size());
    if (emitters.isEmpty() || colors.isEmpty()) return beams;

    const Channels heads = channelsOf(mode, mode.channel(colors.last()).type);
    const bool standApart = emitters.first() > colors.last() || emitters.last() < colors.first();
    const bool comeFirst = emitters.first() < colors.first() && emitters.last() < colors.last();
    for (int i = 0; i < emitters.size(); ++i) {
        const auto next = std::upper_bound(colors.begin(), colors.end(), emitters[i]);
        if (standApart && emitters.size() % heads.size() == 0)
            beams[i] = heads[i % heads.size()]->beams;
        else
            beams[i] = mode.channel(comeFirst || next == colors.begin() ? *next : next[-1]).beams;
    }
    return beams;
}

// One beam for each channel. Beams that the author has set stay, and no other channel gets them, except from a common
// channel for several.
QVector<Beams> beamsInOrder(const Channels& channels)
{
    std::array<bool, kMaxBeamCount> isTaken{};
    for (const CChannel* channel : channels)
        if (!channel->hasGivenBeams && channel->beams.size() == 1) isTaken[channel->beams[0]] = true;
    QVector<Beams> beams;
    int next = 0;
    for (const CChannel* channel : channels) {
        if (!channel->hasGivenBeams) {
            beams += channel->beams;
            continue;
        }
        while (next < kMaxBeamCount - 1 && isTaken[next])
            ++next;
        beams += Beams{quint8(next)};
        isTaken[next] = true;
    }
    return beams;
}

bool takeOneBeamEach(const Channels& channels, ChannelType type)
{
    return channels.size() > 1 && isBeamType(type) && !isEmitter(type);
}

// What the rule gives to each of the channels of one type.
QVector<Beams> beamsByRule(const CMode& mode, const Channels& channels, ChannelType type)
{
    if (isEmitter(type)) return beamsOfEmitters(mode);
    return takeOneBeamEach(channels, type) ? beamsInOrder(channels) : QVector<Beams>(channels.size());
}

// A master channel that comes to those of the single beams gets a beam of its own, like them. Once the author lets it
// act on all of theirs, they have one beam too many. Returns its number, or 0.
int spareBeam(const Channels& channels, ChannelType type)
{
    if (!takeOneBeamEach(channels, type) || channels.size() == 2) return 0;
    Channels singles;
    Channels masters;
    for (CChannel* channel : channels)
        (channel->beams.size() == 1 ? singles : masters) += channel;
    const int spare = singles.size();
    const auto isGiven = [](auto* channel) { return channel->hasGivenBeams || channel->hadGivenBeams; };
    const auto actsOnTheirs = [=](auto* channel) {
        return channel->beams.isEmpty() || channel->beams.value(spare - 1) == spare - 1;
    };
    const bool isSpare = spare > 0 && singles.last()->beams[0] == spare &&
                         std::all_of(singles.begin(), singles.end(), isGiven) &&
                         std::all_of(masters.begin(), masters.end(), actsOnTheirs);
    return isSpare ? spare : 0;
}

// Master channels often come together, and the author changes one after the other. The last change takes the spare beam
// from all types, unless other channels need it.
void freeSpareBeam(CMode& mode, int spare)
{
    QVector<ChannelType> types;
    for (int i = 0; i < kChannelTypeCount; ++i) {
        const auto type = ChannelType(i);
        const Channels channels = channelsOf(mode, type);
        const auto needsBeam = [=](auto* channel) {
            return channel->beams.contains(quint8(spare)) && !(isEmitter(type) && channel->hasGivenBeams);
        };
        if (spareBeam(channels, type) == spare)
            types += type;
        else if (std::any_of(channels.begin(), channels.end(), needsBeam))
            return;
    }
    for (const ChannelType type : qAsConst(types)) {
        for (CChannel* channel : channelsOf(mode, type))
            channel->hasGivenBeams = channel->beams.size() == 1;
        shareBeams(mode, type);
    }
}

void findGivenBeams(const CMode& mode, ChannelType type)
{
    const Channels channels = channelsOf(mode, type);
    // Beside the channels with a beam each there may be others that act on several.
    for (CChannel* channel : channels) {
        channel->hadGivenBeams |= channel->hasGivenBeams;
        channel->hasGivenBeams = !takeOneBeamEach(channels, type) || channel->beams.size() == 1;
    }
    const QVector<Beams> beams = beamsByRule(mode, channels, type);
    const bool areInOrder =
        std::equal(channels.begin(), channels.end(), beams.begin(),
                   [](const CChannel* channel, const Beams& given) { return channel->beams == given; });
    // An emitter follows its colours, whatever the others do.
    for (int i = 0; i < channels.size(); ++i)
        channels[i]->hasGivenBeams &= isEmitter(type) ? channels[i]->beams == beams[i] : areInOrder;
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
    // With the beam of its place, a channel that was for all beams by mistake is one of the others again.
    const Channels channels = channelsOf(mode, channel.type);
    channel.hasGivenBeams = true;
    if (beamsByRule(mode, channels, channel.type)[channels.indexOf(&channel)] == beams)
        provideBeams(fixture, shareBeams(mode, channel.type));
    channel.hasGivenBeams = channel.hadGivenBeams = false;
    if (const int spare = spareBeam(channels, channel.type)) freeSpareBeam(mode, spare);
    findGivenBeams(mode, channel.type);
    if (isColorMixType(channel.type) && !isEmitter(channel.type)) shareBeams(mode, ChannelType::WhiteAmber);
}

bool haveAllBeamsInCommon(const CMode& mode, ChannelType type)
{
    const Channels channels = channelsOf(mode, type);
    return takeOneBeamEach(channels, type) &&
           std::all_of(channels.begin(), channels.end(), [](auto* channel) { return channel->beams.isEmpty(); });
}

int shareBeams(CMode& mode, ChannelType type)
{
    const Channels channels = channelsOf(mode, type);
    // What the author has chosen for the others no longer matters to the last one.
    if (channels.size() == 1) channels[0]->hasGivenBeams |= channels[0]->hadGivenBeams;
    const QVector<Beams> beams = beamsByRule(mode, channels, type);
    int count = 0;
    for (int i = 0; i < channels.size(); ++i) {
        if (!channels[i]->hasGivenBeams) continue;
        setBeams(*channels[i], beams[i]);
        for (const int beam : beams[i])
            count = qMax(count, beam + 1);
    }
    if (isColorMixType(type) && !isEmitter(type)) shareBeams(mode, ChannelType::WhiteAmber);
    return count;
}

void copyBeams(const CMode& mode, const CChannel& source, CChannel& copy, const FixtureProperties& fixture)
{
    const Beams& beams = source.beams;
    const Channels others = channelsOf(mode, source.type);
    // Those of another fixture may mean nothing here.
    const int count = qMax(1, fixture.beamPositions.size());
    const bool areUnknown = std::any_of(beams.begin(), beams.end(), [=](int beam) { return beam >= count; });
    const bool areTaken = source.isBeamType() && !beams.isEmpty() &&
                          std::any_of(others.begin(), others.end(), [&](auto* other) { return other->beams == beams; });
    copy.hasGivenBeams = source.hasGivenBeams || areUnknown || areTaken;
    if (!source.hasGivenBeams && areTaken) copy.originalBeams = beams;
}

void bequeathBeams(const CMode& mode, const CChannel& leaving)
{
    if (leaving.hasGivenBeams || leaving.beams.isEmpty()) return;
    for (CChannel* copy : channelsOf(mode, leaving.type)) {
        if (!copy->hasGivenBeams || copy->originalBeams != leaving.beams) continue;
        copy->hasGivenBeams = false;
        return setBeams(*copy, leaving.beams);
    }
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
    if (count <= 1) return;
    float x = 0;
    for (const zflBeamPos& beam : qAsConst(beams))
        x = qMax(x, std::floor(beam.x) + 1);
    for (; beams.size() < count; ++x)
        beams += zflBeamPos{x, 0, true};
}

void withdrawBeams(FixtureProperties& fixture, int count)
{
    QVector<zflBeamPos>& beams = fixture.beamPositions;
    while (!beams.isEmpty() && beams.last().isProvided && (beams.size() > qMax(1, count) || beams.size() == 1))
        beams.removeLast();
}

void dropMissingBeams(CZFLChannel& channel, int beamCount)
{
    QVector<quint8> present;
    for (const quint8 beam : qAsConst(channel.beams))
        if (beam < beamCount) present += beam;
    if (!present.isEmpty()) channel.beams = present;
}

} // namespace zephora
