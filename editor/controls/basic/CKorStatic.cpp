/*
 * Draws a label's text itself, wrapped or cut to one line, through paintText, which a subclass can
 * call with its own colour after painting a background.
 */
#include "editor/controls/basic/CKorStatic.h"

#include <QPainter>

namespace zephora {

CKorStatic::CKorStatic(const QString& text, QWidget* parent) : QLabel(text, parent)
{
    setTextFormat(Qt::PlainText);
    setWordWrap(true);
}

void CKorStatic::setElideMode(Qt::TextElideMode mode)
{
    elideMode_ = mode;
    setWordWrap(mode == Qt::ElideNone);
}

QSize CKorStatic::minimumSizeHint() const
{
    const QSize size = QLabel::minimumSizeHint();
    // With the label's own minimum width the layout would keep room for the whole text and never
    // squeeze it far enough to be cut.
    return elideMode_ == Qt::ElideNone ? size : QSize(0, size.height());
}

void CKorStatic::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    paintText(painter, palette().color(foregroundRole()));
}

void CKorStatic::paintText(QPainter& painter, const QColor& color)
{
    const QRect area = contentsRect();
    QString shown = text();
    if (elideMode_ != Qt::ElideNone) {
        shown = fontMetrics().elidedText(shown, elideMode_, area.width());
        // Escaped because the tip is rich text. A text that fits clears the tip.
        setToolTip(shown == text() ? QString() : "<p>" + text().toHtmlEscaped() + "</p>");
    }
    painter.setPen(color);
    painter.drawText(area, int(alignment()) | (wordWrap() ? Qt::TextWordWrap : 0), shown);
}

} // namespace zephora
