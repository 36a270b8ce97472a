/*
 * Maps a position in a range to the centre of the thumb and back, and moves it by mouse and keys.
 * A press captures the mouse and then goes through the move handler, which emits moving for a
 * changed position. The end of the capture emits moved, but a press that changed nothing stays
 * silent.
 */
#include "editor/controls/basic/CBitmapSliderZeph.h"

#include "editor/controls/basic/Painting.h"
#include "editor/controls/basic/Pictures.h"

#include <QKeyEvent>
#include <QPainter>

#include <utility>

namespace zephora {

CBitmapSliderZeph::CBitmapSliderZeph(QWidget* parent, Look look) : DrawnControl(parent)
{
    setFocusPolicy(Qt::StrongFocus);
    setLook(look);
}

void CBitmapSliderZeph::setLook(Look look)
{
    const bool isRound = look == Look::Round;
    setChannelBitmap(editorPicture(isRound ? "controls/groove" : "controls/temperatures"));
    setThumbBitmap(editorPicture(isRound ? "controls/roundThumb" : "controls/narrowThumb"));
}

void CBitmapSliderZeph::setChannelBitmap(const QPixmap& channel)
{
    if (channel.isNull()) return;
    channel_ = channel;
    setFixedSize(logicalSize(channel));
    update();
}

void CBitmapSliderZeph::setThumbBitmap(const QPixmap& thumb)
{
    if (thumb.isNull()) return;
    thumb_ = thumb;
    update();
}

void CBitmapSliderZeph::setRange(int minimum, int maximum)
{
    // The current position isn't adjusted here but at the next setPos, so the range has to be set
    // before the position.
    minimum_ = minimum;
    maximum_ = maximum;
}

void CBitmapSliderZeph::setPos(int position)
{
    position_ = qMax(minimum_, qMin(position, maximum_));
    update();
}

void CBitmapSliderZeph::moveTo(int position)
{
    setPos(position);
    emit moved(position_);
}

int CBitmapSliderZeph::thumbWidth() const
{
    return logicalSize(thumb_).width();
}

int CBitmapSliderZeph::thumbCentre() const
{
    // An empty range would divide by zero below; the thumb then rests at the left end.
    if (maximum_ == minimum_) return thumbWidth() / 2;
    // With a width of 220, a thumb of 20 and a range of 0 to 100, position 25 gives 10 + 200 * 25
    // / 100 = 60.
    return thumbWidth() / 2 + int(double(width() - thumbWidth()) * (position_ - minimum_) / (maximum_ - minimum_));
}

int CBitmapSliderZeph::positionAt(int centre) const
{
    const int travel = width() - thumbWidth();
    if (travel <= 0) return minimum_;
    // The inverse of thumbCentre, cut to a whole position: in the same slider, centre 61 gives 51
    // / 200 * 100 = 25.5, so 25.
    return int(double(centre - thumbWidth() / 2) / travel * (maximum_ - minimum_) + minimum_);
}

void CBitmapSliderZeph::paintLive(QPainter& painter)
{
    constexpr qreal kDisabledOpacity = 0.4;
    if (!isEnabled()) painter.setOpacity(kDisabledOpacity);
    painter.drawPixmap(0, 0, channel_);
    painter.drawPixmap(thumbCentre() - thumbWidth() / 2, 0, thumb_);
    if (drawFocusRect && hasFocus() && window()->testAttribute(Qt::WA_KeyboardFocusChange))
        drawFrame(painter, rect(), kHighlightFrame);
}

void CBitmapSliderZeph::onMousePress(const MouseInput& mouse)
{
    if (!mouse.isLeft()) return;
    captureMouse();
    setFocus(Qt::MouseFocusReason);
    const int offset = mouse.point.x() - thumbCentre();
    // A thumb grabbed off its centre keeps that distance and doesn't jump. A press beside it gives
    // 0, which brings the centre to the mouse.
    grabOffset_ = qAbs(offset) <= thumbWidth() / 2 ? offset : 0;
    onMouseMove(mouse);
}

void CBitmapSliderZeph::onMouseMove(const MouseInput& mouse)
{
    if (!hasCapture()) return;
    const int half = thumbWidth() / 2;
    const int centre = qMin(qMax(mouse.point.x() - grabOffset_, half), width() - half);
    // Several positions can share a pixel, so a press on the thumb must not read its position
    // back. With 200 pixels of travel for 0 to 1000, position 503 is drawn at 100 pixels, which
    // would read back as 500.
    if (centre == thumbCentre()) return;
    setPos(positionAt(centre));
    hasMoved_ = true;
    emit moving(position_);
}

void CBitmapSliderZeph::onMouseRelease(const MouseInput& mouse)
{
    if (mouse.isLeft()) releaseCapture();
}

void CBitmapSliderZeph::onCaptureLost()
{
    // The owner may hold a value that the slider can't show. A press alone leaves it.
    if (std::exchange(hasMoved_, false)) emit moved(position_);
}

void CBitmapSliderZeph::keyPressEvent(QKeyEvent* event)
{
    // moveTo holds the result within the range and emits moved even if the position stays the
    // same, as with End at the maximum.
    switch (event->key()) {
    case Qt::Key_PageUp:
        return moveTo(position_ - pageSize);
    case Qt::Key_PageDown:
        return moveTo(position_ + pageSize);
    case Qt::Key_Home:
        return moveTo(minimum_);
    case Qt::Key_End:
        return moveTo(maximum_);
    case Qt::Key_Left:
    case Qt::Key_Up:
        return moveTo(position_ - 1);
    case Qt::Key_Right:
    case Qt::Key_Down:
        return moveTo(position_ + 1);
    default:
        DrawnControl::keyPressEvent(event);
    }
}

} // namespace zephora
