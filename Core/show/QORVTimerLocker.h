// The playback mutex: one recursive mutex of the process that guards the show. The playback tick holds it while it
// computes and sends a frame, and everybody else who reads or changes the show takes it through a QORVTimerLocker on
// the stack. Where effectMutex is needed as well, it comes after this one.
#pragma once

#include <functional>

class QObject;

class QORVTimerLocker
{
public:
    // The function's name, by convention with a trailing blank. It names the holder of the mutex when debugging a hang,
    // and must be a literal.
    explicit QORVTimerLocker(const char* holder);
    ~QORVTimerLocker();
    QORVTimerLocker(const QORVTimerLocker&) = delete;
    QORVTimerLocker& operator=(const QORVTimerLocker&) = delete;

    // The name given last by the thread that holds the mutex, null while nobody does.
    static const char* currentHolder();
    // Whether this thread holds the mutex.
    static bool isHeld();
    // Nobody has to hold it until a clock ticks in a thread of its own.
    static void setNeeded(bool needed);
    static bool isNeeded();

    // Runs the task as soon as this thread lets the mutex go, or at once if it doesn't hold it. For whatever may have
    // to wait for the window system, such as a window's title: if that hangs, the lights go on.
    static void afterwards(std::function<void()> task);
    // The same, unless the owner of the window is gone by then.
    static void afterwards(const QObject* owner, std::function<void()> task);

private:
    const char* previousHolder_;
};

// Releases the mutex at all recursion levels for its own lifetime, so that playback continues while the thread waits
// for the user. Does nothing on a thread that doesn't hold it.
class QORVTimerUnlocker
{
public:
    QORVTimerUnlocker();
    ~QORVTimerUnlocker();
    QORVTimerUnlocker(const QORVTimerUnlocker&) = delete;
    QORVTimerUnlocker& operator=(const QORVTimerUnlocker&) = delete;

private:
    int depth_;
    const char* holder_ = nullptr;
};
