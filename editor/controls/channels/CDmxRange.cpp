/*
 * Shows the segments as a strip of boxes and turns mouse input into changes of them. Positions
 * come from segments_ in unscrolled coordinates and are shifted by the scroll bar's value, so
 * painting and hit testing share segmentRect and handleRect. A press picks a handle, moves shift
 * it, and losing the capture ends the drag. Whatever changes the number of segments is followed by
 * updateScrollBar, which also drops the cached picture.
 */
#include "editor/controls/channels/CDmxRange.h"

#include "editor/controls/basic/CommandMenu.h"
#include "editor/controls/basic/Fonts.h"
#include "editor/controls/basic/Panels.h"
#include "editor/support/Words.h"
#include "support/Pointer.h"

#include <QPainter>
#include <QScrollBar>

namespace zephora {
namespace {

constexpr int kHandleWidth = 4;
constexpr int kScrollBarRoom = 18;
constexpr QColor kHandleColor(125, 165, 224);
constexpr QColor kInk(100, 100, 100);

void drawSegment(QPainter& painter, const QRect& box, const DmxSegments::Segment& segment)
{
    drawGradientBar(painter, box, {{200, 200, 200}, {246, 246, 246}});
    const QRect line(box.left() + 4, box.top(), box.width() - 8, 20);
    drawTextLine(painter, line, QString::number(segment.start), kInk, Qt::AlignLeft | Qt::AlignVCenter);
    drawTextLine(painter, line.translated(0, box.height() - 20), QString::number(segment.end), kInk,
                 Qt::AlignRight | Qt::AlignVCenter);
    drawTextLine(painter, box, segment.isEmpty() ? "Empty" : "R" + QString::number(segment.rangeIndex + 1), kInk);
}

} // namespace

CDmxRange::CDmxRange(QWidget* parent) : DrawnControl(parent), scrollBar_(new QScrollBar(Qt::Horizontal, this))
{
    // Without a cursor of its own the scroll bar would take over the split cursor that onMouseMove
    // sets on this control.
    scrollBar_->setCursor(Qt::ArrowCursor);
    // The boxes are cached at their scrolled positions, so a new value makes the picture stale.
    connect(scrollBar_, &QScrollBar::valueChanged, this, &DrawnControl::dropCachedPicture);
}

void CDmxRange::setRanges(const QVector<zflDmxRange>& ranges)
{
    segments_.setRanges(ranges);
    updateScrollBar();
}

void CDmxRange::resizeEvent(QResizeEvent*)
{
    updateScrollBar();
}

void CDmxRange::updateScrollBar()
{
    segments_.setVisibleWidth(width());
    scrollBar_->setGeometry(2, 1, width() - 4, 16);
    scrollBar_->setPageStep(width());
    // The part that doesn't fit: content 1000 wide in a control of 600 scrolls up to 400.
    scrollBar_->setMaximum(segments_.contentWidth() - width());
    scrollBar_->setVisible(scrollBar_->maximum() > 0);
    dropCachedPicture();
}

QRect CDmxRange::drawRect() const
{
    // Asks for the maximum, not isVisible(), which is false for a child as long as its parent is
    // hidden.
    return rect().adjusted(0, scrollBar_->maximum() > 0 ? kScrollBarRoom : 0, 0, 0);
}

QRect CDmxRange::segmentRect(int index) const
{
    return rectFromEdges(segments_.left(index), drawRect().top(), segments_[index].right, height())
        .translated(-scrollBar_->value(), 0);
}

QRect CDmxRange::handleRect(int handle) const
{
    // N segments have N + 1 handles. An inner handle straddles its border: unscrolled, one at 100
    // covers 98 to 101. The first and the last start on their edge.
    const int edge = segments_.left(handle);
    const int left = handle == 0 ? 0 : handle == segments_.count() ? edge : edge - kHandleWidth / 2;
    return {left - scrollBar_->value(), drawRect().top(), kHandleWidth, drawRect().height()};
}

int CDmxRange::handleAt(const QPoint& point) const
{
    for (int handle = 0; handle <= segments_.count(); ++handle)
        if (handleRect(handle).contains(point)) return handle;
    return -1;
}

void CDmxRange::paintCached(QPainter& painter)
{
    drawGradientBar(painter, rect(), {{170, 170, 170}, {226, 226, 226}});
    painter.setFont(sharedFont(1));
    for (int i = 0; i < segments_.count(); ++i)
        drawSegment(painter, segmentRect(i), segments_[i]);
    // Handles come after all the boxes, since each inner one overlaps both its neighbours.
    for (int handle = 0; handle <= segments_.count(); ++handle) {
        painter.fillRect(handleRect(handle), kHandleColor);
        drawFrame(painter, handleRect(handle), kInk);
    }
    drawFrame(painter, drawRect(), kHandleColor);
    drawFrame(painter, rect(), kHandleColor);
}

void CDmxRange::onMousePress(const MouseInput& mouse)
{
    if (mouse.isRight() && !mouse.leftHeld() && segments_.count() > 2) {
        for (int i = 0; i < segments_.count(); ++i)
            if (segmentRect(i).contains(mouse.point)) return showSegmentMenu(i, mouse.globalPoint);
    }
    const int handle = handleAt(mouse.point);
    if (!mouse.isLeft() || handle < 0) return;
    captureMouse();
    lastX_ = mouse.point.x();
    // A plain press only picks the handle; for an end handle, the segment opens with the first
    // move.
    if (!mouse.ctrlHeld())
        draggedHandle_ = handle;
    else if (handle > 0 && handle < segments_.count())
        openEmptySegment(handle);
}

void CDmxRange::onMouseMove(const MouseInput& mouse)
{
    setCursor(draggedHandle_ >= 0 || handleAt(mouse.point) >= 0 ? Qt::SplitHCursor : Qt::ArrowCursor);
    if (draggedHandle_ == 0 || draggedHandle_ == segments_.count()) {
        // If nothing can be opened, the handle stays picked and the next move tries again.
        openEmptySegment(draggedHandle_);
    } else if (draggedHandle_ > 0) {
        // Back to unscrolled coordinates: x 150 at scroll value 400 is 550. The last argument
        // tells the direction; an unchanged x counts as leftward.
        segments_.moveHandle(draggedHandle_, mouse.point.x() + scrollBar_->value(), mouse.point.x() <= lastX_);
        lastX_ = mouse.point.x();
        dropCachedPicture();
    }
}

void CDmxRange::onMouseRelease(const MouseInput& mouse)
{
    // draggedHandle_ is reset in onCaptureLost, so a capture lost in another way ends the drag
    // too.
    if (mouse.isLeft()) releaseCapture();
}

void CDmxRange::openEmptySegment(int handle)
{
    // The result is the handle to go on dragging, negative if no segment was opened.
    const int widening = segments_.openEmptySegment(handle);
    if (widening < 0) return;
    updateScrollBar();
    draggedHandle_ = widening;
    // The pointer jumps to the centre of the new handle, so lastX_ has to start there or the next
    // move would get a wrong direction. The scroll bar is updated before, as handleRect depends on
    // its value.
    lastX_ = handleRect(widening).center().x();
    Pointer::moveTo(mapToGlobal(handleRect(widening).center()));
}

void CDmxRange::showSegmentMenu(int index, const QPoint& globalPoint)
{
    CommandMenu menu(this);
    menu.add(getWordText(Word::RemoveRange), [=] { segments_.removeSegment(index); });
    menu.addSeparator();
    // Texts count from 1 like the labels in the boxes: choice 0 reads "Set range 1".
    for (const int choice : segments_.choicesFor(index)) {
        const QString text =
            choice == DmxSegments::kEmpty ? "Set empty range" : QString("Set range %1").arg(choice + 1);
        menu.add(text, [=] { segments_.assign(index, choice); });
    }
    menu.exec(globalPoint);
    updateScrollBar();
}

} // namespace zephora
