#include "editor/model/ChannelBeams.h"

#include "editor/model/CLibZFL.h"
#include "editor/model/ChannelLinks.h"

#include <algorithm>
#include <cmath>

namespace zephora {
namespace {

using Channels = QVector<CChannel*>;

bool isEmitter(const CZFLChannel& channel)
{
    return channel.type == ChannelType::WhiteAmber;
}

bool namesBeams(const CChannel* channel)
{
    return !channel->beams.isEmpty();
}

void setBeams(CChannel& channel, const QVector<quint8>& beams, bool given)
{
    channel.beams = beams;
    channel.hasGivenBeams = given;
    if (CZFLChannel* const fine = fineHalfOf(channel)) fine->beams = beams;
}

void giveBeam(CChannel& channel, int beam)
{
    setBeams(channel, {quint8(qMin(beam, kMaxBeamCount - 1))}, true);
}

// The other channels of its type, without fine halves.
Channels siblingsOf(const CMode& mode, const CChannel& channel)
{
    Channels siblings;
    for (int i = 0; i < mode.channelCount(); ++i) {
        CChannel& other = mode.channel(i);
        if (&other != &channel && other.type == channel.type && !other.lsb) siblings += &other;
    }
    return siblings;
}

int firstFreeBeam(const Channels& channels)
{
    const auto isTaken = [&](int beam) {
        return std::any_of(channels.begin(), channels.end(), [=](auto* other) { return other->beams.contains(beam); });
    };
    int beam = 0;
    while (beam < kMaxBeamCount && isTaken(beam))
        ++beam;
    return beam;
}

// While no channel of a type names a beam, they act on the only one.
void splitBeams(const CMode& mode, const Channels& channels)
{
    for (int i = 0; i < channels.size(); ++i)
        giveBeam(*channels[i], i);
    if (!isColorMixType(channels[0]->type)) return;
    for (int i = 0; i < mode.channelCount(); ++i)
        if (isEmitter(mode.channel(i)) && mode.channel(i).beams.isEmpty()) mode.channel(i).hasGivenBeams = true;
}

// Those of the nearest colour before an emitter; without one, of the next behind it.
QVector<quint8> beamsOfColorsAt(const CMode& mode, int emitter, const CChannel* leaving)
{
    const auto isColor = [&](int i) {
        const CChannel& channel = mode.channel(i);
        return isColorMixType(channel.type) && !isEmitter(channel) && !channel.lsb && &channel != leaving;
    };
    for (int i = emitter - 1; i >= 0; --i)
        if (isColor(i)) return mode.channel(i).beams;
    for (int i = emitter + 1; i < mode.channelCount(); ++i)
        if (isColor(i)) return mode.channel(i).beams;
    return {};
}

void joinEmittersToColors(const CMode& mode, const CChannel* leaving = nullptr)
{
    for (int i = 0; i < mode.channelCount(); ++i) {
        CChannel& channel = mode.channel(i);
        if (isEmitter(channel) && !channel.lsb && channel.hasGivenBeams)
            setBeams(channel, beamsOfColorsAt(mode, i, leaving), true);
    }
}

} // namespace

bool actsOnBeam(const CZFLChannel& channel, int beam)
{
    return channel.beams.isEmpty() || channel.beams.contains(beam);
}

void assignBeams(CChannel& channel, const QVector<quint8>& beams)
{
    setBeams(channel, beams, false);
}

void shareBeams(CMode& mode, CChannel& channel, FixtureProperties& fixture)
{
    const Channels siblings = siblingsOf(mode, channel);
    if (isEmitter(channel)) {
        channel.hasGivenBeams = true;
    } else if (channel.isBeamType() && !siblings.isEmpty()) {
        if (std::none_of(siblings.begin(), siblings.end(), namesBeams)) splitBeams(mode, siblings);
        giveBeam(channel, firstFreeBeam(siblings));
        provideBeams(fixture, channel.beams[0] + 1);
    } else if (std::any_of(channel.beams.begin(), channel.beams.end(),
                           [&](int beam) { return beam >= qMax(1, fixture.beamPositions.size()); })) {
        // A copy from another fixture: its beams mean nothing here.
        setBeams(channel, {}, false);
    }
    joinEmittersToColors(mode);
}

void returnBeams(CMode& mode, CChannel& channel)
{
    const Channels siblings = siblingsOf(mode, channel);
    if (siblings.size() == 1 && !isEmitter(channel) && siblings[0]->hasGivenBeams) setBeams(*siblings[0], {}, false);
    if (channel.hasGivenBeams) setBeams(channel, {}, false);
    joinEmittersToColors(mode, &channel);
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
