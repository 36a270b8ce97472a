/*
 * Checks which control hears of a mouse event during clicks, double clicks, drags and captures.
 * Controls in one window write what they are told into a shared log, and each test compares the
 * log with the story it expects. The fixture starts with the left button held down on the left
 * control and an empty log, so a test that needs a free button has to release it first. The
 * numbers in the log are x positions seen from the control that received the event.
 */
#include "editor/controls/basic/DrawnControl.h"
#include "tests/editor/EditorTest.h"
#include "tests/editor/PopupUser.h"

#include <functional>

namespace zephora {
namespace {

// Writes what it is told into a log that all controls of a test share.
class Recorder : public DrawnControl
{
public:
    Recorder(const QString& name, const QRect& place, QWidget& parent, QStringList& log)
        : DrawnControl(&parent), name_(name), log_(log)
    {
        setGeometry(place);
    }

    using DrawnControl::captureMouse;
    using DrawnControl::hasCapture;
    bool capturesOnLeave = false;
    bool takesWheel = false;

private:
    void onMousePress(const MouseInput& mouse) override { note("press", mouse); }
    void onDoubleClick(const MouseInput& mouse) override { note("double", mouse); }
    void onMouseMove(const MouseInput& mouse) override { note("move", mouse); }
    void onMouseRelease(const MouseInput& mouse) override
    {
        note("release", mouse);
        // Noted before the capture is given up, so "release" comes before "lost" in the log.
        releaseCapture();
    }
    void onMouseLeave() override
    {
        log_ += name_ + " leave";
        // The exchange clears the flag, so the control captures once only. Otherwise it would
        // capture again at the leave that follows the end of the capture.
        if (std::exchange(capturesOnLeave, false)) captureMouse();
    }
    void onCaptureLost() override { log_ += name_ + " lost"; }
    bool onWheel(int notches) override
    {
        // A wheel turn that is not taken leaves no trace in the log, and the answer false offers
        // it to the parent.
        if (takesWheel) log_ += QString("%1 wheel %2").arg(name_).arg(notches);
        return takesWheel;
    }
    void note(const char* what, const MouseInput& mouse)
    {
        log_ += QString("%1 %2 %3").arg(name_, what).arg(mouse.point.x());
    }

    const QString name_;
    QStringList& log_;
};

class MouseRouterTest : public testing::Test
{
protected:
    MouseRouterTest()
    {
        window.resize(300, 100);
        window.show();
        mouse.moveTo(left, {10, 10});
        mouse.press();
        log.clear();
    }

    std::string story() const { return log.join(", ").toStdString(); }

