/*
 * Fills the frame with one repeating linear gradient that holds all stripes, moved along its
 * direction by the index's share of its length.
 */
#include "scenebuilder/effects/matrix/QEffectChasing.h"

#include <QPainter>
#include <QtMath>

QEffectChasing::QEffectChasing()
    : QEffectMatrixColor({{"Color width", 10, 1000, 30}, {"Angle", 0, 360, 0}, {"Gradient", 0, 100, 0}})
{
}

QImage QEffectChasing::renderFrame(int index)
{
    const int count = colorCount();
    const int length = count * whole(ColorWidth);
    const double shift = float(index) / float(periodTicks()) * float(length);
    const double angle = qDegreesToRadians(real(Angle));
    const QPointF direction(std::cos(angle), std::sin(angle));

    QLinearGradient stripes(direction * shift, direction * length + direction * shift);
    stripes.setSpread(QGradient::RepeatSpread);
    // The share of a stripe that is solid; the rest blends into the next.
    const double solid = real(Gradient) / 101;
    for (int i = 0; i < count; ++i) {
        stripes.setColorAt(double(i) / count, color(i));
        // Dividing by 101 keeps this stop before the next stripe's: with eight colours and
        // Gradient 100 the first ends at about 0.124, the second starts at 0.125.
        stripes.setColorAt((i + solid) / count, color(i));
    }
    // Ends on the first colour so that the repeats join without a seam.
    stripes.setColorAt(1, color(0));

    QImage frame = blankFrame();
    QPainter(&frame).fillRect(frame.rect(), stripes);
    return frame;
}
