#include "Core/patch/DimmerScale.h"

#include "Core/library/BeamLevels.h"
#include "Core/library/CZFLChannel.h"

#include <algorithm>

DimmerScale::DimmerScale(const CZFLChannel& dimmerChannel)
{
    if (dimmerChannel.IsCoarse() && dimmerChannel.GetPairChannel()) fineChannel_ = dimmerChannel.GetPairIndex();
    const CZFLPreset* preset = proportionalPreset(dimmerChannel, CZFLPreset::Dimmer);
    if (!preset) return;
    valid_ = true;
    if (fineChannel_ < 0) {
        start_ = preset->dmxStart;
        end_ = preset->dmxEnd;
    }
    // Some lamps are bright at level 0.
    if (preset->paramMin > preset->paramMax) std::swap(start_, end_);
}

uchar DimmerScale::coarseLevel(int dimmer) const
{
    return static_cast<uchar>((end_ - start_) * dimmer / 255.0 + start_);
}

int DimmerScale::dimmer(int coarseLevel, int fineLevel) const
{
    if (start_ == end_) return 0;
    const double level = fineChannel_ >= 0 ? (coarseLevel * 256 + fineLevel) / 257.0 : coarseLevel;
    return std::clamp(static_cast<int>((level - start_) * 255.0 / (end_ - start_)), 0, 255);
}
