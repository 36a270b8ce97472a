/*
 * Turns a segment number and the progress within it into a point, which QEffectPosition::point
 * then clamps to the valid range. The circle derives its arcs from the neighbouring control points
 * and falls back to a straight line where no arc fits; the polygon interpolates between two
 * points. The random movement has its points drawn on construction, so playing it again gives the
 * same jumps.
 */
#include "scenebuilder/effects/position/Movements.h"

#include "scenebuilder/effects/position/ArcGeometry.h"

#include <cmath>

namespace {

QPointF onCircle(const QPointF& centre, double radius, double angle)
{
    return {std::trunc(centre.x() + std::cos(angle) * radius), std::trunc(centre.y() + std::sin(angle) * radius)};
}

// The angle from one point to another around the centre; counter-clockwise for a positive radius.
double sweep(double from, double to, double radius)
{
    const double span = to - from;
    if (radius > 0 && span < 0) return span + 2 * M_PI;
    if (radius < 0 && span > 0) return span - 2 * M_PI;
    return span;
}

QPointF onStraight(const QPoint& from, const QPoint& to, int ticks, float progress)
{
    if (ticks == 0) return from;
    // 64 bits, since a distance of up to 65535 times the ticks can exceed an int. The cast drops
    // the fraction, so the movement advances in whole ticks.
    const qint64 done = static_cast<int>(ticks * progress);
    return QPointF(from.x() + (to.x() - from.x()) * done / ticks, from.y() + (to.y() - from.y()) * done / ticks);
}

} // namespace

QPointF QEffectPosCircle::pointOn(int segment, float progress) const
{
    const int ticks = periodTicks() / points().size();
    // Two points are the ends of a diameter, and both segments together make one turn. With 50
    // ticks a segment, segment 1 at progress 0.5 has turned 75 / 100 of the circle.
    if (points().size() == 2) {
        const QPointF centre = midPoint(controlPoint(0), controlPoint(1));
        const double radius = pointDistance(centre, controlPoint(0));
        const double turned = ticks == 0 ? 0 : std::trunc((segment + progress) * ticks) * (2 * M_PI) / (2 * ticks);
        return onCircle(centre, radius, angleAroundCentre(centre, controlPoint(0), radius) + turned);
    }

    // A segment ends at the control point of its own number, so segment 0 comes from the last one.
    const QPoint from = controlPoint(segment - 1);
    const QPoint to = controlPoint(segment);
    const double before = signedCircleRadius(controlPoint(segment - 2), from, to);
    const double after = signedCircleRadius(from, to, controlPoint(segment + 1));
    // Where the path changes from a left turn to a right turn, two half arcs meet in the middle of the segment.
    const bool isSCurve = before * after < 0;
    // The mean of both radii, halved again for an S-curve: 300 and 500 give 400, but 300 and -500
    // give 200 for each half arc.
    const double radius = (std::abs(before) + std::abs(after)) / (isSCurve ? 4 : 2);
    const double signedRadius = before < 0 ? -radius : radius;
    const QPointF end = isSCurve ? midPoint(from, to) : QPointF(to);
    const std::optional<QPointF> centre = arcCentre(from, end, signedRadius);
    if (!centre) return onStraight(from, to, ticks, progress);

    // The second half of an S-curve is the first one reflected through the middle point. Progress
    // 0.75 computes the point for 0.25 and mirrors it at the end.
    const bool isMirrored = isSCurve && progress > 0.5f;
    const float arcTicks = isSCurve ? ticks / 2.0f : ticks;
    // With 100 ticks a half arc has 50; at progress 0.25 this gives 50 * 0.25 * 2 = 25, half of
    // that arc.
    const float done = std::trunc(arcTicks * (isMirrored ? 1 - progress : progress) * (isSCurve ? 2 : 1));
    // Angles are measured with the plain radius; the sign matters only to the direction of the
    // sweep.
    const double start = angleAroundCentre(*centre, from, radius);
    const double span = sweep(start, angleAroundCentre(*centre, end, radius), signedRadius);
    const QPointF point = onCircle(*centre, radius, ticks == 0 ? start : start + span * done / arcTicks);
    return isMirrored ? 2 * end - point : point;
}

QPointF QEffectPosPolygon::pointOn(int segment, float progress) const
{
    const QPoint from = controlPoint(segment);
    const QPoint way = controlPoint(segment + 1) - from;
    return {from.x() + way.x() * progress, from.y() + way.y() * progress};
}

QEffectPosRandom::QEffectPosRandom()
{
    const auto inMiddleHalf = [] { return randomNumber() % (kMaxValue / 2) + kMaxValue / 4; };
    for (QPoint& point : pool_)
        point = {inMiddleHalf(), inMiddleHalf()};
    // The base constructor has already put the diamond in. With the list empty and the pool
    // filled, parametersChanged takes its points from this class's newPoint.
    points().clear();
    parametersChanged();
}
