// The colour wheel as a picture: hue and saturation on the disc, brightness on the ring around it. Picks one colour.
#pragma once

#include "widgets/QControlColorWheel.h"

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
    void paintEvent(QPaintEvent* event) override;
    void colorsChanged() override;

private:
    void buildPicture();
    void pickAt(const QPoint& point);
    int valueAt(double degrees) const;

    QPainterPath valueRing_;
    QImage picture_;
    QConicalGradient valueGradient_;
    double pictureRadius_ = 0;
    double valueMarkRadius_ = 0;
    // The gap at the top of the value ring, in degrees.
    double gapLeft_ = 0;
    double gapRight_ = 0;
    QPoint colorMark_;
    QPoint valueMark_;
};
