// Decides which DrawnControl gets a mouse event. Qt sends everything to the widget that was pressed; dragging between
// controls needs other rules:
//
// - A control that has the capture gets everything.
// - Otherwise moves and the release go to the control under the pointer, and the one that was left is told.
// - A release outside every control goes to the control that was pressed, so that its drag ends.
//
// There is one mouse, and so one router. GUI thread only.
#pragma once

#include <QPoint>

class QMouseEvent;
class QWheelEvent;

namespace zephora {

class DrawnControl;

class MouseRouter
{
public:
    static MouseRouter& instance();

    // `addressee` is the control to which Qt sent the event.
    void route(DrawnControl& addressee, const QMouseEvent& event);
    // Returns whether a control took the turn.
    bool routeWheel(DrawnControl& addressee, const QWheelEvent& event);
    void pointerLeft(DrawnControl& control);
    // The control is being destroyed.
    void forget(DrawnControl& control);

    DrawnControl* capture() const { return capture_; }
    // Null ends the capture.
    void setCapture(DrawnControl* control);

private:
    DrawnControl* findReceiver(DrawnControl& addressee, const QMouseEvent& event);
    void setHovered(DrawnControl* control);
    void updateGrab();

    DrawnControl* capture_ = nullptr;
    DrawnControl* hovered_ = nullptr;
    DrawnControl* pressed_ = nullptr; // until the last button is released
    DrawnControl* grabber_ = nullptr; // holds Qt's grab for a capture without a button
    int wheelRemainder_ = 0;          // touch pads turn in fractions of a notch
};

} // namespace zephora
