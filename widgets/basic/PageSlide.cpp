/*
 * Moves two pages by their "pos" property and fades them through opacity effects, with all
 * animations in one parallel group. start() notes the places of both pages as their homes and
 * gives the animations new targets, so a running slide has to be ended first. Whether the time
 * runs out or finish() cuts it short, as on a resize of the parent, onFinished() puts the pages
 * back, removes the effects and tells the listeners last.
 */
#include "widgets/basic/PageSlide.h"

#include <QEvent>
#include <QGraphicsOpacityEffect>
#include <QPropertyAnimation>
#include <utility>

PageSlide::PageSlide(QObject* parent) : QObject(parent)
{
    for (Page* page : {&leaving_, &arriving_}) {
        page->position = new QPropertyAnimation(&animations_);
        page->position->setPropertyName("pos");
        page->opacity = new QPropertyAnimation(&animations_);
        page->opacity->setPropertyName("opacity");
    }
    setDuration(300);
    connect(&animations_, &QAbstractAnimation::finished, this, &PageSlide::onFinished);
}

void PageSlide::setDuration(int milliseconds)
{
    for (const Page* page : {&leaving_, &arriving_}) {
        page->position->setDuration(milliseconds);
        page->opacity->setDuration(milliseconds);
    }
}

void PageSlide::setEasing(QEasingCurve::Type type)
{
    for (const Page* page : {&leaving_, &arriving_}) {
        page->position->setEasingCurve(type);
        page->opacity->setEasingCurve(type);
    }
}

void PageSlide::start(QWidget* leaving, QWidget* arriving, const QPoint& offset)
{
    const QPoint from = leaving->pos();
    const QPoint to = arriving->pos();
    startPage(leaving_, leaving, from, from, from + offset, 1.0, 0.0);
    // With an offset of (-400, 0) and both pages at x 0, the leaving page goes from 0 to -400 and
    // the arriving one from 400 to 0. With (0, 50) the arriving page starts 50 below its home,
    // where the leaving one ends.
    startPage(arriving_, arriving, to, QPoint(to.x() - offset.x(), to.y() + offset.y()), to, 0.0, 1.0);
    // Qt keeps a filter object once per watched object, so doing this for every slide doesn't add
    // up.
    arriving->parentWidget()->installEventFilter(this);
    leaving->show();
    arriving->show();
    arriving->raise();
    animations_.start();
}

void PageSlide::startPage(Page& page, QWidget* widget, const QPoint& home, const QPoint& from, const QPoint& to,
                          double fromOpacity, double toOpacity)
{
    page.widget = widget;
    page.home = home;
    // Qt draws nothing behind opaque widgets, also while they fade: what was there before would shine through.
    for (QWidget* part : widget->findChildren<QWidget*>()) {
        if (!part->testAttribute(Qt::WA_OpaquePaintEvent)) continue;
        part->setAttribute(Qt::WA_OpaquePaintEvent, false);
        page.opaqueParts.append(part);
    }
    // Only while the page slides: an effect slows down every repaint of the page.
    auto* effect = new QGraphicsOpacityEffect(widget);
    effect->setOpacity(fromOpacity);
    widget->setGraphicsEffect(effect);
    page.opacity->setTargetObject(effect);
    page.opacity->setStartValue(fromOpacity);
    page.opacity->setEndValue(toOpacity);
    page.position->setTargetObject(widget);
    page.position->setStartValue(from);
    page.position->setEndValue(to);
}

void PageSlide::finish()
{
    // Reaching the total time stops the group, which then emits its finished signal: onFinished()
    // has run when this returns.
    if (isRunning()) animations_.setCurrentTime(animations_.totalDuration());
}

bool PageSlide::isRunning() const
{
    return animations_.state() == QAbstractAnimation::Running;
}

// A new size puts the pages in new places, which the slide knows nothing of.
bool PageSlide::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::Resize) finish();
    return QObject::eventFilter(watched, event);
}

void PageSlide::onFinished()
{
    for (Page* page : {&leaving_, &arriving_}) {
        // The exchange leaves an empty list for the next slide. A part may have been deleted
        // meanwhile, hence the check.
        for (const QPointer<QWidget>& part : std::exchange(page->opaqueParts, {}))
            if (part) part->setAttribute(Qt::WA_OpaquePaintEvent);
        if (!page->widget) continue;
        page->widget->move(page->home);
        page->widget->setGraphicsEffect(nullptr);
    }
    if (leaving_.widget) leaving_.widget->hide();
    emit finished();
}
