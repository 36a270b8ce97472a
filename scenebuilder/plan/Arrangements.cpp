/*
 * Computes places without moving anything: the result has one place for each size, in the same
 * order, so a caller can match them by index.
 */
#include "scenebuilder/plan/Arrangements.h"

#include <algorithm>
#include <cmath>

QPoint snapToGrid(const QPoint& point)
{
    // From zero up, odd coordinates go up by one: 3 gives 4 / 2 * 2 = 4, and 4 gives 5 / 2 * 2 =
    // 4.
    return {(point.x() + 1) / 2 * 2, (point.y() + 1) / 2 * 2};
}

QVector<QPointF> arrangeInMatrix(const QVector<QSizeF>& sizes, int columns, const QPointF& corner)
{
    constexpr int kGap = 2;
    QVector<QPointF> places;
    QPointF next = corner;
    int rowHeight = 0;
    for (const QSizeF& size : sizes) {
        places.append(next);
        rowHeight = std::max(rowHeight, static_cast<int>(size.height()));
        next.rx() += size.width() + kGap;
        // A full row returns to the left edge and clears the height for the next. columns must not
        // be 0.
        if (places.size() % columns == 0) next = {corner.x(), next.y() + std::exchange(rowHeight, 0) + kGap};
    }
    return places;
}

int squareColumns(int count)
{
    return static_cast<int>(std::sqrt(count));
}

QVector<QPointF> arrangeInCircle(const QVector<QSizeF>& sizes, const QPointF& centre)
{
    const int count = sizes.size();
    // The circumference is count diagonals: 8 of 50 give 400 / 6.28, cut to a radius of 63.
    // first() needs a list that is not empty.
    const double diagonal = std::hypot(sizes.first().width(), sizes.first().height());
    const auto radius = static_cast<int>(count * diagonal / (2 * M_PI));
    QVector<QPointF> places;
    for (int i = 0; i < count; ++i) {
        const auto angle = static_cast<float>(2 * M_PI * i / count - M_PI / 2);
        places.append(
            {std::trunc(centre.x()) + radius * std::cos(angle), std::trunc(centre.y()) + radius * std::sin(angle)});
    }
    return places;
}
