// Shows the plan, and zooms and fits it with animations. The view has a scene rectangle of its own, which decides how
// far it scrolls and keeps a small plan in the middle. GUI thread.
#pragma once

#include <QGraphicsView>
#include <QPointer>

class QAbstractAnimation;
class QViewScene2D;

class QGraphicsView2D : public QGraphicsView
{
    Q_OBJECT
    Q_PROPERTY(double scale READ scale WRITE setScale)

public:
    explicit QGraphicsView2D(QViewScene2D* plan, QWidget* parent = nullptr);

    QViewScene2D* plan() const { return plan_; }
    double scale() const { return scale_; }
    // Effect boxes go on covering the same part of the plan.
    void setScale(double scale);
    void fitInViewAnimated(const QRectF& rect);
    // For an empty plan.
    void resetZoom();

public slots:
    void zoomIn();
    void zoomOut();
    // Shows everything that stands on the plan.
    void OnFitOnScreen();

signals:
    void transformFinished();

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    void zoomTo(double scale);
    void animate(QAbstractAnimation* animation);
    void animationFinished();
    // Lets the view scroll to everything on the plan, without moving it.
    void updateScrollRange();
    QRectF visibleRect() const;

    QViewScene2D* plan_;
    double scale_ = 1;
    bool fitPending_ = false;
    QPointer<QAbstractAnimation> animation_;
};
