/*
 * Converts channel links between the pointers used while editing and the positions kept in a file,
 * and relinks what is copied. resolveLinks goes from positions to pointers and storeLinks goes
 * back. Each overwrites the other form, so pointer edits are lost if resolveLinks runs before
 * storeLinks. The copy functions set pointers only and leave the positions to the next storeLinks.
 * The links own nothing; they refer to channels held by the mode.
 */
#include "editor/model/ChannelLinks.h"

#include <algorithm>

namespace zephora {
namespace {

int positionOf(const CZFLChannel* channel)
{
    return channel ? channel->index : -1;
}

// The linked channel itself in its own mode. In another one the channel of the same type and number, or else the first
// of that type.
CZFLChannel* counterpart(const CZFLMode& mode, CZFLChannel* linked)
{
    const auto& channels = mode.channels;
    const auto isLinked = [=](const auto& channel) { return channel.get() == linked; };
    if (!linked || std::any_of(channels.begin(), channels.end(), isLinked)) return linked;
    CZFLChannel* first = nullptr;
    for (const auto& channel : channels) {
        // The lsb flags must agree, so a link to a coarse channel does not land on a fine one. If
        // the source links to the gobo channel with type index 1 and this mode has only index 0,
        // that one is taken.
        if (channel->type != linked->type || channel->lsb != linked->lsb) continue;
        if (channel->typeIndex == linked->typeIndex) return channel.get();
        if (!first) first = channel.get();
    }
    return first;
}

bool holds(const CZFLChannel& channel, const CZFLPreset& preset)
{
    const auto& presets = channel.presets;
    return std::any_of(presets.begin(), presets.end(), [&](const auto& owned) { return owned.get() == &preset; }) ||
           (channel.secondPresets && holds(*channel.secondPresets, preset));
}

void copyTargets(const CZFLMode& mode, const CZFLChannel& source, CZFLChannel& copy, CZFLChannel& owner)
{
    // Presets are paired by position, so the copy must hold the same presets in the same order as
    // its source.
    for (int i = 0; i < copy.presetCount(); ++i)
        copyLinks(mode, *source.presets[i], *copy.presets[i], owner);
}

} // namespace

CZFLChannel* fineHalfOf(const CZFLChannel& channel)
{
    CZFLChannel* const partner = channel.partner16;
    return channel.msb && partner && partner != &channel && partner->lsb ? partner : nullptr;
}

void resolveLinks(CZFLMode& mode)
{
    for (const auto& channel : mode.channels) {
        // Set before the presets are visited, because they take their fineChannel from partner16.
        channel->partner16 = channel->msb || channel->lsb ? mode.channelAt(channel->index16) : nullptr;
        channel->masterChannel = channel->twoPresets ? mode.channelAt(channel->masterIndex) : nullptr;
        forEachPreset(*channel, [&](CZFLPreset& preset) {
            preset.targetChannel = mode.channelAt(preset.target);
            preset.fineChannel = channel->msb ? channel->partner16 : nullptr;
        });
    }
}

void storeLinks(CZFLMode& mode)
{
    // positionOf reads the index of a channel, so the numbers must match the current order before
    // any link is stored. After a channel has moved from place 2 to 0, links to it are written as
    // 0.
    mode.renumberChannels();
    for (const auto& channel : mode.channels) {
        channel->index16 = channel->msb || channel->lsb ? positionOf(channel->partner16) : -1;
        channel->masterIndex = channel->twoPresets ? positionOf(channel->masterChannel) : -1;
        if (channel->secondPresets) channel->secondPresets->index = channel->index;
        forEachPreset(*channel, [](CZFLPreset& preset) { preset.target = positionOf(preset.targetChannel); });
    }
}

void clearLinksTo(CZFLMode& mode, const CZFLChannel& channel)
{
    const auto clear = [&](CZFLChannel*& link) {
        if (link == &channel) link = nullptr;
    };
    for (const auto& other : mode.channels) {
        clear(other->partner16);
        clear(other->masterChannel);
        forEachPreset(*other, [&](CZFLPreset& preset) {
            clear(preset.targetChannel);
            clear(preset.fineChannel);
        });
    }
}

void copyLinks(const CZFLMode& mode, const CZFLChannel& source, CZFLChannel& copy)
{
    CZFLChannel* const master = counterpart(mode, source.masterChannel);
    // The copy is already in the mode, so the search by type can find the copy itself. It must not
    // become its own master.
    copy.masterChannel = master == &copy ? nullptr : master;
    copyTargets(mode, source, copy, copy);
    if (copy.secondPresets && source.secondPresets) copyTargets(mode, *source.secondPresets, *copy.secondPresets, copy);
}

void copyLinks(const CZFLMode& mode, const CZFLPreset& source, CZFLPreset& copy, CZFLChannel& owner)
{
    CZFLChannel* const target = source.targetChannel;
    // A preset held by its own target, such as a rotation on a gobo channel, has to act on the
    // channel it is copied to. Otherwise the copy would still turn the source's wheel. In other
    // cases the link goes through counterpart.
    const bool turnsItsOwnWheel = target && target->type == owner.type && holds(*target, source);
    copy.targetChannel = turnsItsOwnWheel ? &owner : counterpart(mode, target);
}

} // namespace zephora
