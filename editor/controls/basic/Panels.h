// The panels on which the controls of a view stand, and the shaded bars of their tiles.
#pragma once

#include "editor/controls/basic/Painting.h"

class QFont;

namespace zephora {

constexpr Gradient kPanelGradient = {{24, 104, 156}, {17, 78, 120}};

// A plate with round corners.
void drawPanel(QPainter& painter, const QRect& rect, const Gradient& gradient = kPanelGradient);
// In white and the title font.
void drawPanelTitle(QPainter& painter, const QRect& rect, const QString& title,
                    Qt::Alignment alignment = Qt::AlignLeft);

// A bar runs from `edge` to `quarter` over the first quarter of its length, and back over the rest.
struct BarColors
{
    QColor quarter;
    QColor edge;
};

void drawGradientBar(QPainter& painter, const QRect& rect, const BarColors& colors);           // top to bottom
void drawHorizontalGradientBar(QPainter& painter, const QRect& rect, const BarColors& colors); // left to right

// The text itself if it is wider than `width`, else an empty one: the tool tip for a line that may be shortened.
QString textIfCutOff(const QString& text, const QFont& font, int width);

} // namespace zephora
