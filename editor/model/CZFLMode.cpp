/*
 * Finds and counts channels, and inserts new ones while keeping the stored indexes on the channels
 * they name.
 */
#include "editor/model/CZFLMode.h"

#include <algorithm>

namespace zephora {

CZFLChannel* CZFLMode::channelAt(int index) const
{
    return index >= 0 && index < channelCount() ? channels[index].get() : nullptr;
}

int CZFLMode::indexOfType(ChannelType type) const
{
    for (int i = 0; i < channelCount(); ++i)
        if (channels[i]->type == type) return i;
    return -1;
}

int CZFLMode::countOfType(ChannelType type) const
{
    return int(std::count_if(channels.begin(), channels.end(),
                             [type](const auto& channel) { return channel->type == type && !channel->lsb; }));
}

CZFLChannel& CZFLMode::insertChannel(int position)
{
    // Must run before the insertion, while channelCount() is still the old count. With position 2
    // among 5 channels, 1 stays, 2 becomes 3 and 4 becomes 5, while -1 and numbers from 5 up stay
    // as they are.
    const auto shift = [&](int& index) {
        if (index >= position && index < channelCount()) ++index;
    };
    for (const auto& channel : channels) {
        shift(channel->index16);
        shift(channel->masterIndex);
        // Presets of the second group have targets, too.
        for (const CZFLChannel* group = channel.get(); group; group = group->secondPresets.get())
            for (const auto& preset : group->presets)
                shift(preset->target);
    }
    // The position may equal the channel count, which appends, but not exceed it.
    channels.insert(channels.begin() + position, makeChannel());
    renumberChannels();
    return *channels[position];
}

void CZFLMode::renumberChannels()
{
    for (int i = 0; i < channelCount(); ++i)
        channels[i]->index = i;
}

} // namespace zephora
