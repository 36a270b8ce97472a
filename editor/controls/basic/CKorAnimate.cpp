/*
 * Steps through the strip by timer or by call, keeping the frame on show apart from the one that
 * comes next. This lets a new strip stay blank until its first step shows frame 0.
 */
#include "editor/controls/basic/CKorAnimate.h"

#include "editor/controls/basic/Pictures.h"

#include <QPainter>
#include <QTimerEvent>

namespace zephora {

bool CKorAnimate::load(const QPixmap& strip, int frameCount, const QSize& frameSize)
{
    const bool isUsable = frameCount > 0 && logicalSize(strip).width() >= frameCount * frameSize.width();
    strip_ = isUsable ? strip : QPixmap();
    frameCount_ = qMax(1, frameCount);
    frameSize_ = frameSize;
    nextFrame_ = 0;
    shownFrame_ = -1;
    updateGeometry();
    update();
    return isUsable;
}

void CKorAnimate::setFrame(int index)
{
    // Both are set, so the next step shows the chosen frame once more: after setFrame(5) come 5
    // and then 6.
    shownFrame_ = nextFrame_ = qBound(0, index, frameCount_ - 1);
    update();
}

void CKorAnimate::play(int period)
{
    timer_.stop();
    if (period > 0)
        timer_.start(period, this);
    else
        setFrame(0);
}

void CKorAnimate::showNextFrame()
{
    shownFrame_ = nextFrame_;
    nextFrame_ = (nextFrame_ + 1) % frameCount_;
    update();
}

void CKorAnimate::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    if (shownFrame_ < 0 || strip_.isNull()) return;
    // The source rectangle counts the strip's own pixels: at a density of 2, frame 3 of 48 pixels
    // starts at 288.
    const QSizeF frame = QSizeF(frameSize_) * strip_.devicePixelRatio();
    const QPointF corner((width() - frameSize_.width()) / 2, (height() - frameSize_.height()) / 2);
    painter.drawPixmap(corner, strip_, QRectF(QPointF(shownFrame_ * frame.width(), 0), frame));
}

void CKorAnimate::timerEvent(QTimerEvent* event)
{
    if (event->timerId() == timer_.timerId()) showNextFrame();
}

} // namespace zephora
