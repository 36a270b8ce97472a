/*
 * Converts the links between channels from pointers, used while editing, to positions in the mode
 * and back, with -1 for no link. Storing has to follow each change of the order, and clearLinksTo
 * has to run before a channel is destroyed.
 */
#include "editor/controls/channels/ChannelLinks.h"

namespace zephora {
namespace {

int positionOf(const CZFLChannel* channel)
{
    return channel ? channel->index : -1;
}

} // namespace

void storePresetLinks(CZFLMode& mode)
{
    // Renumbering comes first because positionOf reads the index of the target: if that has moved
    // from 4 to 3, the preset must store 3.
    mode.renumberChannels();
    for (const auto& channel : mode.channels) {
        if (channel->secondPresets) channel->secondPresets->index = channel->index;
        forEachPreset(*channel, [](CZFLPreset& preset) { preset.target = positionOf(preset.targetChannel); });
    }
}

void storeLinks(CZFLMode& mode)
{
    storePresetLinks(mode);
    for (const auto& channel : mode.channels) {
        // The flags decide, not the pointer: a partner left over on an unpaired channel is stored
        // as -1.
        channel->index16 = channel->msb || channel->lsb ? positionOf(channel->partner16) : -1;
        channel->masterIndex = channel->twoPresets ? positionOf(channel->masterChannel) : -1;
    }
}

void resolveEditorLinks(CMode& mode)
{
    for (const auto& channel : mode.channels) {
        // Clearing first leaves null wherever a flag is off, and also in fineChannel, which isn't
        // resolved here.
        clearLinksFrom(*channel);
        if (channel->msb || channel->lsb) channel->partner16 = mode.channelAt(channel->index16);
        if (channel->twoPresets) channel->masterChannel = mode.channelAt(channel->masterIndex);
        forEachPreset(*channel, [&](CZFLPreset& preset) { preset.targetChannel = mode.channelAt(preset.target); });
    }
}

void clearLinksTo(CZFLMode& mode, const CZFLChannel& channel)
{
    // The link is taken by reference to the pointer, so the field itself becomes null.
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

void clearLinksFrom(CZFLChannel& channel)
{
    channel.partner16 = nullptr;
    channel.masterChannel = nullptr;
    forEachPreset(channel, [](CZFLPreset& preset) { preset.targetChannel = preset.fineChannel = nullptr; });
}

} // namespace zephora
