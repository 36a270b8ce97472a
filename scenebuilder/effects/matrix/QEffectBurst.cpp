/*
 * Paints concentric rings whose radii grow with the index and wrap to the centre once they pass
 * the outermost one. In one period they grow by a whole cycle of the colours, so the last frame
 * leads into the first.
 */
#include "scenebuilder/effects/matrix/QEffectBurst.h"

#include "scenebuilder/effects/matrix/Ring.h"

#include <QPainter>

#include <algorithm>

QEffectBurst::QEffectBurst()
    : QEffectMatrixColor({{"Color width", 10, 900, 50}, {"Gradient", 0, 100, 0}}, rainbow(), 900)
{
}

QImage QEffectBurst::renderFrame(int index)
{
    constexpr int kDiagonal = 141;
    const int count = colorCount();
    const int width = whole(ColorWidth);
    // Whole cycles of the colours, so that the last ring can come back as the first.
    const int rings = (std::max(kDiagonal / width, 1) + count - 1) / count * count;
    const int growth = index * width * count / periodTicks();

    QImage frame = blankFrame();
    QPainter painter(&frame);
    for (int i = 0; i < rings; ++i) {
        const double outer = (growth + i * width) % (rings * width);
        // A ring of radius 0 covers nothing, and would divide by zero below.
        if (outer == 0) continue;
        const double inner = std::max(outer - width, 0.0);
        // With Gradient 100 and radii 50 and 100 this is 0.495, so the colours blend only between
        // 0.5 and 0.505.
        const double solid = std::max((real(Gradient) - 1) * (1 - inner / outer) / 100, 0.0);
        QRadialGradient gradient(kFrameCentre, outer);
        gradient.setColorAt(inner / outer, color(i));
        gradient.setColorAt(1 - solid, color(i + 1));
        painter.fillPath(ring(inner, outer), gradient);
    }
    return frame;
}
