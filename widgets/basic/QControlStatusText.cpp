/*
 * Shows a line of text by copying cached pictures of its characters side by side. setText compares
 * the old text with the new one and asks for a repaint of the strip that differs; paintEvent walks
 * the whole text but draws only what touches the strip. Both add up the same cached advances, so
 * strip and characters agree.
 */
#include "widgets/basic/QControlStatusText.h"

#include <QPaintEvent>
#include <QPainter>

#include <algorithm>
#include <utility>

namespace {
constexpr int kIndent = 6;
// How far a character may reach into its neighbours.
constexpr int kOverhang = 2;
constexpr QChar kEllipsis(0x2026);
} // namespace

QControlStatusText::QControlStatusText(const QString& text, QWidget* parent) : QWidget(parent), text_(text)
{
    setObjectName(QStringLiteral("labelTime"));
    setAttribute(Qt::WA_OpaquePaintEvent);
}

void QControlStatusText::setText(const QString& text)
{
    const QString old = std::exchange(text_, text);
    if (text == old) return;
    const int oldEnd = kIndent + widthOf(old);
    const int newEnd = kIndent + widthOf(text);
    // A different end leaves old pixels behind or uncovers new ones, and in a text that is too
    // long the ellipsis may move.
    if (oldEnd != newEnd || newEnd > width()) return update();

    // With advances of 8, "01:25" to "01:35" shares three characters at the start and one at the
    // end: left is 6 + 24 - 2 = 28, right is 46 - 8 + 2 = 40.
    const auto sameAtStart = std::mismatch(text.begin(), text.end(), old.begin(), old.end()).first - text.begin();
    const auto sameAtEnd = std::mismatch(text.rbegin(), text.rend(), old.rbegin(), old.rend()).first - text.rbegin();
    const int left = kIndent + widthOf(QStringView(text).left(sameAtStart)) - kOverhang;
    const int right = newEnd - widthOf(QStringView(text).right(sameAtEnd)) + kOverhang;
    update(left, 0, right - left, height());
}

void QControlStatusText::paintEvent(QPaintEvent* event)
{
    if (std::exchange(density_, devicePixelRatioF()) != devicePixelRatioF()) characters_.clear();
    QPainter painter(this);
    painter.fillRect(event->rect(), QColor(palette().color(QPalette::Window).rgb()));

    // A text that is too long must leave room for the ellipsis: at width 50 and advances of 8, six
    // characters end at 54, so the limit is 42 and the ellipsis replaces the fifth.
    const bool fits = kIndent + widthOf(text_) <= width();
    const int limit = fits ? width() : width() - character(kEllipsis).advance;
    int x = kIndent;
    for (const QChar code : qAsConst(text_)) {
        const bool isCutOff = x + character(code).advance > limit;
        const Character& shown = character(isCutOff ? kEllipsis : code);
        if (x - kOverhang <= event->rect().right() && x + shown.advance + kOverhang > event->rect().left())
            painter.drawPixmap(x - kOverhang, (height() - qRound(shown.picture.height() / density_)) / 2,
                               shown.picture);
        if (isCutOff) break;
        x += shown.advance;
    }
}

void QControlStatusText::changeEvent(QEvent* event)
{
    characters_.clear();
    QWidget::changeEvent(event);
}

// Use the reference before the next call, which may add to the hash.
const QControlStatusText::Character& QControlStatusText::character(QChar code)
{
    Character& made = characters_[code];
    if (!made.picture.isNull()) return made;
    const QFontMetrics metrics = fontMetrics();
    made.advance = metrics.horizontalAdvance(code);
    // The overhang also keeps the picture of a character without width from being null, which
    // would have it made again at every call.
    made.picture = QPixmap(QSize(made.advance + 2 * kOverhang, metrics.height()) * density_);
    made.picture.setDevicePixelRatio(density_);
    made.picture.fill(Qt::transparent);
    QPainter painter(&made.picture);
    painter.setFont(font());
    painter.setPen(palette().color(QPalette::WindowText));
    painter.drawText(kOverhang, metrics.ascent(), code);
    return made;
}

int QControlStatusText::widthOf(QStringView text)
{
    int sum = 0;
    for (const QChar code : text)
        sum += character(code).advance;
    return sum;
}
