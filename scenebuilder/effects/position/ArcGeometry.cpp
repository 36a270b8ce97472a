/*
 * Finds centres and radii of circles by intersecting perpendicular bisectors, written as y = slope
 * * x + intercept. A vertical bisector has no such form, so it is passed on as an empty optional
 * and handled by the callers. Results that are points are truncated to whole numbers, so a centre
 * is slightly off and distances to it are approximate.
 */
#include "scenebuilder/effects/position/ArcGeometry.h"

#include <algorithm>
#include <cmath>

namespace {

struct Line
{
    double slope;
    double intercept;

    double at(double x) const { return x * slope + intercept; }
};

// None where it would be vertical.
std::optional<Line> perpendicularBisector(const QPointF& p, const QPointF& q)
{
    // For (0, 0) and (4, 2) the slope is 4 / -2 = -2 and the middle (2, 1), which gives an
    // intercept of 5.
    if (p.y() == q.y()) return {};
    const double slope = (q.x() - p.x()) / (p.y() - q.y());
    const QPointF middle = midPoint(p, q);
    return Line{slope, middle.y() - slope * middle.x()};
}

std::optional<QPointF> crossing(const std::optional<Line>& a, const std::optional<Line>& b)
{
    // Equal slopes would divide by zero below.
    if (!a || !b || a->slope == b->slope) return {};
    const double x = std::trunc((b->intercept - a->intercept) / (a->slope - b->slope));
    return QPointF(x, std::trunc(a->at(x)));
}

} // namespace

QPointF midPoint(const QPointF& p, const QPointF& q)
{
    return {std::trunc((p.x() + q.x()) / 2), std::trunc((p.y() + q.y()) / 2)};
}

double pointDistance(const QPointF& p, const QPointF& q)
{
    return std::sqrt(QPointF::dotProduct(q - p, q - p));
}

double angleAroundCentre(const QPointF& centre, const QPointF& point, double radius)
{
    if (radius == 0) return 0;
    // Because centres are truncated, a point can lie a little outside the radius; unclamped, acos
    // would then return NaN. It covers the upper half only, so points below the centre are
    // mirrored.
    const double angle = std::acos(std::clamp((point.x() - centre.x()) / radius, -1.0, 1.0));
    return point.y() < centre.y() ? 2 * M_PI - angle : angle;
}

std::optional<QPointF> arcCentre(const QPointF& from, const QPointF& to, double radius)
{
    const double chord = pointDistance(from, to);
    // Pythagoras on half the chord: radius 5 and chord 6 leave 25 - 9 = 16, so the centre is 4
    // away from the middle.
    const double squaredHeight = radius * radius - chord * chord / 4;
    if (squaredHeight <= 0) return {};
    const double height = std::sqrt(squaredHeight);
    const QPointF middle = midPoint(from, to);

    const std::optional<Line> bisector = perpendicularBisector(from, to);
    if (!bisector) {
        // Seen along the way from the first point to the second, the centre lies to the left for a
        // positive radius and to the right for a negative one.
        const bool isBelow = radius > 0 ? to.x() < from.x() : from.x() < to.x();
        return QPointF(middle.x(), std::trunc(isBelow ? middle.y() - height : middle.y() + height));
    }
    // The horizontal share of the height along the bisector: with slope 0.75 the cosine is 0.8, so
    // a height of 5 gives 4.
    const double offset = std::abs(std::cos(std::atan(bisector->slope)) * height);
    const bool isLeft = (bisector->at(from.x()) > from.y()) != (radius < 0);
    const double x = std::trunc(isLeft ? middle.x() - offset : middle.x() + offset);
    return QPointF(x, std::trunc(bisector->at(x)));
}

double signedCircleRadius(const QPointF& a, const QPointF& b, const QPointF& c)
{
    // The cross product is positive for a left turn. It is 0 for points in line and also when two
    // of them coincide.
    const double turn = (b.x() - a.x()) * (c.y() - a.y()) - (b.y() - a.y()) * (c.x() - a.x());
    if (turn == 0) return 0;
    const std::optional<Line> ab = perpendicularBisector(a, b);
    const std::optional<Line> bc = perpendicularBisector(b, c);
    const std::optional<Line> ac = perpendicularBisector(a, c);
    // At most one of the three bisectors is vertical here, so another pair can still give the
    // centre.
    for (const std::optional<QPointF>& centre : {crossing(bc, ac), crossing(ab, ac), crossing(ab, bc)})
        if (centre) return std::copysign(pointDistance(*centre, a), turn);
    return 0;
}
