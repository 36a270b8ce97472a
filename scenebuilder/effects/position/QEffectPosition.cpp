/*
 * Maps a tick to a segment and a progress, lets the subclass place the point and clamps the
 * result. The list of control points follows the parameter for their number.
 */
#include "scenebuilder/effects/position/QEffectPosition.h"

#include "scenebuilder/effects/position/ArcGeometry.h"

#include <algorithm>

QPoint QEffectPosition::clamped(const QPointF& point)
{
    // Clamped before the cast, because converting a double beyond the range of int is undefined.
    const auto clamp = [](double value) { return static_cast<int>(std::clamp(value, 0.0, double(kMaxValue))); };
    return {clamp(point.x()), clamp(point.y())};
}

QVector<QPoint> QEffectPosition::diamond()
{
    return {{16383, 32767}, {32767, 49151}, {49151, 32767}, {32767, 16383}};
}

QEffectPosition::QEffectPosition(const QVector<QPoint>& points)
    : QEffect({{"Number of points", 2, 10, double(points.size())}, {"Phasing", 0, 1000, 0}}), points_(points)
{
}

QPoint QEffectPosition::point(int tick) const
{
    // With 4 points and a period of 200, tick 250 wraps to 50 and gives 1.0: the start of segment
    // 1.
    const float along = float(points_.size() * (tick % periodTicks())) / float(periodTicks());
    const int segment = static_cast<int>(along);
    return clamped(pointOn(segment, along - segment));
}

QPoint QEffectPosition::newPoint() const
{
    if (points_.size() < 2) return {kMaxValue / 2, kMaxValue / 2};
    return midPoint(points_.last(), points_.first()).toPoint();
}

void QEffectPosition::parametersChanged()
{
    // At least one point must remain, since segments and controlPoint divide by the number of
    // points.
    const int count = std::max(whole(NumberOfPoints), 1);
    while (points_.size() < count)
        points_.append(newPoint());
    points_.resize(count);
}
