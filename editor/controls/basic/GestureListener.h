// Told when a gesture of the mouse is over: the last button is up, or something else takes the release, such as a
// dialog or another window. Whatever was pressed or dragged is let go then. GUI thread only.
#pragma once

namespace zephora {

class GestureListener
{
public:
    GestureListener();
    GestureListener(const GestureListener&) = delete;
    GestureListener& operator=(const GestureListener&) = delete;

    // After a normal release the control that got it has been told already. Also called when nothing was dragged.
    virtual void onGestureEnd() {}

protected:
    ~GestureListener();
};

} // namespace zephora
