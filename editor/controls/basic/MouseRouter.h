// Decides which DrawnControl gets a mouse event. Qt sends everything to the widget that was pressed; dragging between
// controls needs other rules:
//
// - A control that has the capture gets everything.
// - Otherwise moves and the release go to the control under the pointer, and the one that was left is told.
// - A release outside every control goes to the control that was pressed.
// - Until the pointer has clearly been moved, the hand only trembles: nobody gets a move, and the click ends where it
//   began. Two pulls, one after the other, are no double-click.
// - The second press of a double-click waits for what follows: if it drags something, it is a press like any other.
// - Over a control's scroll bar the wheel does the same as over the control.
// - Where another window lies above, or when the screens have changed since the press, nobody is told, and a release
//   just ends the gesture.
// - Every gesture ends here, once and for all controls, also when its release never arrives, or on Escape.
//
// There is one mouse, and so one router. GUI thread only.
#pragma once

#include "editor/controls/basic/DrawnControl.h"

#include <QObject>
#include <QPoint>
#include <QRect>
#include <QVector>

#include <optional>

class QMouseEvent;
class QWheelEvent;

namespace zephora {

class MouseRouter : public QObject
{
public:
    static MouseRouter& instance();

    // `addressee` is the control to which Qt sent the event.
    void route(DrawnControl& addressee, const QMouseEvent& event);
    // Returns whether a control took the turn.
    bool routeWheel(DrawnControl& addressee, const QWheelEvent& event);
    void pointerLeft(DrawnControl& control);
    // Nobody follows the pointer while a menu is open. This says where it is afterwards, outside if another window lies
    // there, and from then on the control hears again when it leaves.
    QPoint findPointer(DrawnControl& control);
    // The control was hidden, or its window has lost the mouse to another.
    void interrupt(DrawnControl& control);
    // The control is being destroyed.
    void forget(DrawnControl& control);

    void addListener(GestureListener& listener) { listeners_ += &listener; }
    void removeListener(GestureListener& listener) { listeners_.removeOne(&listener); }

    DrawnControl* capture() const { return capture_; }
    // Null ends the capture.
    void setCapture(DrawnControl* control);

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    MouseRouter();

    QPoint steadyPoint(const QMouseEvent& event);
    // Returns false if that has ended the gesture.
    bool deliverSecondPress(bool isDoubleClick);
    DrawnControl* findReceiver(DrawnControl& addressee, bool isHeld, const QPoint& globalPoint);
    void setHovered(DrawnControl* control);
    void updateGrab();
    // Ends the gesture that is being made, or a capture; what is left of it reaches nobody. Returns whether there was
    // one.
    bool cancel();
    void abandonGesture();
    void tellGestureEnd();

    DrawnControl* capture_ = nullptr;
    DrawnControl* hovered_ = nullptr;
    DrawnControl* pressed_ = nullptr;       // until the last button is released
    std::optional<MouseInput> secondPress_; // of what may be a double-click, for the pressed control
    DrawnControl* grabber_ = nullptr;       // holds Qt's grab for a capture without a button
    bool isCancelled_ = false;              // until the last button is released
    QPoint pressPoint_;                     // on the screen
    QRect screens_;                         // at the press
    bool isClick_ = false;                  // the pointer has not clearly been moved since
    QVector<GestureListener*> listeners_;
    int wheelRemainder_ = 0; // touch pads turn in fractions of a notch
};

} // namespace zephora
