/*
 * Fills the background and then two opposite wedges, each with a conical gradient that starts at
 * the wedge's own edge.
 */
#include "scenebuilder/effects/matrix/QEffectLine.h"

#include "scenebuilder/effects/matrix/Ring.h"

#include <QPainter>

QEffectLine::QEffectLine() : QEffectMatrixColor({{"Length", 1, 100, 100}}, {Qt::black, Qt::red, Qt::black}) {}

QImage QEffectLine::renderFrame(int index)
{
    constexpr int kAngleSteps = 400;
    // With a period of 100 ticks, index 25 gives step 100 and thus 90 degrees.
    const int angle = index * kAngleSteps / periodTicks() * 360 / kAngleSteps;

    QConicalGradient trail(kFrameCentre, 0);
    trail.setColorAt(0, color(1));
    trail.setColorAt(real(Length) / 360, color(2));
    // The path still holds the first wedge when the second is filled. Transparency beyond the
    // trail keeps that fill from painting over it.
    trail.setColorAt(real(Length) / 360 + 0.01, Qt::transparent);

    QImage frame = blankFrame();
    QPainter painter(&frame);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillRect(frame.rect(), color(0));
    QPainterPath wedges;
    for (const int from : {angle, angle + 180}) {
        wedges.moveTo(kFrameCentre);
        wedges.arcTo(frame.rect(), from, real(Length));
        wedges.closeSubpath();
        trail.setAngle(from);
        painter.fillPath(wedges, trail);
    }
    return frame;
}
