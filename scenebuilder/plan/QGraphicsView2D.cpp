/*
 * Moves the view by animating its scale and its scene rectangle. During a fit the rectangle is a
 * dot that holds the middle; once an animation has ended, updateScrollRange() widens it so that
 * the used part of the plan can be scrolled to. One animation runs at a time, kept in animation_.
 * fitPending_ marks a fit under way: it holds back the scroll range and makes a resize start the
 * fit again.
 */
#include "scenebuilder/plan/QGraphicsView2D.h"

#include "Core/file/CTimingLog.h"
#include "scenebuilder/plan/QViewItemBox.h"
#include "scenebuilder/plan/QViewScene2D.h"

#include <QParallelAnimationGroup>
#include <QPropertyAnimation>

#include <algorithm>

namespace {

constexpr double kZoomStep = 0.8;
constexpr double kSmallestZoom = 0.25;
constexpr double kLargestZoom = 1.5;
constexpr int kZoomMSecs = 300;
constexpr int kFitMSecs = 500;
// In pixels: keeps a fitted plan off the edges.
constexpr int kFitMargin = 12;

QPropertyAnimation* animationOf(QObject* view, const char* property, const QVariant& from, const QVariant& to,
                                int msecs)
{
    auto* animation = new QPropertyAnimation(view, property, view);
    animation->setStartValue(from);
    animation->setEndValue(to);
    animation->setDuration(msecs);
    animation->setEasingCurve(QEasingCurve::InOutQuad);
    return animation;
}

// As the view's scene rectangle, this puts the point into the middle, and needs no scroll bars.
QRectF dotAt(const QPointF& centre)
{
    return {centre - QPointF(0.5, 0.5), QSizeF(1, 1)};
}

} // namespace

QGraphicsView2D::QGraphicsView2D(QViewScene2D* plan, QWidget* parent) : QGraphicsView(plan, parent), plan_(plan)
{
    setFrameShape(NoFrame);
    setOptimizationFlags(DontSavePainterState);
    // An effect changes every beam in every tick: one rectangle is painted faster than hundreds.
    setViewportUpdateMode(BoundingRectViewportUpdate);
    plan->setSceneRect(0, 0, contentsRect().width(), contentsRect().height());
    resetZoom();
}

void QGraphicsView2D::resetZoom()
{
    // Stopped first, or the running animation would overwrite the values set below.
    if (animation_) animation_->stop();
    fitPending_ = false;
    setScale(1);
    setSceneRect(dotAt(plan_->sceneRect().center()));
}

void QGraphicsView2D::setScale(double scale)
{
    setTransform(QTransform::fromScale(scale, scale));
    // Boxes change by the step from the old scale to the new: going from 1 to 0.8 makes a width of
    // 100 into 80.
    const double ratio = scale / std::exchange(scale_, scale);
    for (QViewItemBox* box : plan_->boxes())
        box->setSize(box->size().width() * ratio, box->size().height() * ratio);
}

void QGraphicsView2D::zoomIn()
{
    // From 1 this allows 1.25; the next step would be 1.5625, above the limit, and is ignored.
    if (scale_ / kZoomStep < kLargestZoom) zoomTo(scale_ / kZoomStep);
}

void QGraphicsView2D::zoomOut()
{
    // From 1, six steps lead down to 0.26; a seventh would give 0.21 and is ignored.
    if (scale_ * kZoomStep > kSmallestZoom) zoomTo(scale_ * kZoomStep);
}

void QGraphicsView2D::zoomTo(double scale)
{
    // A zoom replaces the fit, so a later resize must not bring it back.
    fitPending_ = false;
    animate(animationOf(this, "scale", scale_, scale, kZoomMSecs));
}

void QGraphicsView2D::OnFitOnScreen()
{
    const QRectF rect = plan_->usedRect();
    if (rect.isNull()) return;
    fitInViewAnimated(rect);
    // The scene moves to the used part but does not shrink: expandedTo() takes the larger width
    // and height.
    plan_->setSceneRect({rect.topLeft(), rect.size().expandedTo(plan_->sceneRect().size())});
}

void QGraphicsView2D::fitInViewAnimated(const QRectF& rect)
{
    const QSize room = maximumViewportSize() - QSize(2 * kFitMargin, 2 * kFitMargin);
    if (room.isEmpty() || rect.isEmpty()) return;
    // The tighter side decides: 800 x 600 of room for 1000 x 500 gives 0.8, not 1.2. Small plans
    // are enlarged up to the largest zoom only.
    const double scale = std::min({room.width() / rect.width(), room.height() / rect.height(), kLargestZoom});
    auto* both = new QParallelAnimationGroup(this);
    both->addAnimation(animationOf(this, "scale", scale_, scale, kFitMSecs));
    // Starts with the middle that is visible now, so the view does not jump if it was scrolled.
    both->addAnimation(animationOf(this, "sceneRect", dotAt(visibleRect().center()), dotAt(rect.center()), kFitMSecs));
    fitPending_ = true;
    animate(both);
}

void QGraphicsView2D::animate(QAbstractAnimation* animation)
{
    // Stopped before its end, an animation does not emit finished(), so a fitPending_ just set by
    // the caller survives.
    if (animation_) animation_->stop();
    animation_ = animation;
    connect(animation, &QAbstractAnimation::finished, this, &QGraphicsView2D::animationFinished);
    animation->start(QAbstractAnimation::DeleteWhenStopped);
}

void QGraphicsView2D::animationFinished()
{
    animation_.clear();
    // Cleared first, since updateScrollRange() does nothing while a fit is pending.
    fitPending_ = false;
    updateScrollRange();
    emit transformFinished();
}

QRectF QGraphicsView2D::visibleRect() const
{
    return viewportTransform().inverted().mapRect(QRectF(viewport()->rect()));
}

void QGraphicsView2D::updateScrollRange()
{
    const QRectF used = plan_->usedRect();
    if (used.isNull() || fitPending_ || sceneRect().contains(used)) return;
    // As far to each side as the plan reaches on either: the middle stays where it is.
    const QPointF centre = visibleRect().center();
    // With the middle at 100 and the plan from 50 to 300, the mirror image runs from -100 to 150.
    // Together they span -100 to 300, again around 100.
    const QRectF mirrored(2 * centre - used.bottomRight(), used.size());
    setSceneRect(used | mirrored);
    centerOn(centre);
}

void QGraphicsView2D::paintEvent(QPaintEvent* event)
{
    const CTimingLog timing("QGraphicsView2D::paintEvent()", 5);
    QGraphicsView::paintEvent(event);
}

// The window gets its size after it was shown, when the first fit has begun.
void QGraphicsView2D::resizeEvent(QResizeEvent* event)
{
    QGraphicsView::resizeEvent(event);
    // Queued, so the fit measures the view after the resize is done.
    if (fitPending_) QMetaObject::invokeMethod(this, &QGraphicsView2D::OnFitOnScreen, Qt::QueuedConnection);
}

void QGraphicsView2D::mouseReleaseEvent(QMouseEvent* event)
{
    QGraphicsView::mouseReleaseEvent(event);
    // A drag may have taken fixtures beyond the scroll range. The base class handles the release
    // first.
    updateScrollRange();
}
