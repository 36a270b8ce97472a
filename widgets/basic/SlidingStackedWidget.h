// A stack of pages that changes them with a slide. The stack's current index changes when the slide ends. GUI thread.
// For callers outside the programs; the main window's tabs slide in a QAnimateTabWidget.
#pragma once

#include "widgets/basic/PageSlide.h"

#include <QStackedWidget>

class SlidingStackedWidget : public QStackedWidget
{
    Q_OBJECT

public:
    enum Direction { LeftToRight, RightToLeft, TopToBottom, BottomToTop, Automatic };

    explicit SlidingStackedWidget(QWidget* parent = nullptr);

public slots:
    // The duration of a slide in milliseconds.
    void setSpeed(int speed);
    void setAnimation(QEasingCurve::Type type);
    void setVerticalMode(bool vertical = true);
    // Going on from the last page leads to the first, and back.
    void setWrap(bool wrap);

    void slideInNext();
    void slideInPrev();
    // Indexes beyond either end wrap around. Automatic is the direction in which the pages lie.
    void slideInIdx(int index, int direction = Automatic);

signals:
    void animationFinished();

protected slots:
    void animationDoneSlot();

private:
    void slideToWidget(QWidget* page, int direction);
    QPoint offset(int direction) const;

    PageSlide slide_;
    bool vertical_ = false;
    bool wrap_ = false;
    QPointer<QWidget> leaving_;
    QPointer<QWidget> next_;
};
