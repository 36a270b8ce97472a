/*
 * Draws a check box from a row of box pictures, with wrapped text beside it. sizeHint and
 * paintEvent share the text's left edge, so the hint fits what is drawn.
 */
#include "editor/controls/basic/CKorButton.h"

#include "editor/controls/basic/Pictures.h"

#include <QPainter>

namespace zephora {
namespace {

constexpr int kBoxSize = 13;
constexpr int kTextLeft = 18;
constexpr int kDisabledFrame = 4;
constexpr QColor kDisabledText(160, 160, 160);

} // namespace

CKorButton::CKorButton(const QString& text, QWidget* parent)
    : QCheckBox(text, parent), checkBitmap_(editorPicture("controls/check"))
{
    // Makes Qt repaint when the mouse enters or leaves, which the choice of the hot picture needs.
    setAttribute(Qt::WA_Hover);
}

int CKorButton::frameOffset() const
{
    if (!isEnabled()) return kDisabledFrame * kBoxSize;
    const bool isHot = underMouse() || (hasFocus() && window()->testAttribute(Qt::WA_KeyboardFocusChange));
    // A hot, checked box gives (2 + 1) * 13 = 39. A partly checked one counts as checked.
    return ((isHot ? 2 : 0) + (checkState() == Qt::Unchecked ? 0 : 1)) * kBoxSize;
}

QSize CKorButton::sizeHint() const
{
    // The left edge and one spare pixel come off the wrap width here and are added again below.
    const QSize textSize =
        fontMetrics().boundingRect(0, 0, wrapWidth_ - kTextLeft - 1, 0, Qt::TextWordWrap, text()).size();
    return {kTextLeft + textSize.width() + 1, qMax(kBoxSize, textSize.height())};
}

void CKorButton::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const qreal density = checkBitmap_.devicePixelRatio();
    painter.drawPixmap(QPointF(), checkBitmap_,
                       QRectF(frameOffset() * density, 0, kBoxSize * density, kBoxSize * density));
    painter.setPen(isEnabled() ? palette().color(foregroundRole()) : kDisabledText);
    painter.drawText(rect().adjusted(kTextLeft, 0, 0, 0), Qt::TextWordWrap, text());
}

} // namespace zephora
