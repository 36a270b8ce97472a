/*
 * Paints rounded panels, their titles and two-part shaded bars on top of the gradient and text
 * helpers of Painting.h, and decides whether a line of text needs a tool tip.
 */
#include "editor/controls/basic/Panels.h"

#include "editor/controls/basic/Fonts.h"

#include <QPainter>

namespace zephora {

void drawPanel(QPainter& painter, const QRect& rect, const Gradient& gradient)
{
    constexpr qreal kCornerRadius = 7;
    QLinearGradient fill(rect.topLeft(), rect.bottomLeft());
    fill.setColorAt(0, gradient.from);
    fill.setColorAt(1, gradient.to);
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QColor(255, 255, 255, 70));
    painter.setBrush(fill);
    // The inset of half a pixel centres the thin outline on whole pixels; without it the
    // antialiased line would blur across two rows or columns.
    painter.drawRoundedRect(QRectF(rect).adjusted(0.5, 0.5, -0.5, -0.5), kCornerRadius, kCornerRadius);
    painter.restore();
}

void drawPanelTitle(QPainter& painter, const QRect& rect, const QString& title, Qt::Alignment alignment)
{
    // The font stays set on the painter afterwards, whereas drawPanel restores the painter's
    // state.
    painter.setFont(sharedFont(kTitleFontSlot));
    drawTextLine(painter, rect, title, Qt::white, alignment | Qt::AlignVCenter);
}

void drawGradientBar(QPainter& painter, const QRect& rect, const BarColors& colors)
{
    // Rounds down: a height of 90 gives 22 rows to the quarter colour and 68 back.
    const int quarter = rect.height() / 4;
    fillVerticalGradient(painter, {rect.topLeft(), QSize(rect.width(), quarter)}, {colors.edge, colors.quarter});
    fillVerticalGradient(painter, rect.adjusted(0, quarter, 0, 0), {colors.quarter, colors.edge});
}

void drawHorizontalGradientBar(QPainter& painter, const QRect& rect, const BarColors& colors)
{
    const int quarter = rect.width() / 4;
    fillHorizontalGradient(painter, {rect.topLeft(), QSize(quarter, rect.height())}, {colors.edge, colors.quarter});
    fillHorizontalGradient(painter, rect.adjusted(quarter, 0, 0, 0), {colors.quarter, colors.edge});
}

QString textIfCutOff(const QString& text, const QFont& font, int width)
{
    // A text exactly as wide as the space counts as fitting.
    return QFontMetrics(font).horizontalAdvance(text) > width ? text : QString();
}

} // namespace zephora
