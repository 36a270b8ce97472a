#include "editor/model/CZFLMode.h"

namespace zephora {
namespace {

void resolveTargets(const CZFLMode& mode, CZFLChannel& channel)
{
    for (const auto& preset : channel.presets)
        if (CZFLChannel* target = mode.channelAt(preset->target)) preset->targetChannel = target;
}

} // namespace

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

CZFLChannel& CZFLMode::insertChannel(int position)
{
    const auto shift = [&](int& index) {
        if (index >= position && index < channelCount()) ++index;
    };
    for (const auto& channel : channels) {
        shift(channel->index16);
        shift(channel->masterIndex);
        for (const CZFLChannel* group = channel.get(); group; group = group->secondPresets.get())
            for (const auto& preset : group->presets)
                shift(preset->target);
    }
    channels.insert(channels.begin() + position, makeChannel());
    renumberChannels();
    return *channels[position];
}

void CZFLMode::renumberChannels()
{
    for (int i = 0; i < channelCount(); ++i)
        channels[i]->index = i;
}

void CZFLMode::resolveLinks()
{
    for (const auto& channel : channels) {
        CZFLChannel* const partner = channel->msb || channel->lsb ? channelAt(channel->index16) : nullptr;
        if (partner) channel->partner16 = partner;
        resolveTargets(*this, *channel);

        if (CZFLChannel* const master = channel->twoPresets ? channelAt(channel->masterIndex) : nullptr) {
            channel->masterChannel = master;
            // A master that has two preset groups itself needs the link for its own master.
            if (!master->twoPresets) master->masterChannel = channel.get();
            if (channel->secondPresets) resolveTargets(*this, *channel->secondPresets);
        } else if (channel->msb && partner) {
            for (const auto& preset : channel->presets)
                preset->fineChannel = partner;
        }
    }
}

} // namespace zephora
