#include "Core/patch/DimmerScale.h"

#include "Core/library/CZFLChannel.h"

#include <algorithm>

DimmerScale::DimmerScale(const CZFLChannel& dimmerChannel)
{
    if (dimmerChannel.IsCoarse() && dimmerChannel.GetPairChannel()) fineChannel_ = dimmerChannel.GetPairIndex();
    for (int i = 0; const CZFLPreset* preset = dimmerChannel.GetPreset(i); ++i) {
        if (preset->type != CZFLPreset::Dimmer) continue;
        valid_ = true;
        start_ = preset->dmxStart;
        end_ = preset->dmxEnd;
        return;
    }
}

uchar DimmerScale::coarseLevel(int dimmer) const
{
    // 257 steps of 16 bits to one of the dimmer: both bytes have the same level.
    if (fineChannel_ >= 0) return static_cast<uchar>(dimmer);
    return static_cast<uchar>((end_ - start_) * dimmer / 255.0 + start_);
}

int DimmerScale::dimmer(int coarseLevel, int fineLevel) const
{
    if (fineChannel_ >= 0) return (coarseLevel * 256 + fineLevel) * 255 / 65535;
    if (start_ == end_) return 0;
    return std::clamp(static_cast<int>((coarseLevel - start_) * 255.0 / (end_ - start_)), 0, 255);
}
