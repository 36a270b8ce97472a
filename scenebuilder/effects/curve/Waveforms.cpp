/*
 * Computes the level of each waveform at an angle that QEffectCurve::value() derives from the
 * tick. Most waveforms produce a swing between -1 and 1 and leave Size and Offset to scaled(); the
 * others apply them on their own. Results may leave the range of 0 to 100, since value() clamps
 * them.
 */
#include "scenebuilder/effects/curve/Waveforms.h"

#include <cmath>

namespace {

float sine(float angle)
{
    return static_cast<float>(std::sin(double(angle)));
}

float floorOf(double value)
{
    return std::floor(static_cast<float>(value));
}

// Rises from 0 to 1, jumps to -1 after half a turn, and rises again.
float sawtooth(float angle)
{
    // A quarter turn gives (0.25 - 0) * 2 = 0.5; half a turn gives (0.5 - 1) * 2 = -1.
    const double turns = angle / (2 * M_PI);
    return static_cast<float>((turns - floorOf(turns + 0.5)) * 2);
}

} // namespace

float QEffectSinus::level(float angle) const
{
    return scaled(sine(angle));
}

float QEffectSinus3::level(float angle) const
{
    const float wave = sine(angle);
    return scaled(wave * wave * wave);
}

float QEffectTangent::level(float angle) const
{
    constexpr float kLift = 20;
    const auto tenth = static_cast<float>(real(Size) / 200 / 10);
    const auto wave = static_cast<float>(std::tan(double(angle)));
    return kLift + std::trunc((wave * tenth + offset() + tenth * 10) * 100);
}

float QEffectSquare::level(float angle) const
{
    const float wave = sine(angle);
    // Without this, 0 / 0 would yield NaN; Offset has no say at such an angle.
    if (wave == 0) return 0;
    return (amplitude() * wave / std::abs(wave) + offset() + amplitude()) * 100;
}

float QEffectRamp::level(float angle) const
{
    return scaled(sawtooth(angle));
}

float QEffectRampInv::level(float angle) const
{
    return scaled(-sawtooth(angle));
}

float QEffectTriangle::level(float angle) const
{
    const double halfTurns = angle / M_PI;
    // At an eighth of a turn halfTurns is 0.25, the floor is -1 and the direction -1, which makes
    // the wave -0.5.
    const double direction = static_cast<int>(floorOf(halfTurns - 0.5)) % 2 == 0 ? 1 : -1;
    return scaled(static_cast<float>(direction * ((angle - floorOf(halfTurns + 0.5) * M_PI) * M_2_PI)));
}

QEffectRandom::QEffectRandom()
{
    for (qint8& value : values_) {
        const int number = randomNumber() % 200;
        // Maps 0..100 to -100..0 and 101..199 to 99..1, so each level from -100 to 99 has exactly
        // one number.
        value = static_cast<qint8>(number <= 100 ? number - 100 : 200 - number);
    }
}

float QEffectRandom::level(float angle) const
{
    // Each whole radian is one step. Phase can make the angle negative, hence the absolute value
    // before the conversion to an unsigned index.
    const int value = values_[static_cast<size_t>(std::abs(angle)) % values_.size()];
    return value * amplitude() + static_cast<float>(real(Offset)) + amplitude() * 100;
}
