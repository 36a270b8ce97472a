// What the round generators paint with.
#pragma once

#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"

#include <QPainterPath>

constexpr QPointF kFrameCentre(QEffectMatrixColor::kFrameSize / 2, QEffectMatrixColor::kFrameSize / 2);

// The area between two circles around the centre of the frame.
inline QPainterPath ring(double inner, double outer)
{
    QPainterPath path;
    path.addEllipse(kFrameCentre, outer, outer);
    path.addEllipse(kFrameCentre, inner, inner);
    return path;
}
