/*
 * Checks curve effects as levels asked for tick by tick: fixed samples of seven waveforms, the
 * pull of phase, size and offset, and a sweep over the registry's curves for range and repetition.
 * An untouched effect repeats after 125 ticks, which the sweep relies on.
 */
#include "scenebuilder/effects/EffectRegistries.h"
#include "scenebuilder/effects/curve/Waveforms.h"

#include <gtest/gtest.h>

namespace {

std::vector<int> levels(const QEffectCurve& curve)
{
    std::vector<int> values;
    for (const int tick : {0, 1, 6, 11, 36, 51})
        values.push_back(curve.value(tick));
    return values;
}

TEST(Curve, GivesTheWorkedLevels)
{
    EXPECT_EQ(levels(QEffectSinus()), (std::vector{50, 54, 78, 94, 27, 4}));
    // The ramp climbs 1.6 a tick from 50, two cycles in 125 ticks: tick 36 gives 107.6, which
    // wraps to 7.
    EXPECT_EQ(levels(QEffectRamp()), (std::vector{50, 51, 59, 67, 7, 31}));
    EXPECT_EQ(levels(QEffectRampInv()), (std::vector{50, 48, 40, 32, 92, 68}));
    EXPECT_EQ(levels(QEffectSinus3()), (std::vector{50, 50, 58, 85, 45, 11}));
    EXPECT_EQ(levels(QEffectSquare()), (std::vector{0, 100, 100, 100, 0, 0}));
    EXPECT_EQ(levels(QEffectTangent()), (std::vector{70, 70, 73, 79, 72, 58}));
    EXPECT_EQ(levels(QEffectTriangle()), (std::vector{50, 47, 31, 14, 65, 86}));
}

TEST(Curve, FollowsItsParameters)
{
    QEffectSinus sine;
    sine.setParameter(QEffectCurve::Phase, 90);
    // A delay of a quarter cycle starts the sine at its trough; an advance would give 100.
    EXPECT_EQ(sine.value(0), 0) << "the phase delays";
    sine.setParameter(QEffectCurve::Offset, 25);
    sine.setParameter(QEffectCurve::Size, 0);
    EXPECT_EQ(levels(sine), std::vector(6, 25));
}

TEST(Curve, EveryWaveformRepeatsAndStaysInRange)
{
    for (const EffectEntry& entry : curveEffects()) {
        const std::unique_ptr<QEffect> effect = entry.factory();
        EXPECT_EQ(effect->name(), entry.name);
        for (int i = 0; i < QEffectCurve::Offset; ++i)
            effect->setParameter(i, effect->parameter(i).maximum);
        const auto& curve = static_cast<const QEffectCurve&>(*effect);
        for (int tick = 0; tick < 125; ++tick) {
            EXPECT_LE(curve.value(tick), 100) << entry.name;
            EXPECT_EQ(curve.value(tick), curve.value(tick + 125)) << entry.name;
        }
    }
}

TEST(Effect, LastsAtLeastOneTick)
{
    QEffectSinus effect;
    // Less than a tick of 40 ms is raised to one, but 79 stays 79: nothing is rounded to whole
    // ticks.
    for (const auto& [given, kept] : {std::pair{0, 40}, {39, 40}, {79, 79}}) {
        effect.setPeriod(ORVTime(0, 0, given));
        EXPECT_EQ(effect.period().toMSecs(), kept);
    }
}

} // namespace
