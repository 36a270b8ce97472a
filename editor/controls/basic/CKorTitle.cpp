/*
 * Draws a section title at the top left and a shaded band below it; the size hint and the painting
 * use the same shared font, so that the measured width fits.
 */
#include "editor/controls/basic/CKorTitle.h"

#include "editor/controls/basic/Fonts.h"
#include "editor/controls/basic/Painting.h"

#include <QPainter>

namespace zephora {
namespace {

constexpr int kBandTop = 20;
constexpr int kBandHeight = 4;
constexpr QColor kTitleColor(120, 120, 120);

} // namespace

CKorTitle::CKorTitle(const QString& title, QWidget* parent) : QWidget(parent), title_(title)
{
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

void CKorTitle::setTitle(const QString& title)
{
    title_ = title;
    // The hint is measured from the title, so the layout has to ask for it again.
    updateGeometry();
    update();
}

QSize CKorTitle::sizeHint() const
{
    // The height is 20 + 4 = 24 whatever the title.
    return {QFontMetrics(sharedFont(kTitleFontSlot)).horizontalAdvance(title_) + 1, kBandTop + kBandHeight};
}

void CKorTitle::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setFont(sharedFont(kTitleFontSlot));
    drawTextLine(painter, rect(), title_, kTitleColor, Qt::AlignLeft | Qt::AlignTop);
    QColor clear = lineColor;
    clear.setAlpha(0);
    fillHorizontalGradient(painter, {0, kBandTop, width(), kBandHeight},
                           {lineColor, lineEndColor.isValid() ? lineEndColor : clear});
}

} // namespace zephora
