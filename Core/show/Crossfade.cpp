#include "Core/show/Crossfade.h"

#include "Core/library/CZFLChannel.h"
#include "Core/patch/CDmxUniverses.h"
#include "Core/patch/CORVFixture.h"
#include "Core/patch/CPatchChannel.h"

namespace {

constexpr int kMostChannels = CDmxUniverses::kInitialCount * CDmxAddr::kChannelsPerUniverse;

int between(int from, int to, double progress)
{
    return static_cast<int>(from + (to - from) * progress);
}

} // namespace

void Crossfade::reset()
{
    isCollected_ = false;
    channels_.clear();
    pairs_.clear();
    channels_.reserve(kMostChannels);
    pairs_.reserve(kMostChannels / 2);
}

void Crossfade::apply(const QList<CORVFixture*>& fixtures, const CDmxUniverses& from, double progress,
                      CDmxUniverses& levels)
{
    if (!isCollected_) collect(fixtures);
    for (const CDmxAddr& address : channels_)
        levels.SetValue(address,
                        static_cast<uchar>(between(from.GetValue(address), levels.GetValue(address), progress)));
    for (const auto& [coarse, fine] : pairs_) {
        const int level = between(from.GetValue(coarse) * 256 + from.GetValue(fine),
                                  levels.GetValue(coarse) * 256 + levels.GetValue(fine), progress);
        levels.SetValue(coarse, static_cast<uchar>(level / 256));
        levels.SetValue(fine, static_cast<uchar>(level % 256));
    }
}

void Crossfade::collect(const QList<CORVFixture*>& fixtures)
{
    isCollected_ = true;
    for (const CORVFixture* fixture : fixtures) {
        for (int i = 0; i < fixture->GetNbChannel(); ++i) {
            const CZFLChannel& channel = *fixture->GetZFLChannel(i);
            // The fine byte of a pair goes with its coarse byte; what isn't crossfaded is at the new level already.
            if (!fixture->GetPatchChannel(i)->IsFade() || channel.IsFine()) continue;
            const CDmxAddr address = fixture->GetPatchChannel(i)->address;
            if (channel.IsCoarse() && channel.GetPairChannel())
                pairs_.push_back({address, fixture->GetPatchChannel(channel.GetPairIndex())->address});
            else
                channels_.push_back(address);
        }
    }
}
