#include "editor/controls/channels/ChannelEditing.h"

#include "editor/controls/channels/ChannelLinks.h"
#include "editor/controls/channels/UniqueName.h"
#include "editor/model/CLibZFL.h"
#include "editor/model/CopiedObjects.h"

namespace zephora {
namespace {

void driveOwnBeam(CZFLChannel& channel)
{
    channel.beams = {quint8(qBound(0, channel.typeIndex, kMaxBeamCount - 1))};
}

void provideBeams(FixtureProperties& fixture, int count)
{
    if (count <= qMax(1, fixture.beamPositions.size())) return;
    fixture.beamPositions.clear();
    for (int x = 0; x < count; ++x)
        fixture.beamPositions += zflBeamPos{float(x), 0};
}

// Closes the gap that `leaving` leaves in the numbering of its type.
void releaseTypeIndex(CMode& mode, const CChannel& leaving)
{
    for (const auto& other : mode.channels)
        if (other->type == leaving.type && other->typeIndex > leaving.typeIndex) --other->typeIndex;
}

// A file may name any channel as the partner; only a fine channel counts.
CZFLChannel* fineHalfOf(const CChannel& channel)
{
    CZFLChannel* const partner = channel.partner16;
    return channel.msb && partner && partner != &channel && partner->lsb ? partner : nullptr;
}

void eraseChannel(CMode& mode, const CZFLChannel& channel)
{
    clearLinksTo(mode, channel);
    mode.channels.erase(std::find_if(mode.channels.begin(), mode.channels.end(),
                                     [&](const auto& owned) { return owned.get() == &channel; }));
}

CChannel& insertNamedAndNumbered(CMode& mode, int position, std::unique_ptr<CChannel> owned, FixtureProperties& fixture)
{
    CChannel& channel = *owned;
    mode.channels.insert(mode.channels.begin() + position, std::move(owned));
    makeNameUnique(mode, channel);
    numberSameTypeChannel(mode, channel, fixture);
    storeLinks(mode);
    return channel;
}

} // namespace

void makeNameUnique(const CMode& mode, CChannel& channel)
{
    makeUniqueAmong(mode.channels, channel, QLatin1String("&+%-"));
}

void numberSameTypeChannel(CMode& mode, CChannel& channel, FixtureProperties& fixture)
{
    channel.typeIndex = 0;
    for (const auto& other : mode.channels) {
        if (other.get() == &channel || other->type != channel.type || other->lsb) continue;
        ++channel.typeIndex;
        if (channel.isBeamType()) driveOwnBeam(*other);
    }
    if (channel.typeIndex == 0 || !channel.isBeamType()) return;
    driveOwnBeam(channel);
    provideBeams(fixture, qMin(channel.typeIndex + 1, kMaxBeamCount));
}

CChannel& insertChannel(CMode& mode, int position, ChannelType type, const QString& name, FixtureProperties& fixture)
{
    auto channel = std::make_unique<CChannel>();
    channel->type = type;
    channel->name = name;
    return insertNamedAndNumbered(mode, position, std::move(channel), fixture);
}

CChannel& insertChannelCopy(CMode& mode, int position, const CChannel& source, FixtureProperties& fixture)
{
    return insertNamedAndNumbered(mode, position, std::make_unique<CChannel>(source), fixture);
}

void removeChannel(CMode& mode, int index)
{
    CChannel& channel = mode.channel(index);
    if (channel.lsb) {
        // The coarse half stays and keeps the type index that the two shared.
        if (channel.partner16) channel.partner16->msb = false;
    } else {
        if (const CZFLChannel* const fine = fineHalfOf(channel)) eraseChannel(mode, *fine);
        releaseTypeIndex(mode, channel);
    }
    eraseChannel(mode, channel);
    storeLinks(mode);
}

void moveChannel(CMode& mode, int from, int to)
{
    auto channel = std::move(mode.channels[from]);
    mode.channels.erase(mode.channels.begin() + from);
    mode.channels.insert(mode.channels.begin() + to, std::move(channel));
    storeLinks(mode);
}

void retypeChannel(CMode& mode, CChannel& channel, ChannelType type, const QString& name, FixtureProperties& fixture)
{
    channel.resetEditorState();
    channel.name = name;
    if (type != channel.type) {
        releaseTypeIndex(mode, channel);
        channel.type = type;
        if (channel.secondPresets) channel.secondPresets->type = type;
        // The menu of a continuous channel has no entry that could switch this off.
        if (isContinuous(type)) channel.twoPresets = false;
        numberSameTypeChannel(mode, channel, fixture);
    }
    storeLinks(mode);
}

void addFine(CMode& mode, int index)
{
    CChannel& coarse = mode.channel(index);
    // Half of a pair can't be pasted.
    if (copiedObjects().copiedChannel == &coarse) copiedObjects().copiedChannel = nullptr;

    auto fine = std::make_unique<CChannel>();
    fine->type = coarse.type;
    fine->typeIndex = coarse.typeIndex;
    fine->name = "micro" + coarse.name;
    fine->lsb = true;
    fine->partner16 = &coarse;
    coarse.msb = true;
    coarse.partner16 = fine.get();
    mode.channels.insert(mode.channels.begin() + index + 1, std::move(fine));
    storeLinks(mode);
}

bool removeFine(CMode& mode, int index)
{
    CChannel& coarse = mode.channel(index);
    const CZFLChannel* const fine = fineHalfOf(coarse);
    if (!fine) return false;
    coarse.msb = false;
    eraseChannel(mode, *fine);
    storeLinks(mode);
    return true;
}

void setTwoPresets(CChannel& channel, bool on)
{
    channel.twoPresets = on;
    if (!on || channel.secondPresets) return;
    channel.secondPresets = std::make_unique<CChannel>();
    channel.secondPresets->type = channel.type;
}

void assignBeams(CChannel& channel, const QVector<quint8>& beams)
{
    channel.beams = beams;
    if (CZFLChannel* const fine = fineHalfOf(channel)) fine->beams = beams;
}

} // namespace zephora
