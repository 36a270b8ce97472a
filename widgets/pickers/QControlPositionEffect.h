// Shows the path of a position effect over one period, pan from left to right and tilt from bottom to top. The user
// drags a control point, or the whole shape. GUI thread.
#pragma once

#include "widgets/basic/HandleDrag.h"

#include <QVector>
#include <QWidget>

class QEffectPosition;

class QControlPositionEffect : public QWidget
{
    Q_OBJECT

public:
    explicit QControlPositionEffect(QWidget* parent = nullptr);

    // The effect is not owned. Its owner sets another one, or null, before destroying it.
    void setEffect(QEffectPosition* effect);

    QPoint toPixel(const QPoint& value) const;
    QPoint toValue(const QPoint& pixel) const;

protected:
    bool event(QEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    // -1 when none is near.
    int nearestPoint(const QPoint& pixel) const;
    void paintGrid(QPainter& painter) const;
    void paintPath(QPainter& painter) const;
    void paintHandles(QPainter& painter) const;

    QEffectPosition* effect_ = nullptr;
    int grabbed_ = -1; // -1: the whole shape
    HandleDrag drag_{this};
    QPoint pressValue_;
    QVector<QPoint> pointsAtPress_; // empty while no button is down
};
