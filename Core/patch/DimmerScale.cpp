/*
 * Converts between dimmer values and channel levels with a scale that the constructor settles
 * once. It takes the full range of a 16-bit pair or the range of the linear preset, then looks for
 * a dark range, which both conversions check before the scale. coarseLevel() needs isValid() to
 * hold, since it falls back on the dark preset without a linear one.
 */
#include "Core/patch/DimmerScale.h"

#include "Core/library/BeamLevels.h"
#include "Core/library/CZFLChannel.h"
#include "Core/library/ColorWheel.h"

#include <algorithm>

DimmerScale::DimmerScale(const CZFLChannel& dimmerChannel)
    : channel_(dimmerChannel), linear_(proportionalPreset(dimmerChannel, CZFLPreset::Dimmer))
{
    if (dimmerChannel.IsCoarse() && dimmerChannel.GetPairChannel()) {
        fineChannel_ = dimmerChannel.GetPairIndex();
    } else if (linear_) {
        start_ = linear_->dmxStart;
        end_ = linear_->dmxEnd;
    }
    // Some lamps are bright at level 0.
    if (linear_ && linear_->paramMin > linear_->paramMax) std::swap(start_, end_);
    if (fineChannel_ >= 0) return;
    for (int i = 0; !dark_ && dimmerChannel.GetPreset(i); ++i)
        if (isDark(*dimmerChannel.GetPreset(i))) dark_ = dimmerChannel.GetPreset(i);
}

// Only beside the weakest light: on the way to another range a fade would flash.
bool DimmerScale::isDark(const CZFLPreset& preset) const
{
    if (&preset == linear_) return false;
    // With start_ at 8, a range from 0 to 7 touches it; with a falling scale from 247, one from
    // 248 does.
    if (linear_ && preset.dmxEnd + 1 != start_ && preset.dmxStart - 1 != start_) return false;
    switch (preset.type) {
    case CZFLPreset::Dimmer:
    case CZFLPreset::FixedDimmer:
        return preset.paramMin == 0 && preset.paramMax == 0;
    case CZFLPreset::NoFunction:
        return isBlackout(preset) || (linear_ && preset.dmxStart == 0);
    default:
        return isBlackout(preset);
    }
}

uchar DimmerScale::coarseLevel(int dimmer, uchar now) const
{
    if (dimmer == 0 && dark_) return dark_->dmxDefault;
    if (!linear_) return dark_->ContainsLevel(now) ? static_cast<uchar>(std::max(0, openLevel(channel_))) : now;
    return static_cast<uchar>((end_ - start_) * dimmer / 255.0 + start_);
}

int DimmerScale::dimmer(int coarseLevel, int fineLevel) const
{
    if (dark_ && dark_->ContainsLevel(coarseLevel)) return 0;
    if (!linear_) return 255;
    // A range of one level has no slope to divide by.
    if (start_ == end_) return 0;
    // Levels 128 and 128 give 32896 / 257 = 128.
    const double level = fineChannel_ >= 0 ? (coarseLevel * 256 + fineLevel) / 257.0 : coarseLevel;
    return std::clamp(static_cast<int>((level - start_) * 255.0 / (end_ - start_)), 0, 255);
}
