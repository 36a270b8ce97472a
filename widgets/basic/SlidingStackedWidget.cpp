/*
 * Slides from one page to another and switches the stack only when the slide reports its end. All
 * requests come together in slideToWidget, which finishes a running slide, chooses the direction
 * and starts the new one. Between start and animationDoneSlot the stack's current page is still
 * the leaving one, so code that reads currentIndex has to finish the slide first.
 */
#include "widgets/basic/SlidingStackedWidget.h"

#include <QDebug>

SlidingStackedWidget::SlidingStackedWidget(QWidget* parent) : QStackedWidget(parent)
{
    if (!parent) qDebug("ATTENTION: untested mainwindow case !");
    setAnimation(QEasingCurve::OutBack);
    connect(&slide_, &PageSlide::finished, this, &SlidingStackedWidget::animationDoneSlot);
}

void SlidingStackedWidget::setSpeed(int speed)
{
    slide_.setDuration(speed);
}

void SlidingStackedWidget::setAnimation(QEasingCurve::Type type)
{
    slide_.setEasing(type);
}

void SlidingStackedWidget::setVerticalMode(bool vertical)
{
    vertical_ = vertical;
}

void SlidingStackedWidget::setWrap(bool wrap)
{
    wrap_ = wrap;
}

void SlidingStackedWidget::slideInNext()
{
    // Finished before currentIndex is read: during a slide that is still the old page, and a
    // second quick call would aim at the same target again.
    slide_.finish();
    if (wrap_ || currentIndex() < count() - 1) slideInIdx(currentIndex() + 1);
}

void SlidingStackedWidget::slideInPrev()
{
    slide_.finish();
    if (wrap_ || currentIndex() > 0) slideInIdx(currentIndex() - 1);
}

void SlidingStackedWidget::slideInIdx(int index, int direction)
{
    if (count() == 0) return;
    // Beyond an end the direction follows the step and not the position of the pages. With 5
    // pages, index 5 becomes 0 and still slides onwards; -1 becomes 4 and slides back. The second
    // % count is needed for -5, where the sum is 5.
    if (index > count() - 1) {
        direction = vertical_ ? TopToBottom : RightToLeft;
        index %= count();
    } else if (index < 0) {
        direction = vertical_ ? BottomToTop : LeftToRight;
        index = (index % count() + count()) % count();
    }
    slideToWidget(widget(index), direction);
}

void SlidingStackedWidget::slideToWidget(QWidget* page, int direction)
{
    slide_.finish();
    if (page == currentWidget()) return;

    if (direction == Automatic) {
        const bool onwards = currentIndex() < indexOf(page);
        direction = vertical_ ? (onwards ? TopToBottom : BottomToTop) : (onwards ? RightToLeft : LeftToRight);
    }
    // The stack sizes its current page, so the coming one may still have an old size.
    page->setGeometry(0, 0, frameRect().width(), frameRect().height());
    leaving_ = currentWidget();
    leaving_->setEnabled(false);
    // Set before the start, because animationDoneSlot reads it when the slide ends.
    next_ = page;
    slide_.start(leaving_, page, offset(direction));
}

QPoint SlidingStackedWidget::offset(int direction) const
{
    const QSize size = frameRect().size();
    switch (direction) {
    case LeftToRight:
        return {size.width(), 0};
    case RightToLeft:
        return {-size.width(), 0};
    case TopToBottom:
        return {0, size.height()};
    case BottomToTop:
        return {0, -size.height()};
    default:
        return {size.width(), size.height()};
    }
}

void SlidingStackedWidget::animationDoneSlot()
{
    // Pages may have been added or removed during the slide.
    if (leaving_) leaving_->setEnabled(true);
    // Both pages are held in QPointers, which turn null when a page is deleted, and a pointer
    // stays right where an index would shift.
    if (next_) setCurrentWidget(next_);
    if (currentWidget()) currentWidget()->show();
    emit animationFinished();
}
