/*
 * Changes the channel list of a mode and keeps names, type indices, beams and links in step with
 * it. Both insert functions build a channel and pass it to place, while removals go through
 * eraseChannel. The functions that change the list or a type finish with storeLinks, since
 * positions may have shifted. The mode holds its channels by unique_ptr, so a reference to a
 * channel survives insertions and moves of others.
 */
#include "editor/controls/channels/ChannelEditing.h"

#include "editor/controls/channels/UniqueName.h"
#include "editor/model/ChannelBeams.h"
#include "editor/model/ChannelLinks.h"
#include "editor/model/CopiedObjects.h"

#include <utility>

namespace zephora {
namespace {

// Closes the gap that `leaving` leaves in the numbering of its type.
void releaseTypeIndex(CMode& mode, const CChannel& leaving)
{
    // With indices 0, 1 and 2, removing 1 turns 2 into 1. The halves of a pair share an index and
    // therefore drop together.
    for (const auto& other : mode.channels)
        if (other->type == leaving.type && other->typeIndex > leaving.typeIndex) --other->typeIndex;
}

// Links are cleared first, as they would dangle once the channel is destroyed. The channel must
// belong to the mode, and the caller's reference to it is dead afterwards.
void eraseChannel(CMode& mode, const CZFLChannel& channel)
{
    clearLinksTo(mode, channel);
    mode.channels.erase(std::find_if(mode.channels.begin(), mode.channels.end(),
                                     [&](const auto& owned) { return owned.get() == &channel; }));
}

// The position among the channels of its type.
void numberChannel(const CMode& mode, CChannel& channel)
{
    // Fine halves are skipped so that a pair counts once: next to one 16-bit and one 8-bit channel
    // of the type, the new one gets 2. It gets the highest number wherever it is inserted.
    channel.typeIndex = 0;
    for (const auto& other : mode.channels)
        if (other.get() != &channel && other->type == channel.type && !other->lsb) ++channel.typeIndex;
}

CChannel& place(CMode& mode, int position, std::unique_ptr<CChannel> owned, FixtureProperties& fixture)
{
    // The reference is taken before the pointer is moved into the list; `owned` is empty after
    // that.
    CChannel& channel = *owned;
    mode.channels.insert(mode.channels.begin() + position, std::move(owned));
    makeNameUnique(mode, channel);
    numberChannel(mode, channel);
    giveBeams(mode, channel, fixture);
    return channel;
}

} // namespace

void makeNameUnique(const CMode& mode, CChannel& channel)
{
    makeUniqueAmong(mode.channels, channel, QLatin1String("&+%-"));
}

CChannel& insertChannel(CMode& mode, int position, ChannelType type, const QString& name, FixtureProperties& fixture)
{
    auto channel = std::make_unique<CChannel>();
    channel->type = type;
    channel->name = name;
    channel->hasGivenBeams = true;
    CChannel& placed = place(mode, position, std::move(channel), fixture);
    storeLinks(mode);
    return placed;
}

CChannel& insertChannelCopy(CMode& mode, int position, const CChannel& source, FixtureProperties& fixture)
{
    auto copy = std::make_unique<CChannel>(source);
    // The source may be deleted by now, or in another mode. What counts is a channel like it in this one.
    const CChannel* const alike = channelAtItsPlace(mode, source.type);
    copy->hasGivenBeams = source.hasGivenBeams || (alike && alike->beams == source.beams);
    CChannel& placed = place(mode, position, std::move(copy), fixture);
    copyLinks(mode, source, placed);
    storeLinks(mode);
    return placed;
}

void removeChannel(CMode& mode, int index)
{
    CChannel& channel = mode.channel(index);
    if (channel.lsb) {
        // The coarse half stays and keeps the type index that the two shared.
        if (channel.partner16) channel.partner16->msb = false;
    } else {
        // The fine half goes first, while the coarse channel that leads to it still exists.
        if (const CZFLChannel* const fine = fineHalfOf(channel)) eraseChannel(mode, *fine);
        releaseTypeIndex(mode, channel);
    }
    // Type and beam count are read before the erase, because the channel is gone after it and
    // shareBeams needs both.
    const ChannelType type = channel.type;
    const int beamCount = namedBeamCount(mode);
    eraseChannel(mode, channel);
    shareBeams(mode, type, beamCount);
    storeLinks(mode);
}

void moveChannel(CMode& mode, int from, int to)
{
    const ChannelType type = mode.channel(from).type;
    CChannel* const inPlace = channelAtItsPlace(mode, type);
    auto channel = std::move(mode.channels[from]);
    // Erasing before inserting makes `to` the final position without any correction: moving A from
    // 0 to 2 in A B C D gives B C D, then B C A D.
    mode.channels.erase(mode.channels.begin() + from);
    mode.channels.insert(mode.channels.begin() + to, std::move(channel));
    // The same lookup before and after the move shows whether another channel has taken over the
    // place of its type; if so, the former holder is marked.
    if (inPlace && channelAtItsPlace(mode, type) != inPlace) inPlace->hasGivenBeams = true;
    reorderBeams(mode, type);
    storeLinks(mode);
}

void retypeChannel(CMode& mode, CChannel& channel, ChannelType type, const QString& name, FixtureProperties& fixture)
{
    channel.resetEditorState();
    channel.name = name;
    makeNameUnique(mode, channel);
    if (type != channel.type) {
        // This must run while the channel still has its old type, which selects the channels to
        // renumber. Only then does the type change, and numberChannel counts among the channels of
        // the new one.
        releaseTypeIndex(mode, channel);
        const ChannelType former = std::exchange(channel.type, type);
        if (channel.secondPresets) channel.secondPresets->type = type;
        // The menu of a continuous channel has no entry that could switch this off.
        if (isContinuous(type)) channel.twoPresets = false;
        numberChannel(mode, channel);
        shareBeams(mode, former, namedBeamCount(mode));
        giveBeams(mode, channel, fixture);
    }
    storeLinks(mode);
}

void addFine(CMode& mode, int index)
{
    CChannel& coarse = mode.channel(index);
    // Half of a pair can't be pasted.
    if (copiedObjects().copiedChannel == &coarse) copiedObjects().copiedChannel = nullptr;

    auto fine = std::make_unique<CChannel>();
    // The pair shares type and type index, so no other channel needs a new number.
    fine->type = coarse.type;
    fine->typeIndex = coarse.typeIndex;
    fine->name = "micro" + coarse.name;
    fine->beams = coarse.beams;
    fine->lsb = true;
    fine->partner16 = &coarse;
    coarse.msb = true;
    // The raw pointer has to be read before the move into the list below empties `fine`.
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
    // Erasing also clears the partner link of the coarse half. The type index isn't released, as
    // the coarse half goes on using it.
    eraseChannel(mode, *fine);
    storeLinks(mode);
    return true;
}

void setTwoPresets(CChannel& channel, bool on)
{
    channel.twoPresets = on;
    if (!on || channel.secondPresets) return;
    // The new group only gets its type here; storePresetLinks copies the channel's index into it.
    channel.secondPresets = std::make_unique<CChannel>();
    channel.secondPresets->type = channel.type;
}

} // namespace zephora
