// The colours and the simple shapes that give the drawn controls their common look. Shapes cover whole pixels, so
// they are sharp at every density.
#pragma once

#include <QColor>
#include <QRect>

class QPainter;
class QPixmap;

namespace zephora {

struct Gradient
{
    QColor from; // top or left
    QColor to;
};

constexpr Gradient kHotGradient = {{255, 255, 220}, {247, 192, 91}};
constexpr Gradient kPressedGradient = {{251, 230, 148}, {238, 149, 21}}; // also for what is selected
constexpr Gradient kDialogGradient = {{210, 210, 210}, {255, 255, 255}};
constexpr QColor kHighlightFrame(229, 121, 72);
constexpr QColor kNeutralFrame(180, 180, 180);
constexpr QColor kViewGround(38, 162, 231);

// Right and bottom are the first column and row outside the rectangle, unlike QRect::right() and QRect::bottom().
constexpr QRect rectFromEdges(int left, int top, int right, int bottom)
{
    return QRect(left, top, right - left, bottom - top);
}

constexpr int rightEdge(const QRect& rect)
{
    return rect.left() + rect.width();
}

constexpr int bottomEdge(const QRect& rect)
{
    return rect.top() + rect.height();
}

// The first and the last row or column have exactly the two colours.
void fillVerticalGradient(QPainter& painter, const QRect& rect, const Gradient& gradient);
void fillHorizontalGradient(QPainter& painter, const QRect& rect, const Gradient& gradient);

// A line of one pixel along the inside of the rectangle.
void drawFrame(QPainter& painter, const QRect& rect, const QColor& color);

// One line in the painter's font, ending in an ellipsis if it is too long.
void drawTextLine(QPainter& painter, const QRect& rect, const QString& text, const QColor& color,
                  Qt::Alignment alignment = Qt::AlignCenter);

// Scales the picture smoothly to the rectangle.
void drawPicture(QPainter& painter, const QRect& rect, const QPixmap& picture);

} // namespace zephora
