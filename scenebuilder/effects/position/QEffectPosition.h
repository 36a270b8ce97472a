// The effects that turn a tick into a position: 16-bit pan in x and tilt in y, along control points that the user
// drags.
#pragma once

#include "scenebuilder/effects/QEffect.h"

#include <QPoint>
#include <QVector>

class QEffectPosition : public QEffect
{
public:
    // Phasing is for whoever spreads the movement over several beams.
    enum Parameter { NumberOfPoints, Phasing };
    static constexpr int kMaxValue = 65535;
    // The nearest position that a fixture can take.
    static QPoint clamped(const QPointF& point);

    Type type() const override { return Position; }
    QPoint point(int tick) const;

    // As many as the parameter says. They can be moved.
    QVector<QPoint>& points() { return points_; }
    const QVector<QPoint>& points() const { return points_; }

protected:
    static QVector<QPoint> diamond();
    explicit QEffectPosition(const QVector<QPoint>& points = diamond());

    // The period has one segment for each control point; the progress within it is at least 0 and below 1.
    virtual QPointF pointOn(int segment, float progress) const = 0;
    // The point to append when the user asks for one more.
    virtual QPoint newPoint() const;

    // Counts round the list, in both directions.
    QPoint controlPoint(int index) const { return points_.at((index + 2 * points_.size()) % points_.size()); }
    void parametersChanged() override;

private:
    QVector<QPoint> points_;
};
