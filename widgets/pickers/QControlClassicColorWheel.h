// The colour wheel as a picture: hue and saturation on the disc, brightness on the ring around it. Picks one colour.
// Embedded, it follows the mouse while the button is held; popped up, it follows the mouse without one. GUI thread.
// For callers outside the programs, which show the other wheels.
#pragma once

#include "widgets/pickers/QControlColorWheel.h"

class QControlClassicColorWheel : public QControlColorWheel
{
    Q_OBJECT

public:
    QControlClassicColorWheel(QWidget* parent, int radius);

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    QRegion shape() const override { return disc(radius() + 2); }

private:
    enum class Area { None, Disc, Ring };

    Area areaAt(const QPoint& point) const;
    void pickAt(const QPoint& point, Area area);
    int valueAt(const QPoint& point) const;

    QPixmap picture_;
    QPainterPath valueRing_;
    double discRadius_;
    double valueMarkRadius_;
    // The edges of the gap at the top of the value ring, in degrees. Value falls from the left one around to the right.
    double gapLeft_;
    double gapRight_;
    // What the mouse works on, or worked on last.
    Area area_ = Area::None;
};
