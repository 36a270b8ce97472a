// The area that a colour-matrix effect covers on the plan, showing its current frame. The user drags it, and resizes it
// by its corners. Its size is counted in screen pixels; the view rescales it when it zooms.
#pragma once

#include "scenebuilder/plan/PlanItem.h"

#include <QImage>

class QEffectMatrixColor;

class QViewItemBox : public PlanItem
{
public:
    enum { Type = UserType + 3 };
    enum Handle { NoHandle, TopLeft, TopRight, BottomRight, BottomLeft };

    // The effect stays its panel's, which sets another before it goes. The box keeps it informed of its size.
    QViewItemBox(int x, int y, int width, int height, QEffectMatrixColor* effect);

    QEffectMatrixColor* effect() const { return effect_; }
    void setEffect(QEffectMatrixColor* effect);
    QSizeF size() const { return size_; }
    void setSize(double width, double height);
    // What the box covers of the plan, at the present zoom.
    QRectF sceneArea() const;
    // Shown stretched over the box.
    void setImage(const QImage& image);
    Handle handleAt(const QPointF& point) const;
    // Brings a selected box above the fixtures if one of its handles is at this point of the plan.
    void offerHandle(const QPointF& scenePoint);
    // Leaves the mouse alone.
    void endDrag();
    // The same, and returns to where it was pressed.
    void cancelDrag();

    int type() const override { return Type; }
    QRectF boundingRect() const override { return {QPointF(), size_}; }
    void paint(QPainter* painter, const QStyleOptionGraphicsItem* option, QWidget* widget) override;

protected:
    void hoverMoveEvent(QGraphicsSceneHoverEvent* event) override;
    void hoverLeaveEvent(QGraphicsSceneHoverEvent* event) override;
    void mousePressEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseReleaseEvent(QGraphicsSceneMouseEvent* event) override;
    QVariant itemChange(GraphicsItemChange change, const QVariant& value) override;

private:
    double zoom() const;

    QEffectMatrixColor* effect_;
    QSizeF size_;
    QImage image_;
    Handle resizing_ = NoHandle;
    QPointF pressedPosition_;
    QSizeF pressedSize_;
};
