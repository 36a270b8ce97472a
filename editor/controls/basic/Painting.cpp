/*
 * Draws gradients, frames, lines of text and pictures with a painter that the caller has set up.
 * Both gradients share fillGradient(). drawTextLine() measures and draws with the painter's
 * current font, so that has to be set first. It leaves its pen behind, while drawPicture() puts
 * the render hint back.
 */
#include "editor/controls/basic/Painting.h"

#include <QPainter>

namespace zephora {
namespace {

void fillGradient(QPainter& painter, const QRect& rect, const Gradient& gradient, Qt::Orientation direction)
{
    if (rect.isEmpty()) return;
    // From the middle of the first pixel to the middle of the last.
    const QRectF centres = QRectF(rect).adjusted(0.5, 0.5, -0.5, -0.5);
    // Ten rows from 0 run from 0.5 to 9.5, so the first row gets exactly the first colour and the
    // last row the second.
    QLinearGradient brush(centres.topLeft(), direction == Qt::Vertical ? centres.bottomLeft() : centres.topRight());
    brush.setColorAt(0, gradient.from);
    brush.setColorAt(1, gradient.to);
    painter.fillRect(rect, brush);
}

} // namespace

void fillVerticalGradient(QPainter& painter, const QRect& rect, const Gradient& gradient)
{
    fillGradient(painter, rect, gradient, Qt::Vertical);
}

void fillHorizontalGradient(QPainter& painter, const QRect& rect, const Gradient& gradient)
{
    fillGradient(painter, rect, gradient, Qt::Horizontal);
}

void drawFrame(QPainter& painter, const QRect& rect, const QColor& color)
{
    if (rect.isEmpty()) return;
    // bottom() and right() are the last pixels inside, so the frame lies within the rectangle.
    painter.fillRect(rect.left(), rect.top(), rect.width(), 1, color);
    painter.fillRect(rect.left(), rect.bottom(), rect.width(), 1, color);
    painter.fillRect(rect.left(), rect.top(), 1, rect.height(), color);
    painter.fillRect(rect.right(), rect.top(), 1, rect.height(), color);
}

void drawTextLine(QPainter& painter, const QRect& rect, const QString& text, const QColor& color,
                  Qt::Alignment alignment)
{
    // Chinese, Japanese and Korean come from a font with higher lines. Centred on our font's line, they keep its level.
    QRect line = rect;
    // Text aligned to the top is centred in a line as high as the font, which still starts at the
    // top of the rectangle.
    if (alignment & Qt::AlignTop) {
        line.setHeight(painter.fontMetrics().height());
        alignment = (alignment & Qt::AlignHorizontal_Mask) | Qt::AlignVCenter;
    }
    painter.setPen(color);
    // Higher letters may reach beyond that line, so it must not clip them; the width is kept by
    // eliding.
    painter.drawText(line, int(alignment) | Qt::TextSingleLine | Qt::TextDontClip,
                     painter.fontMetrics().elidedText(text, Qt::ElideRight, rect.width()));
}

void drawPicture(QPainter& painter, const QRect& rect, const QPixmap& picture)
{
    const bool wasSmooth = painter.testRenderHint(QPainter::SmoothPixmapTransform);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(rect, picture);
    painter.setRenderHint(QPainter::SmoothPixmapTransform, wasSmooth);
}

} // namespace zephora
