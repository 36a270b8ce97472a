#include "widgets/basic/QControlStatusText.h"

#include <QPainter>

QControlStatusText::QControlStatusText(const QString& text, QWidget* parent) : QLabel(text, parent)
{
    setObjectName(QStringLiteral("labelTime"));
    setTextFormat(Qt::PlainText);
    setAttribute(Qt::WA_OpaquePaintEvent);
}

void QControlStatusText::paintEvent(QPaintEvent*)
{
    constexpr int kIndent = 6;
    QPainter painter(this);
    painter.fillRect(rect(), QColor(palette().color(QPalette::Window).rgb()));
    // Kerning takes most of the time, and makes running digits jump.
    QFont plain = font();
    plain.setStyleStrategy(QFont::PreferNoShaping);
    painter.setFont(plain);
    const QFontMetrics metrics(plain);
    painter.drawText(kIndent, (height() - metrics.height()) / 2 + metrics.ascent(),
                     metrics.elidedText(text(), Qt::ElideRight, width() - kIndent));
}
