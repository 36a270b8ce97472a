/*
 * Paints the frame as thin concentric rings with one conical gradient, whose angle advances with
 * the frame index and shifts from ring to ring.
 */
#include "scenebuilder/effects/matrix/QEffectSpiral.h"

#include "scenebuilder/effects/matrix/Ring.h"

#include <QPainter>

QEffectSpiral::QEffectSpiral()
    : QEffectMatrixColor({{"Radius", -180, 180, -30}, {"Arm count", 1, 10, 1}, {"Gradient", 0, 100, 0}}, rainbow(), 200)
{
}

QImage QEffectSpiral::renderFrame(int index)
{
    QConicalGradient wheel(kFrameCentre, 0);
    const int sectors = colorCount() * whole(ArmCount);
    const double solid = real(Gradient) / 101;
    // Two stops hold a colour over part of its sector. A gradient of 100 makes solid 0.99, still
    // short of the next sector's stop; at 0 both stops coincide and the colours blend all the way.
    for (int i = 0; i < sectors; ++i) {
        wheel.setColorAt(double(i) / sectors, color(i));
        wheel.setColorAt((i + solid) / sectors, color(i));
    }
    wheel.setColorAt(1, color(0));

    // Rings further out than the corners paint nothing.
    constexpr int kRings = 72;
    const int start = index * 360 / periodTicks();
    const double twist = real(Radius) / 10;
    QImage frame = blankFrame();
    QPainter painter(&frame);
    for (int radius = 0; radius < kRings; ++radius) {
        // In degrees: a radius of -30 turns each ring by -3 against the one inside it.
        wheel.setAngle(start + (radius - 1) * twist);
        painter.fillPath(ring(radius, radius + 1), wheel);
    }
    return frame;
}
