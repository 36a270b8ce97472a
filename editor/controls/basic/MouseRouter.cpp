/*
 * Turns Qt's mouse events into calls on a chosen DrawnControl and keeps the state of one gesture
 * from the first press to the last release. route() works in a fixed order: drop what is left of a
 * cancelled gesture, steady the point, hand over a waiting second press, find the receiver, call
 * its handler. The controls are held as plain pointers, so forget() has to take one out before it
 * dies. Handlers can re-enter the router, so the state is changed before they are told. A normal
 * release and abandonGesture() both finish in tellGestureEnd().
 */
#include "editor/controls/basic/MouseRouter.h"

#include "editor/controls/basic/DrawnControl.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPointer>
#include <QScreen>
#include <QScrollBar>

#include <utility>

namespace zephora {
namespace {

// The widget itself or the nearest control around it, within its window.
DrawnControl* enclosingControl(QWidget* widget)
{
    // Disabled controls are passed over, so an enabled one around them is found instead. The
    // search stops at the window.
    for (; widget; widget = widget->isWindow() ? nullptr : widget->parentWidget()) {
        auto* control = qobject_cast<DrawnControl*>(widget);
        if (control && control->isEnabled()) return control;
    }
    return nullptr;
}

DrawnControl* parentControl(const DrawnControl& control)
{
    return control.isWindow() ? nullptr : enclosingControl(control.parentWidget());
}

// Whether another window, such as the library check, lies above this point of a window. Off the screens nothing does.
bool isCovered(const QWidget& window, const QPoint& globalPoint)
{
    // Under Wayland no program knows where its windows are.
    if (QGuiApplication::platformName().startsWith("wayland")) return false;
    return window.rect().contains(window.mapFromGlobal(globalPoint)) && QGuiApplication::screenAt(globalPoint) &&
           QApplication::topLevelAt(globalPoint) != &window;
}

bool isDrag(const QMouseEvent& event)
{
    // A release counts even when no button is left down, since it ends a drag.
    return event.type() == QEvent::MouseButtonRelease || (event.type() == QEvent::MouseMove && event.buttons());
}

DrawnControl* controlAt(QWidget& window, const QPoint& globalPoint)
{
    const QPoint point = window.mapFromGlobal(globalPoint);
    if (!window.rect().contains(point)) return nullptr;
    QWidget* child = window.childAt(point);
    return enclosingControl(child ? child : &window);
}

} // namespace

GestureListener::GestureListener()
{
    // The first use creates the router, which needs the QApplication to exist.
    MouseRouter::instance().addListener(*this);
}

GestureListener::~GestureListener()
{
    MouseRouter::instance().removeListener(*this);
}

MouseRouter::MouseRouter()
{
    // Any widget can have the keyboard while the mouse drags something.
    qApp->installEventFilter(this);
}

bool MouseRouter::eventFilter(QObject* object, QEvent* event)
{
    // A menu that a press opens takes the mouse, and with it the release.
    if (event->type() == QEvent::Show && pressed_ && object->isWidgetType() &&
        static_cast<QWidget*>(object)->windowType() == Qt::Popup)
        cancel();
    if (event->type() == QEvent::Wheel && qobject_cast<QScrollBar*>(object)) {
        auto* const control = qobject_cast<DrawnControl*>(object->parent());
        auto& wheel = *static_cast<QWheelEvent*>(event);
        // Sideways the bar turns by itself.
        wheel.setAccepted(control && wheel.angleDelta().y() != 0 && routeWheel(*control, wheel));
        return wheel.isAccepted();
    }
    if (event->type() != QEvent::KeyPress) return false;
    const int key = static_cast<QKeyEvent*>(event)->key();
    // Delete would take the tile below what is dragged.
    return (key == Qt::Key_Delete && pressed_) || (key == Qt::Key_Escape && cancel());
}

MouseRouter& MouseRouter::instance()
{
    static MouseRouter router;
    return router;
}

void MouseRouter::route(DrawnControl& addressee, const QMouseEvent& event)
{
    const QEvent::Type type = event.type();
    // Whether a button was already down before this event. For a left press alone, buttons equals
    // button; with the right one held as well, they differ.
    const bool wasHeld = type == QEvent::MouseButtonRelease || event.buttons() != event.button();
    if (isCancelled_ && wasHeld) return;
    isCancelled_ = false;
    // A menu took the release, for example.
    if (pressed_ && !wasHeld) abandonGesture();
    const bool haveScreensChanged = screens_ != QGuiApplication::primaryScreen()->virtualGeometry();
    if (isDrag(event) && (haveScreensChanged || (!capture_ && isCovered(*addressee.window(), event.globalPos())))) {
        // A move is just dropped, and the gesture can go on once nothing lies above. Releasing the
        // left or the last button ends it.
        if (!event.buttons() || event.button() == Qt::LeftButton) abandonGesture();
        return;
    }

    // Read before steadyPoint(), which begins a new click at a press and so overwrites isClick_.
    const bool isDoubleClick = type == QEvent::MouseButtonDblClick && isClick_;
    const QPoint point = steadyPoint(event);
    if (isClick_ && isDrag(event) && type == QEvent::MouseMove) return;
    if (!deliverSecondPress(event.button() == Qt::LeftButton && isClick_)) return;

    DrawnControl* receiver = findReceiver(addressee, isDrag(event), point);
    if (type == QEvent::MouseButtonRelease) {
        if (!receiver) receiver = pressed_;
        // Cleared before the handler runs, so that updateGrab() can then take Qt's grab for a
        // capture that outlives the button.
        if (!event.buttons()) pressed_ = nullptr;
    } else if (type != QEvent::MouseMove && !pressed_) {
        pressed_ = receiver;
    }
    if (!receiver) return;

    const MouseInput mouse{receiver->mapFromGlobal(point), point, event.button(), event.buttons(), event.modifiers()};
    if (type == QEvent::MouseMove) return receiver->onMouseMove(mouse);
    // Held back until a later event shows whether it is a double-click or a drag. pressed_ is
    // already the receiver, as deliverSecondPress() needs.
    if (isDoubleClick && mouse.isLeft() && !wasHeld && !capture_) {
        secondPress_ = mouse;
        return;
    }
    if (isDoubleClick) return receiver->onDoubleClick(mouse);
    if (type != QEvent::MouseButtonRelease) return receiver->onMousePress(mouse);

    // The release handler may destroy the window, hence the guarded pointer.
    const QPointer<QWidget> window = receiver->window();
    receiver->onMouseRelease(mouse);
    if (!event.buttons()) tellGestureEnd();
    updateGrab();
    // After a captured drag the pointer may rest somewhere else.
    if (window && !capture_ && hovered_ != controlAt(*window, event.globalPos())) setHovered(nullptr);
}

bool MouseRouter::deliverSecondPress(bool isDoubleClick)
{
    if (!secondPress_) return true;
    // Emptied first, so that a handler that re-enters the router can't deliver it twice.
    const MouseInput press = *std::exchange(secondPress_, std::nullopt);
    if (isDoubleClick)
        pressed_->onDoubleClick(press);
    else
        pressed_->onMousePress(press);
    // Null if the handler has ended the gesture, for example by opening a pop-up.
    return pressed_;
}

QPoint MouseRouter::steadyPoint(const QMouseEvent& event)
{
    const QPoint point = event.globalPos();
    if (isDrag(event)) {
        // Once lost, the click doesn't come back when the pointer returns. A shift of 3 pixels is
        // still a click, one of 4 is a drag.
        isClick_ = isClick_ && !isDragDistance(pressPoint_, point);
        return isClick_ ? pressPoint_ : point;
    }
    // A second button changes nothing about a drag.
    if (event.type() != QEvent::MouseMove && event.buttons() == event.button()) {
        pressPoint_ = point;
        screens_ = QGuiApplication::primaryScreen()->virtualGeometry();
        isClick_ = true;
    }
    return point;
}

DrawnControl* MouseRouter::findReceiver(DrawnControl& addressee, bool isHeld, const QPoint& globalPoint)
{
    // While a button is held, Qt keeps sending to the pressed widget, so the control is looked up
    // by position instead.
    if (!capture_) setHovered(isHeld ? controlAt(*addressee.window(), globalPoint) : &addressee);
    // The control that was left may have taken the capture just now.
    if (capture_) hovered_ = capture_;
    return hovered_;
}

bool MouseRouter::routeWheel(DrawnControl& addressee, const QWheelEvent& event)
{
    wheelRemainder_ += event.angleDelta().y();
    // A notch is 120: of two turns by 80 the first gives 0 notches, the second 160 / 120 = 1, and
    // 40 is kept for the next.
    const int notches = wheelRemainder_ / QWheelEvent::DefaultDeltasPerStep;
    wheelRemainder_ %= QWheelEvent::DefaultDeltasPerStep;
    if (notches == 0) return true;
    deliverSecondPress(false);

    DrawnControl* outermost = &addressee;
    while (DrawnControl* parent = parentControl(*outermost))
        outermost = parent;
    const QPoint point = outermost->mapFromGlobal(event.globalPosition().toPoint());
    // Asks outwards from the chosen control until one takes the turn.
    for (DrawnControl* control = outermost->wheelReceiver(point, &addressee); control;
         control = parentControl(*control))
        if (control->onWheel(notches)) return true;
    return false;
}

void MouseRouter::pointerLeft(DrawnControl& control)
{
    if (hovered_ == &control && !capture_) setHovered(nullptr);
}

QPoint MouseRouter::findPointer(DrawnControl& control)
{
    const QPoint point = QCursor::pos();
    // This point is outside the control, whose own points start at 0.
    if (isCovered(*control.window(), point)) return {-1, -1};
    if (controlAt(*control.window(), point) == &control) setHovered(&control);
    return control.mapFromGlobal(point);
}

void MouseRouter::interrupt(DrawnControl& control)
{
    if (pressed_ == &control) abandonGesture();
    if (capture_ == &control) setCapture(nullptr);
}

bool MouseRouter::cancel()
{
    if (!pressed_ && !capture_) return false;
    // A capture without a pressed button has no release still to come that must be ignored.
    isCancelled_ = pressed_ != nullptr;
    abandonGesture();
    return true;
}

void MouseRouter::forget(DrawnControl& control)
{
    // This runs within ~DrawnControl, when the overrides of derived classes are gone, so for this
    // control only the base's empty handlers are called.
    if (pressed_ == &control) abandonGesture();
    for (DrawnControl** role : {&capture_, &hovered_, &pressed_})
        if (*role == &control) *role = nullptr;
    updateGrab();
}

void MouseRouter::setCapture(DrawnControl* control)
{
    // Replaced before the old holder is told, so onCaptureLost() sees the new state and may set
    // the capture again.
    DrawnControl* previous = std::exchange(capture_, control);
    updateGrab();
    if (previous && previous != control) previous->onCaptureLost();
}

void MouseRouter::setHovered(DrawnControl* control)
{
    DrawnControl* previous = std::exchange(hovered_, control);
    if (previous && previous != control) previous->onMouseLeave();
}

void MouseRouter::abandonGesture()
{
    pressed_ = nullptr;
    secondPress_.reset();
    setCapture(nullptr);
    tellGestureEnd();
}

void MouseRouter::tellGestureEnd()
{
    // Handlers may add or destroy listeners, so this goes through a copy and skips those removed
    // meanwhile.
    const QVector<GestureListener*> told = listeners_;
    for (GestureListener* listener : told)
        if (listeners_.contains(listener)) listener->onGestureEnd();
}

// While a button is held, Qt's own grab brings every event here.
void MouseRouter::updateGrab()
{
    if (grabber_ && grabber_ != capture_) std::exchange(grabber_, nullptr)->releaseMouse();
    // A hidden control gets no grab, since Qt lets only visible widgets grab the mouse.
    if (grabber_ || !capture_ || pressed_ || !capture_->isVisible()) return;
    grabber_ = capture_;
    grabber_->grabMouse();
}

} // namespace zephora
