// What controls have in common when they paint themselves. GUI thread.
#pragma once

#include <QPixmap>

class QPainter;
class QWidget;

// A transparent picture of the widget's size, at the density of its screen: for what is drawn once and painted often.
QPixmap emptyPicture(const QWidget& widget);

// The background and frame that the style sheet gives the widget, which a control with a paint event of its own lacks.
void paintStyledBackground(QPainter& painter, const QWidget& widget);
