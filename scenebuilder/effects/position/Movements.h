// The position generators: the ways from one control point to the next.
#pragma once

#include "scenebuilder/effects/position/QEffectPosition.h"

#include <array>

// Along arcs.
class QEffectPosCircle : public QEffectPosition
{
public:
    static constexpr char kName[] = "Circle";
    QString name() const override { return kName; }

private:
    QPointF pointOn(int segment, float progress) const override;
};

// In straight lines.
class QEffectPosPolygon : public QEffectPosition
{
public:
    static constexpr char kName[] = "Polygon";
    explicit QEffectPosPolygon(const QVector<QPoint>& points = diamond()) : QEffectPosition(points) {}
    QString name() const override { return kName; }

private:
    QPointF pointOn(int segment, float progress) const override;
};

// Back and forth.
class QEffectPosLine : public QEffectPosPolygon
{
public:
    static constexpr char kName[] = "Line";
    QEffectPosLine() : QEffectPosPolygon({{16383, 32767}, {49151, 32767}}) {}
    QString name() const override { return kName; }
};

// In jumps, between points that are drawn once.
class QEffectPosRandom : public QEffectPosition
{
public:
    static constexpr char kName[] = "Random";
    QEffectPosRandom();
    QString name() const override { return kName; }

private:
    QPointF pointOn(int segment, float) const override { return controlPoint(segment); }
    QPoint newPoint() const override { return pool_[points().size() % pool_.size()]; }

    std::array<QPoint, 10> pool_;
};
