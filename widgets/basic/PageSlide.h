// Slides one page out and another one in while they fade into each other. The stacks and tab widgets that use it decide
// which pages and where to; they own both pages and this. GUI thread.
#pragma once

#include <QEasingCurve>
#include <QList>
#include <QParallelAnimationGroup>
#include <QPointer>
#include <QWidget>

class QPropertyAnimation;

class PageSlide : public QObject
{
    Q_OBJECT

public:
    explicit PageSlide(QObject* parent = nullptr);

    void setDuration(int milliseconds);
    void setEasing(QEasingCurve::Type type);

    // The leaving page moves by the offset; the arriving one comes from the other side, or from the same side when the
    // offset is vertical. Both have to be where they stand when no slide runs.
    void start(QWidget* leaving, QWidget* arriving, const QPoint& offset);
    // Jumps to the end of a running slide.
    void finish();
    bool isRunning() const;

signals:
    // The leaving page is hidden and back in its place.
    void finished();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    struct Page
    {
        QPointer<QWidget> widget;
        QPoint home;
        QList<QPointer<QWidget>> opaqueParts;
        QPropertyAnimation* position;
        QPropertyAnimation* opacity;
    };

    static void startPage(Page& page, QWidget* widget, const QPoint& home, const QPoint& from, const QPoint& to,
                          double fromOpacity, double toOpacity);
    void onFinished();

    QParallelAnimationGroup animations_;
    Page leaving_;
    Page arriving_;
};
