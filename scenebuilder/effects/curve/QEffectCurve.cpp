/*
 * Maps a tick to one of 400 samples of the period, the sample to an angle, and the angle through
 * the subclass's level() to a percentage.
 */
#include "scenebuilder/effects/curve/QEffectCurve.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kDefaultSeconds = 5;
constexpr int kSamplesPerPeriod = 400;

} // namespace

QEffectCurve::QEffectCurve()
    : QEffect({{"Rate", 1, 10, 4},
               {"Size", 0, 200, 100},
               {"Phase", 0, 360, 0},
               {"Offset", -100, 100, 0},
               {"Phasing", 0, 500, 0}})
{
    setPeriod(kDefaultSeconds);
}

uchar QEffectCurve::value(int tick) const
{
    const int sample = tick % periodTicks() * kSamplesPerPeriod / periodTicks();
    // At Rate 4 the 400 samples span 4π radians, so the waveform makes two full turns.
    const auto anglePerSample = static_cast<float>(real(Rate) * (2 * M_PI) / kSamplesPerPeriod * 0.5);
    const auto delay = static_cast<float>(real(Phase) * (2 * M_PI) / -360);
    return static_cast<uchar>(std::clamp(level(anglePerSample * sample + delay), 0.0f, 100.0f));
}
