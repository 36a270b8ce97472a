/*
 * Gives controls that paint themselves a blank picture to draw into and their style sheet
 * background.
 */
#include "widgets/basic/WidgetPainting.h"

#include <QPainter>
#include <QStyleOption>
#include <QWidget>

QPixmap emptyPicture(const QWidget& widget)
{
    // Sized in device pixels: a widget of 100x40 at a ratio of 2 gets 200x80, while a painter on
    // it still uses the widget's coordinates.
    QPixmap picture(widget.size() * widget.devicePixelRatioF());
    picture.setDevicePixelRatio(widget.devicePixelRatioF());
    picture.fill(Qt::transparent);
    return picture;
}

void paintStyledBackground(QPainter& painter, const QWidget& widget)
{
    QStyleOption option;
    option.initFrom(&widget);
    widget.style()->drawPrimitive(QStyle::PE_Widget, &option, &painter, &widget);
}
