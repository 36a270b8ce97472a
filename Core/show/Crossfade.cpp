/*
 * Moves DMX levels from one state to another by a progress value. `begin` sorts the show's fading
 * channels into single ones and coarse/fine pairs; `apply` works from those two lists alone, so a
 * changed patch counts only after the next `begin`.
 */
#include "Core/show/Crossfade.h"

#include "Core/library/CZFLChannel.h"
#include "Core/show/CORVShow.h"

#include <algorithm>

namespace {

constexpr int kMostChannels = CDmxUniverses::kInitialCount * CDmxAddr::kChannelsPerUniverse;

int between(int from, int to, double progress)
{
    // The cast cuts toward zero: from 0 to 255 at 0.5 gives 127.
    return static_cast<int>(from + (to - from) * progress);
}

} // namespace

void Crossfade::reset()
{
    channels_.clear();
    pairs_.clear();
    // Clearing keeps the capacity, so only the first call allocates here.
    channels_.reserve(kMostChannels);
    pairs_.reserve(kMostChannels / 2);
}

void Crossfade::begin(const CORVShow& show)
{
    reset();
    for (int i = 0; i < std::min(show.GetNbPatchChannel(), kMostChannels); ++i) {
        const CPatchChannel& channel = *show.GetPatchChannel(i);
        const CZFLChannel* library = channel.owner ? channel.owner->GetZFLChannel(channel.address) : nullptr;
        // The fine byte of a pair goes with its coarse byte; what isn't crossfaded is at the new level already.
        if (!channel.IsFade() || (library && library->IsFine())) continue;
        if (library && library->IsCoarse() && library->GetPairChannel())
            pairs_.push_back({channel.address, channel.owner->GetPatchChannel(library->GetPairIndex())->address});
        else
            channels_.push_back(channel.address);
    }
}

void Crossfade::apply(const CDmxUniverses& from, double progress, CDmxUniverses& levels) const
{
    for (const CDmxAddr& address : channels_)
        levels.SetValue(address,
                        static_cast<uchar>(between(from.GetValue(address), levels.GetValue(address), progress)));
    for (const auto& [coarse, fine] : pairs_) {
        // Both bytes fade as one number, so that a carry reaches the coarse one: from 1/0 to 2/0
        // at 0.5 is 256 to 512, which gives 384, written as 1 and 128.
        const int level = between(from.GetValue(coarse) * 256 + from.GetValue(fine),
                                  levels.GetValue(coarse) * 256 + levels.GetValue(fine), progress);
        levels.SetValue(coarse, static_cast<uchar>(level / 256));
        levels.SetValue(fine, static_cast<uchar>(level % 256));
    }
}
