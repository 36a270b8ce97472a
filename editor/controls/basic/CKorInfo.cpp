/*
 * Shades the panel from the edge colour to the middle colour over its top quarter and back again
 * over the rest, then has CKorStatic draw the text inside the margins.
 */
#include "editor/controls/basic/CKorInfo.h"

#include "editor/controls/basic/Painting.h"

#include <QPainter>

namespace zephora {

CKorInfo::CKorInfo(const QString& text, QWidget* parent) : CKorStatic(text, parent)
{
    setContentsMargins(10, 5, 10, 5);
}

void CKorInfo::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const int quarter = height() / 4;
    fillVerticalGradient(painter, rectFromEdges(0, 0, width(), quarter), {edgeColor, midColor});
    fillVerticalGradient(painter, rectFromEdges(0, quarter, width(), height()), {midColor, edgeColor});
    paintText(painter, textColor);
}

} // namespace zephora
