#pragma once

#include "runtime/threads/VAK_Mutex.h"

#include <mutex>

// Lets threads sleep until another one wakes them. Waiters are woken by thread priority, then in order of arrival; a
// wake with nobody waiting is lost. Nobody may be waiting when the condition is destroyed.
class VAK_WaitCondition
{
public:
    VAK_WaitCondition() = default;
    VAK_WaitCondition(const VAK_WaitCondition&) = delete;
    VAK_WaitCondition& operator=(const VAK_WaitCondition&) = delete;

    // The caller holds the mutex exactly once; it is free while the caller sleeps, and held again afterwards. True when
    // woken, false when the time ran out or there is no mutex. -1 waits without limit.
    bool wait(VAK_Mutex* mutex, int milliseconds = -1);

    void wakeOne();
    void wakeAll();

private:
    struct Waiter;
    class Queued;

    std::mutex queueMutex;
    Waiter* first = nullptr;
};
