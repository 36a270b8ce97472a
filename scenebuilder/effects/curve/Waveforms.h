// The curve generators, one for each waveform.
#pragma once

#include "scenebuilder/effects/curve/QEffectCurve.h"

#include <array>

// With the default parameters the level starts at 50 %, peaks after an eighth of the period and
// completes two cycles.
class QEffectSinus : public QEffectCurve
{
public:
    // The registry reads this through effectEntry without creating an object.
    static constexpr char kName[] = "Sine";
    QString name() const override { return kName; }

private:
    float level(float angle) const override;
};

// Cubing keeps the sign and the extremes but flattens the middle: a sine of 0.5 becomes 0.125.
class QEffectSinus3 : public QEffectCurve
{
public:
    static constexpr char kName[] = "Sine 3";
    QString name() const override { return kName; }

private:
    float level(float angle) const override;
};

// A tangent repeats every half turn, so it runs twice as often as the sine at the same Rate.
class QEffectTangent : public QEffectCurve
{
public:
    static constexpr char kName[] = "Tangent";
    QString name() const override { return kName; }

private:
    float level(float angle) const override;
};

// Alternates between Offset + Size and Offset percent, before clamping.
class QEffectSquare : public QEffectCurve
{
public:
    static constexpr char kName[] = "Square";
    QString name() const override { return kName; }

private:
    float level(float angle) const override;
};

// Starts in the middle of its rise, because angle 0 gives 0.
class QEffectRamp : public QEffectCurve
{
public:
    static constexpr char kName[] = "Ramp";
    QString name() const override { return kName; }

private:
    float level(float angle) const override;
};

class QEffectRampInv : public QEffectCurve
{
public:
    static constexpr char kName[] = "Inverse Ramp";
    QString name() const override { return kName; }

private:
    float level(float angle) const override;
};

// Falls first: lowest after a quarter turn, highest after three quarters.
class QEffectTriangle : public QEffectCurve
{
public:
    static constexpr char kName[] = "Triangle";
    QString name() const override { return kName; }

private:
    float level(float angle) const override;
};

// Steps of levels that are drawn once and repeat every period.
class QEffectRandom : public QEffectCurve
{
public:
    static constexpr char kName[] = "Random";
    QEffectRandom();
    QString name() const override { return kName; }

private:
    float level(float angle) const override;

    // Percentages before Size is applied. Only the constructor draws them, so a change of
    // parameters keeps the pattern.
    std::array<qint8, 400> values_;
};
