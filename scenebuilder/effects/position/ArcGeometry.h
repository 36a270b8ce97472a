// Circles through control points. Points are whole numbers, held as doubles because the centre of a nearly straight arc
// lies very far away. y grows upwards, and a positive radius turns counter-clockwise.
#pragma once

#include <QPointF>

#include <optional>

QPointF midPoint(const QPointF& p, const QPointF& q);
double pointDistance(const QPointF& p, const QPointF& q);
// 0 to 2 pi.
double angleAroundCentre(const QPointF& centre, const QPointF& point, double radius);
// None where the radius is too small to join the points.
std::optional<QPointF> arcCentre(const QPointF& from, const QPointF& to, double radius);
// Of the circle through three points; 0 where they are in line.
double signedCircleRadius(const QPointF& a, const QPointF& b, const QPointF& c);
