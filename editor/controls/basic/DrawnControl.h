// The base of the controls that paint themselves. It keeps a cached picture of what doesn't depend on the pointer,
// shows tool tips by rectangle, and gets the mouse from the MouseRouter, which says who receives what.
#pragma once

#include "editor/controls/basic/GestureListener.h"

#include <QPixmap>
#include <QVector>
#include <QWidget>

namespace zephora {

// A mouse event in the coordinates of the control that receives it.
struct MouseInput
{
    QPoint point;
    QPoint globalPoint;
    Qt::MouseButton button = Qt::NoButton; // the one that was pressed or released
    Qt::MouseButtons buttons;              // those held after the event
    Qt::KeyboardModifiers modifiers;

    bool isLeft() const { return button == Qt::LeftButton; }
    bool isRight() const { return button == Qt::RightButton; }
    bool leftHeld() const { return buttons.testFlag(Qt::LeftButton); }
    bool ctrlHeld() const { return modifiers.testFlag(Qt::ControlModifier); }
    bool shiftHeld() const { return modifiers.testFlag(Qt::ShiftModifier); }
};

// Whether the pointer has moved further than a hand slips during a click.
inline bool isDragDistance(const QPoint& pressed, const QPoint& now)
{
    constexpr int kSlip = 3;
    return qMax(qAbs(now.x() - pressed.x()), qAbs(now.y() - pressed.y())) > kSlip;
}

// Whether something is dragged out of an area to be deleted. Nothing brings it back, and just beside the edge the hand
// may have meant a place within.
inline bool isDraggedOut(const QRect& area, const QPoint& point)
{
    constexpr int kNear = 20;
    return !area.adjusted(-kNear, -kNear, kNear, kNear).contains(point);
}

class DrawnControl : public QWidget, protected GestureListener
{
    Q_OBJECT

public:
    explicit DrawnControl(QWidget* parent = nullptr);
    ~DrawnControl() override;

    // Repaints, and runs paintCached again first. A change of size does so by itself; update() alone keeps the picture.
    void dropCachedPicture();

    // The plain text shown while the pointer rests on a point; empty for none. The first matching rectangle counts.
    virtual QString toolTipAt(const QPoint& point) const;

protected:
    // What only changes with data, size or scroll position. The picture starts transparent. A control that doesn't
    // override this keeps no picture.
    virtual void paintCached(QPainter&) { usesCache_ = false; }
    // Painted over the cached picture each time: hovered and dragged items.
    virtual void paintLive(QPainter&) {}

    virtual void onMousePress(const MouseInput&) {}
    // Comes in place of the second press, but only with its release: it may have been the start of a drag.
    virtual void onDoubleClick(const MouseInput& mouse) { onMousePress(mouse); }
    virtual void onMouseMove(const MouseInput&) {}
    // May come without a press, at the end of a drag that began in another control.
    virtual void onMouseRelease(const MouseInput&) {}
    virtual void onMouseLeave() {}
    // Follows releaseCapture and every other end of the capture.
    virtual void onCaptureLost() {}
    // `notches` is positive for a turn away from the user. Returning false passes the turn on to the parent control.
    virtual bool onWheel(int /*notches*/) { return false; }
    // Lets the outermost control choose who gets a turn of the wheel at a point of its own.
    virtual DrawnControl* wheelReceiver(const QPoint&, DrawnControl* underPointer) { return underPointer; }

    // With the capture a control gets every mouse event, wherever the pointer is, also after the button is released.
    void captureMouse();
    // Does nothing unless this control has the capture.
    void releaseCapture();
    bool hasCapture() const;

    void addToolTip(const QRect& area, const QString& text);
    void clearToolTips();

    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    friend class MouseRouter;

    void showToolTip(const QPoint& point);

    QPixmap cachedPicture_;
    bool usesCache_ = true;
    QVector<QPair<QRect, QString>> toolTips_;
};

} // namespace zephora
