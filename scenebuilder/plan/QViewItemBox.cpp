/*
 * Draws a frame of an effect in a box that is placed in plan units but measured in screen pixels,
 * as the item ignores the view's zoom; zoom() converts between the two. A left press notes
 * position and size, and on a corner it starts a resize, which mouse moves carry on until release
 * or endDrag. cancelDrag goes back to the noted values. New sizes pass through setSize, which
 * hands them to the effect.
 */
#include "scenebuilder/plan/QViewItemBox.h"

#include "scenebuilder/effects/EffectLocker.h"
#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"

#include <QCursor>
#include <QGraphicsSceneMouseEvent>
#include <QGraphicsView>
#include <QPainter>

#include <algorithm>

namespace {

constexpr double kSmallest = 50;
constexpr double kLargest = 1500;
constexpr int kHandleSize = 12;
constexpr int kHandleRadius = 15;
// Under the fixtures, except while the mouse is on a handle.
constexpr int kBelow = -1;
constexpr int kAbove = 1000;

// One direction of a resize. Dragging the near edge moves the box as well, until the size reaches a limit.
void dragEdge(bool isNearEdge, double mouse, double zoom, double& position, double& length)
{
    // At zoom 1, the near edge of a box 200 long dragged to 30 wants 170, so the position moves by
    // 30 and the far edge stays.
    const double wanted = isNearEdge ? length - mouse * zoom : mouse;
    if (isNearEdge && wanted > kSmallest && wanted < kLargest) position += mouse;
    length = std::clamp(wanted, kSmallest, kLargest);
}

} // namespace

QViewItemBox::QViewItemBox(int x, int y, int width, int height, QEffectMatrixColor* effect) : effect_(effect)
{
    setFlags(ItemIsMovable | ItemIsSelectable | ItemIsFocusable | ItemClipsToShape | ItemIgnoresTransformations |
             ItemSendsGeometryChanges);
    setAcceptHoverEvents(true);
    setZValue(kBelow);
    setPos(x, y);
    setSize(width, height);
}

void QViewItemBox::setEffect(QEffectMatrixColor* effect)
{
    effect_ = effect;
    // The new effect has not been told the size yet, so it is sent again unchanged.
    setSize(size_.width(), size_.height());
}

void QViewItemBox::setSize(double width, double height)
{
    // Has to come before size_ changes, since boundingRect is made from it and Qt must still see
    // the old area.
    prepareGeometryChange();
    size_ = {width, height};
    const EffectLocker locker("QViewItemBox::setSize ");
    effect_->setRatio(width, height);
}

// Needs the box to be in a scene that has a view, so it cannot be used in the constructor.
double QViewItemBox::zoom() const
{
    return scene()->views().constFirst()->transform().m11();
}

QRectF QViewItemBox::sceneArea() const
{
    // A box 300 pixels wide at zoom 2 covers 150 units of the plan.
    return {pos(), size_ / zoom()};
}

void QViewItemBox::setImage(const QImage& image)
{
    image_ = image;
    update();
}

QViewItemBox::Handle QViewItemBox::handleAt(const QPointF& point) const
{
    const QPoint at = point.toPoint();
    const QPoint far = boundingRect().bottomRight().toPoint();
    // In a box of 200 by 100, the point (195, 95) is 5 from both far edges and gives BottomRight.
    // Points outside have a negative distance and give no handle.
    const auto isNear = [](int distance) { return distance >= 0 && distance < kHandleSize; };
    const bool left = isNear(at.x());
    const bool right = isNear(far.x() - at.x());
    if (isNear(at.y())) return left ? TopLeft : right ? TopRight : NoHandle;
    if (isNear(far.y() - at.y())) return right ? BottomRight : left ? BottomLeft : NoHandle;
    return NoHandle;
}

void QViewItemBox::offerHandle(const QPointF& scenePoint)
{
    if (isSelected() && handleAt((scenePoint - pos()) * zoom())) setZValue(kAbove);
}

void QViewItemBox::paint(QPainter* painter, const QStyleOptionGraphicsItem*, QWidget*)
{
    beginPainting(*painter);
    const QRectF frame = boundingRect();
    // Fainter than the beams, which have the same colours and would be lost in it.
    painter->setOpacity(0.45);
    painter->drawImage(frame, image_);
    painter->setOpacity(1);
    if (!isSelected()) return;

    const QColor color = hasFocus() ? scene()->palette().color(QPalette::Highlight) : Qt::gray;
    painter->setPen(QPen(color, 3));
    painter->setBrush(color);
    // Centred on the corners, so clipping to the shape leaves a quarter of each disc.
    for (const QPointF& corner : {frame.topLeft(), frame.topRight(), frame.bottomRight(), frame.bottomLeft()})
        painter->drawEllipse(corner, kHandleRadius, kHandleRadius);
    painter->setPen(QPen(color, 6, Qt::DashLine));
    painter->setBrush(Qt::NoBrush);
    painter->drawRect(frame);
}

void QViewItemBox::hoverMoveEvent(QGraphicsSceneHoverEvent* event)
{
    const Handle handle = isSelected() || resizing_ ? handleAt(event->pos()) : NoHandle;
    setZValue(handle || resizing_ ? kAbove : kBelow);
    if (handle)
        setCursor(handle == TopLeft || handle == BottomRight ? Qt::SizeFDiagCursor : Qt::SizeBDiagCursor);
    else if (!resizing_)
        setCursor(Qt::ArrowCursor);
    PlanItem::hoverMoveEvent(event);
}

void QViewItemBox::hoverLeaveEvent(QGraphicsSceneHoverEvent*)
{
    setZValue(kBelow);
}

void QViewItemBox::mousePressEvent(QGraphicsSceneMouseEvent* event)
{
    if (event->button() == Qt::LeftButton) {
        resizing_ = handleAt(event->pos());
        // Noted for a plain move as well, so that cancelDrag can undo both.
        pressedPosition_ = pos();
        pressedSize_ = size_;
    }
    PlanItem::mousePressEvent(event);
}

void QViewItemBox::endDrag()
{
    ungrabMouse();
    resizing_ = NoHandle;
}

// To be called only after a left press, which sets the values it returns to.
void QViewItemBox::cancelDrag()
{
    endDrag();
    setPos(pressedPosition_);
    setSize(pressedSize_.width(), pressedSize_.height());
}

void QViewItemBox::mouseMoveEvent(QGraphicsSceneMouseEvent* event)
{
    if (!resizing_) return PlanItem::mouseMoveEvent(event);
    QPointF position = pos();
    QSizeF size = size_;
    // Left handles move the near edge in x, and upper ones in y. TopRight, for example, changes
    // just the width in x, but position and height in y.
    dragEdge(resizing_ == TopLeft || resizing_ == BottomLeft, event->pos().x(), zoom(), position.rx(), size.rwidth());
    dragEdge(resizing_ == TopLeft || resizing_ == TopRight, event->pos().y(), zoom(), position.ry(), size.rheight());
    setPos(position);
    setSize(size.width(), size.height());
}

void QViewItemBox::mouseReleaseEvent(QGraphicsSceneMouseEvent* event)
{
    setZValue(kBelow);
    if (event->button() == Qt::LeftButton) resizing_ = NoHandle;
    PlanItem::mouseReleaseEvent(event);
}

QVariant QViewItemBox::itemChange(GraphicsItemChange change, const QVariant& value)
{
    // Keeps the position on whole plan units once the box is in a scene: 10.6 becomes 11.
    if (change == ItemPositionChange && scene()) return QPointF(value.toPointF().toPoint());
    return PlanItem::itemChange(change, value);
}