    // The order of the members matters. The controls keep a reference to the log and are children
    // of the window, so both must be constructed before them and destroyed after them.
    QStringList log;
    QWidget window;
    Recorder left{"left", {0, 0, 100, 100}, window, log};
    Recorder right{"right", {200, 0, 100, 100}, window, log};
    TestMouse mouse;
};

TEST_F(MouseRouterTest, ADragGoesToTheControlUnderThePointer)
{
    mouse.moveTo(right, {5, 5});
    mouse.release();
    EXPECT_EQ(story(), "left leave, right move 5, right release 5");
}

TEST_F(MouseRouterTest, AClickThatSlipsOverAnEdgeEndsWhereItBegan)
{
    mouse.release();
    // Pressed at 1 and released at -2, the pointer has slipped 3 pixels over the edge. The release
    // still goes to the right control, at the point of the press, and only then is the control
    // left.
    mouse.moveTo(right, {1, 5});
    mouse.press();
    log.clear();
    mouse.moveTo(right, {-2, 7});
    mouse.release();
    EXPECT_EQ(story(), "right release 1, right leave");
}

TEST_F(MouseRouterTest, ADoubleClickWaitsForItsRelease)
{
    // What follows the second press decides what it was. A release makes it a double click,
    // leaving the control or turning the wheel makes it a plain press, and Escape makes it
    // nothing.
    const struct
    {
        std::function<void()> next;
        const char* story;
    } cases[] = {
        {[&] { mouse.release(); }, "left double 10, left release 10"},
        {[&] {
             mouse.moveTo(right, {5, 5});
         },
         "left press 10, left leave, right move 5"},
        {[&] {
             mouse.turnWheel(left, {10, 10}, 1);
         },
         "left press 10, left wheel 1"},
        {[&] { pressKey(window, Qt::Key_Escape); }, ""},
    };
    left.takesWheel = true;
    for (const auto& [next, story] : cases) {
        // Lets go of the button that the fixture or the case before holds down.
        mouse.release();
        mouse.click(left, {10, 10});
        log.clear();
        mouse.press(Qt::LeftButton, QEvent::MouseButtonDblClick);
        next();
        EXPECT_EQ(this->story(), story);
    }
}

TEST_F(MouseRouterTest, ASecondButtonDoesNotHoldUpADrag)
{
    mouse.moveTo(right, {5, 5});
    mouse.press(Qt::RightButton);
    mouse.release(Qt::RightButton);
    log.clear();
    mouse.moveTo(right, {7, 5});
    mouse.release();
    EXPECT_EQ(story(), "right move 7, right release 7");
}

TEST_F(MouseRouterTest, AReleaseOutsideEveryControlGoesToThePressedOne)
{
    mouse.moveTo(right, {5, 5});
    // No control lies at 500, so the release falls back to the one where the drag began, which
    // sees the point in its own coordinates.
    mouse.moveTo(window, {500, 5});
    mouse.release();
    EXPECT_EQ(story(), "left leave, right move 5, right leave, left release 500");
}

TEST_F(MouseRouterTest, NothingIsDroppedThroughAnotherWindow)
{
    QWidget above;
    // The second window covers everything from x = 150 on, and with it the right control. Not even
    // the leave is reported, so the left control gets no chance to capture.
    above.setGeometry(window.geometry().adjusted(150, 0, 0, 0));
    above.show();
    left.capturesOnLeave = true;
    mouse.moveTo(right, {5, 5});
    mouse.release();
    EXPECT_EQ(story(), "");
}

TEST_F(MouseRouterTest, EscapeEndsAGestureAndNobodyGetsTheRest)
{
    mouse.moveTo(right, {5, 5});
    pressKey(window, Qt::Key_Escape); // whoever has the keyboard
    // After Escape the button is still down, but neither the move nor the release reaches a
    // control. Only a new press starts a new gesture.
    mouse.moveTo(left, {5, 5});
    mouse.release();
    EXPECT_EQ(story(), "left leave, right move 5");
    mouse.click(left, {6, 6});
    EXPECT_EQ(log.last(), "left release 6");
}

TEST_F(MouseRouterTest, AControlThatCapturesWhenItIsLeftKeepsTheDrag)
{
    left.capturesOnLeave = true;
    mouse.moveTo(right, {5, 5});
    mouse.release();
    // Position 5 of the right control is 205 for the left one. Two leaves are told: the one that
    // triggers the capture, and one after its end, when the pointer is in fact elsewhere.
    EXPECT_EQ(story(), "left leave, left move 205, left release 205, left lost, left leave");
}

TEST_F(MouseRouterTest, TheCaptureEndsWhenTheReleaseWasMissed)
{
    left.captureMouse();
    // A new mouse has no button down. Its move shows that the release must have happened unseen,
    // so the capture ends before the move is handed on.
    TestMouse().moveTo(right, {5, 5});
    EXPECT_EQ(story(), "left lost, left leave, right move 5");
}

TEST_F(MouseRouterTest, AControlMayBeDestroyedDuringADrag)
{
    auto* middle = new Recorder("middle", {100, 0, 100, 100}, window, log);
    middle->show();
    mouse.moveTo(*middle, {5, 5});
    middle->captureMouse();
    // Deleted while it has the capture. The drag must go on without it, and with no further word
    // to it.
    delete middle;
    mouse.moveTo(right, {5, 5});
    mouse.release();
    EXPECT_EQ(story(), "left leave, middle move 5, right move 5, right release 5");
}

TEST_F(MouseRouterTest, AGestureEndsOnceWhateverTakesItsRelease)
{
    struct : GestureListener
    {
        void onGestureEnd() override { ++count; }
        int count = 0;
    } ends;
    auto* closed = new Recorder("closed", {100, 0, 100, 100}, window, log);
    closed->show();
    // Five ways to end a gesture: the release, a blocked window, a move without a button, a press
    // of another mouse, and the deletion of the pressed control. The last one can run only once
    // and so stands at the end.
    const std::function<void()> endings[] = {
        [&] { mouse.release(); },
        [&] {
            QEvent blocked(QEvent::WindowBlocked);
            QApplication::sendEvent(&window, &blocked);
        },
        [&] {
            TestMouse().moveTo(left, {5, 5});
        },
        [&] {
            TestMouse().click(right, {5, 5});
        },
        [&] {
            TestMouse later;
            later.moveTo(*closed, {5, 5});
            later.press();
            ends.count = 0;
            delete closed;
        },
    };
    for (const auto& end : endings) {
        mouse = {};
        mouse.moveTo(left, {5, 5});
        mouse.press();
        ends.count = 0;
        end();
        // A further move without a button would end the gesture a second time if it were still
        // open.
        TestMouse().moveTo(right, {5, 5});
        // The click of the fourth case ends the old gesture and then its own, which makes 2.
        EXPECT_EQ(ends.count, &end == &endings[3] ? 2 : 1) << &end - endings;
    }
}

TEST_F(MouseRouterTest, TheWheelPassesOnToTheParentControl)
{
    mouse.release();
    Recorder inner("inner", {0, 0, 50, 50}, right, log);
    inner.show();
    right.takesWheel = true;
    // The inner control does not take the wheel, so the turn goes to the right control, in which
    // it lies.
    mouse.turnWheel(inner, {5, 5}, -2);
    EXPECT_EQ(log.last(), "right wheel -2");
}

} // namespace
} // namespace zephora
