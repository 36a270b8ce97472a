/*
 * Turns the gestures of a hand into argument lists for xdotool and keeps the program's events
 * going meanwhile. Each list holds a gesture with its waiting times, so that one process plays it
 * without gaps. The script's thread waits for that process, while the thread that called Hand::run
 * stays free to react. Questions about widgets go the other way, as blocking calls into the GUI
 * thread.
 */
#include "tests/hand/Hand.h"

#include <QApplication>
#include <QDeadlineTimer>
#include <QDialog>
#include <QEventLoop>
#include <QProcess>
#include <QThread>
#include <QTimer>

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace {

// Between pressing and letting go, and between the clicks of a double-click.
const QStringList kHold{"sleep", "0.05"};
constexpr int kPatience = 5000;

QStringList button(const char* action, Qt::MouseButton button)
{
    return {action, button == Qt::RightButton ? "3" : button == Qt::MiddleButton ? "2" : "1"};
}

QStringList moveTo(const QPoint& point)
{
    return {"mousemove", QString::number(point.x()), QString::number(point.y())};
}

// The pointer must already be at `point`, which serves here only to work out the slip. From 10, 10
// with a slip of 1, 2 the button goes down, the pointer moves to 11, 12, and the button goes up
// there.
QStringList slowClick(const QPoint& point, Qt::MouseButton which, const QPoint& slip)
{
    return button("mousedown", which) + kHold + moveTo(point + slip) + kHold + button("mouseup", which);
}

// Closes what the script has left open; false when nothing is.
bool closeOneWindow()
{
    QWidget* open = QApplication::activePopupWidget();
    if (!open) open = QApplication::activeModalWidget();
    if (auto* dialog = qobject_cast<QDialog*>(open))
        dialog->reject();
    else if (open)
        open->close();
    return open != nullptr;
}

} // namespace

void Hand::run(const std::function<void(Hand&)>& script)
{
    std::atomic<bool> isDone{false};
    std::thread user([&] {
        Hand hand;
        hand.pause();
        script(hand);
        hand.pause();
        isDone = true;
    });
    QEventLoop loop;
    QTimer watch;
    // The timer also fires in the inner event loops of menus and dialogs. It closes one window at
    // a time and ends the outer loop once none is left.
    QObject::connect(&watch, &QTimer::timeout, [&] {
        if (isDone && !closeOneWindow()) loop.quit();
    });
    watch.start(10);
    loop.exec();
    // Waiting any earlier would block both threads, since the script's calls need this one to
    // handle events.
    user.join();
}

bool Hand::waitUntil(const std::function<bool()>& condition)
{
    for (const QDeadlineTimer end(kPatience); !end.hasExpired(); QThread::msleep(10))
        if (see(condition)) return true;
    return false;
}

void Hand::pause(int milliseconds)
{
    QThread::msleep(milliseconds);
    // The empty call returns only when the GUI thread has come round to it, so a busy program is
    // waited for as well.
    callInGui([] {});
}

QPoint Hand::at(const QWidget& widget, const QPoint& point)
{
    return see([&] { return widget.mapToGlobal(point); });
}

QPoint Hand::at(const QWidget& widget)
{
    return see([&] { return widget.mapToGlobal(widget.rect().center()); });
}

void Hand::moveTo(const QPoint& point)
{
    act(::moveTo(point) + kHold);
}

void Hand::press(Qt::MouseButton button)
{
    act(::button("mousedown", button) + kHold);
}

void Hand::release(Qt::MouseButton button)
{
    act(::button("mouseup", button) + kHold);
}

void Hand::click(const QPoint& point, Qt::MouseButton button, const QPoint& slip)
{
    act(::moveTo(point) + kHold + slowClick(point, button, slip));
    pause();
}

void Hand::doubleClick(const QPoint& point, const QPoint& slip)
{
    // The first click doesn't slip, so the second press hits exactly the same point, about 150 ms
    // after the first.
    act(::moveTo(point) + kHold + slowClick(point, Qt::LeftButton, {}) + kHold +
        slowClick(point, Qt::LeftButton, slip));
    pause();
}

void Hand::doublePress(const QPoint& point)
{
    act(::moveTo(point) + kHold + slowClick(point, Qt::LeftButton, {}) + kHold + ::button("mousedown", Qt::LeftButton) +
        kHold);
}

void Hand::drag(const QPoint& from, const QPoint& to)
{
    QStringList way = ::moveTo(from) + kHold + button("mousedown", Qt::LeftButton) + kHold;
    constexpr int kSteps = 8;
    // Multiplying before dividing makes the last step end exactly at `to`: a way of 50 pixels goes
    // through 6, 13, 19 and so on to 50.
    for (int step = 1; step <= kSteps; ++step)
        way += ::moveTo(from + (to - from) * step / kSteps) + QStringList{"sleep", "0.02"};
    act(way + kHold + button("mouseup", Qt::LeftButton));
    pause();
}

void Hand::pullTwice(const QPoint& from, const QPoint& way)
{
    // The program may have put the pointer back meanwhile.
    const QStringList move{"mousemove_relative", "--", QString::number(way.x()), QString::number(way.y())};
    const QStringList pull =
        button("mousedown", Qt::LeftButton) + kHold + move + kHold + button("mouseup", Qt::LeftButton);
    act(::moveTo(from) + kHold + pull + kHold + pull);
    pause();
}

void Hand::turnWheel(int notches)
{
    for (int turned = 0; turned < qAbs(notches); ++turned)
        act({"click", notches > 0 ? "4" : "5"});
    pause();
}

void Hand::type(const QString& text)
{
    act({"type", "--delay", "30", text});
    pause();
}

void Hand::key(const QString& name)
{
    act({"key", name});
    pause();
}

void Hand::holdKey(const QString& name)
{
    act({"keydown", name, "sleep", "1.5", "keyup", name});
    pause();
}

void Hand::pressKey(const QString& name)
{
    act({"keydown", name});
    pause();
}

void Hand::releaseKey(const QString& name)
{
    act({"keyup", name});
    pause();
}

void Hand::callInGui(const std::function<void()>& function)
{
    // Called from the GUI thread itself, this would wait for itself forever. As the caller waits,
    // the function may refer to the caller's local variables.
    QMetaObject::invokeMethod(qApp, function, Qt::BlockingQueuedConnection);
}

void Hand::act(const QStringList& actions)
{
    EXPECT_EQ(0, QProcess::execute("xdotool", actions)) << actions.join(' ').toStdString();
}
