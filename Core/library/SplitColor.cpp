/*
 * Averages, paints and filters a colour of two halves; equal halves are painted as one plain
 * colour.
 */
#include "Core/library/SplitColor.h"

#include "Core/patch/ColorTools.h"

#include <QLinearGradient>

QColor SplitColor::mean() const
{
    if (left == right) return left;
    return QColor((left.red() + right.red()) / 2, (left.green() + right.green()) / 2, (left.blue() + right.blue()) / 2);
}

QBrush SplitColor::brush() const
{
    if (left == right) return left;
    QLinearGradient halves(0, 0, 1, 0);
    // Positions from 0 to 1 span the filled shape, so the close stops below make a sharp edge
    // mid-way.
    halves.setCoordinateMode(QGradient::ObjectMode);
    halves.setStops({{0, left}, {0.499, left}, {0.501, right}, {1, right}});
    return halves;
}

SplitColor SplitColor::through(const SplitColor& filter) const
{
    return {mixColors(left, filter.left), mixColors(right, filter.right)};
}
