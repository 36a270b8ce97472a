// The effects that turn a tick into a level.
#pragma once

#include "scenebuilder/effects/QEffect.h"

class QEffectCurve : public QEffect
{
public:
    // Rate counts half cycles per period. Phasing is for whoever spreads the curve over several beams.
    enum Parameter { Rate, Size, Phase, Offset, Phasing };

    Type type() const override { return Curve; }
    // 0 to 100 %.
    uchar value(int tick) const;

protected:
    QEffectCurve();

    // The level in percent at an angle in radians, before it is truncated and clamped. Single precision throughout:
    // shows are generated with exactly these levels.
    virtual float level(float angle) const = 0;

    float amplitude() const { return static_cast<float>(real(Size) / 200); }
    float offset() const { return static_cast<float>(real(Offset) / 100); }
    // The level of a waveform that swings between -1 and 1.
    float scaled(float wave) const { return (wave * amplitude() + offset() + amplitude()) * 100; }
};
