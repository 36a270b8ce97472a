/*
 * Paints in two layers: a cached picture of what stays the same, and the bars and level numbers
 * drawn over it at each paint. setLevels marks the cells whose level differs, and paintEvent
 * redraws the cells in the marked region. A resize drops the picture, which the next paint builds
 * again.
 */
#include "widgets/faders/QControlDmxOut.h"

#include "widgets/basic/WidgetPainting.h"

#include <QPaintEvent>
#include <QPainter>

namespace {

constexpr int kColumns = 32;
constexpr int kRows = QControlDmxOut::kChannels / kColumns;
// The strip at the bottom of a cell that holds the channel's number.
constexpr int kNumberHeight = 10;
constexpr int kFontSize = 8;
const QColor kNumberBackground(81, 81, 81);

QColor translucent(QColor color, int alpha)
{
    color.setAlpha(alpha);
    return color;
}

QFont smallFont(QFont font)
{
    font.setPixelSize(kFontSize);
    return font;
}

} // namespace

QControlDmxOut::QControlDmxOut(QWidget* parent) : QWidget(parent)
{
    // 32 cells of 20 pixels and 16 of 30, plus one pixel for the closing border line.
    setMinimumSize(641, 481);
}

void QControlDmxOut::setLevels(const Levels& levels)
{
    if (levels == levels_) return;
    for (int channel = 0; channel < kChannels; ++channel)
        if (levels[channel] != levels_[channel]) update(cell(channel));
    // Stored after the loop, which still needs the old levels to compare; update() only schedules
    // the painting, so that sees the new ones.
    levels_ = levels;
}

QRect QControlDmxOut::cell(int channel) const
{
    // Whole pixels: a width of 700 gives cells of 21 and leaves 28 pixels free at the right.
    const int cellWidth = width() / kColumns;
    const int cellHeight = height() / kRows;
    return {channel % kColumns * cellWidth, channel / kColumns * cellHeight, cellWidth, cellHeight};
}

void QControlDmxOut::drawBackground()
{
    background_ = emptyPicture(*this);
    QPainter painter(&background_);
    paintStyledBackground(painter, *this);

    painter.setFont(smallFont(font()));
    painter.setPen(Qt::white);
    for (int channel = 0; channel < kChannels; ++channel) {
        QRect number = cell(channel);
        // bottom() is the last row inside the rectangle, hence the + 1.
        number.setTop(number.bottom() - kNumberHeight + 1);
        painter.fillRect(number, kNumberBackground);
        painter.drawText(number.translated(0, 1), Qt::AlignCenter, QString::number(channel + 1));
    }

    painter.setPen(translucent(palette().color(foregroundRole()), 50));
    painter.drawRect(0, 0, width() - 1, height() - 1);
    for (int column = 1; column < kColumns; ++column) {
        const int x = cell(column).left();
        painter.drawLine(x, 0, x, height());
    }
    for (int row = 1; row < kRows; ++row) {
        const int y = cell(row * kColumns).top();
        painter.drawLine(0, y, width(), y);
    }
}

void QControlDmxOut::paintEvent(QPaintEvent* event)
{
    if (background_.isNull()) drawBackground();
    QPainter painter(this);
    painter.drawPixmap(0, 0, background_);

    painter.setFont(smallFont(font()));
    painter.setPen(palette().color(foregroundRole()));
    const QColor barColor = translucent(palette().color(QPalette::Highlight), 150);
    for (int channel = 0; channel < kChannels; ++channel) {
        const QRect area = cell(channel).adjusted(1, 1, -1, -kNumberHeight);
        if (!event->region().intersects(area)) continue;
        // Rounds down: in an area 19 high, level 128 gives 9 rows, and levels below 14 give none.
        const int height = area.height() * levels_[channel] / 255;
        painter.fillRect(area.left(), area.bottom() + 1 - height, area.width(), height, barColor);
        painter.drawText(area, Qt::AlignCenter, QString::number(levels_[channel]));
    }
}

void QControlDmxOut::resizeEvent(QResizeEvent* event)
{
    // A null picture tells paintEvent to draw a new one.
    background_ = QPixmap();
    QWidget::resizeEvent(event);
}
