/*
 * Draws a colour swatch as a checkable button at a fixed place, with a checker pattern for the
 * transparent colour and a heavier frame while it is checked.
 */
#include "editor/goboeditor/CKORImageEditorPicker.h"

#include "editor/controls/basic/Painting.h"
#include "editor/goboeditor/CAlphaBitmap.h"

#include <QPainter>

namespace zephora {

CKORImageEditorPicker::CKORImageEditorPicker(QRgb color, const QRect& place, QWidget* parent)
    : QAbstractButton(parent), color_(color)
{
    setGeometry(place);
    setCheckable(true);
    setFocusPolicy(Qt::NoFocus);
    setCursor(Qt::PointingHandCursor);
}

void CKORImageEditorPicker::setColor(QRgb color)
{
    color_ = color;
    update();
}

void CKORImageEditorPicker::paintEvent(QPaintEvent*)
{
    constexpr QColor kChecker(235, 235, 235);
    constexpr QColor kShadow(105, 105, 105);
    QPainter painter(this);
    painter.fillRect(rect(), color_ == kTransparentColor ? Qt::white : QColor(color_));
    if (color_ == kTransparentColor) {
        // Two opposite quarters turn grey over the white ground; in a swatch of 22 by 22 they meet
        // at 11, 11.
        const QPoint middle(width() / 2, height() / 2);
        painter.fillRect(QRect(0, 0, middle.x(), middle.y()), kChecker);
        painter.fillRect(QRect(middle, rect().bottomRight()), kChecker);
    }
    if (!isChecked()) return drawFrame(painter, rect(), kShadow);
    // Black, white and black frames lie inside each other, so the mark shows on dark and light
    // colours alike.
    for (int inset = 0; inset < 3; ++inset)
        drawFrame(painter, rect().adjusted(inset, inset, -inset, -inset), inset == 1 ? Qt::white : Qt::black);
}

} // namespace zephora
