#include "runtime/threads/VAK_WaitCondition.h"

#include "runtime/threads/VAK_ElapsedTimer.h"

#include <cerrno>
#include <ctime>
#include <pthread.h>
#include <sys/resource.h>
#include <unistd.h>

namespace {

int priorityOfCallingThread()
{
    return -getpriority(PRIO_PROCESS, gettid());
}

timespec deadlineAfter(int milliseconds)
{
    timespec time;
    clock_gettime(CLOCK_MONOTONIC, &time);
    const int64_t nanoseconds = realNanoseconds(milliseconds);
    time.tv_sec += nanoseconds / 1000000000;
    time.tv_nsec += nanoseconds % 1000000000;
    if (time.tv_nsec >= 1000000000L) {
        time.tv_nsec -= 1000000000L;
        ++time.tv_sec;
    }
    return time;
}

} // namespace

// A sleeping thread. The record lies on its stack and in the queue for as long as it sleeps.
struct VAK_WaitCondition::Waiter
{
    Waiter()
    {
        pthread_condattr_t attributes;
        pthread_condattr_init(&attributes);
        pthread_condattr_setclock(&attributes, CLOCK_MONOTONIC);
        pthread_cond_init(&event, &attributes);
        pthread_condattr_destroy(&attributes);
    }
    ~Waiter() { pthread_cond_destroy(&event); }

    void wake()
    {
        woken = true;
        pthread_cond_signal(&event);
    }

    const int priority = priorityOfCallingThread();
    bool woken = false;
    pthread_cond_t event;
    Waiter* next = nullptr;
};

// Holds the queue while a waiter is in it, and has the caller's mutex free meanwhile. The sleep gives up the queue.
// Undoes everything in the right order when the thread is killed in its sleep, too.
class VAK_WaitCondition::Queued
{
public:
    Queued(VAK_WaitCondition& condition, Waiter& waiter, VAK_Mutex& callers)
        : condition(condition), waiter(waiter), callers(callers)
    {
        condition.queueMutex.lock();
        Waiter** place = &condition.first;
        while (*place && (*place)->priority >= waiter.priority)
            place = &(*place)->next;
        waiter.next = *place;
        *place = &waiter;
        callers.unlock();
    }

    ~Queued()
    {
        Waiter** place = &condition.first;
        while (*place != &waiter)
            place = &(*place)->next;
        *place = waiter.next;
        condition.queueMutex.unlock();
        callers.lock();
    }

private:
    VAK_WaitCondition& condition;
    Waiter& waiter;
    VAK_Mutex& callers;
};

// The address sanitizer does not notice that a killed thread leaves this frame.
[[gnu::no_sanitize_address]] bool VAK_WaitCondition::wait(VAK_Mutex* mutex, int milliseconds)
{
    if (!mutex) return false;
    Waiter waiter;
    const timespec deadline = deadlineAfter(milliseconds < 0 ? 0 : milliseconds);
    {
        Queued queued(*this, waiter, *mutex);
        pthread_mutex_t* queue = queueMutex.native_handle();
        int result = 0;
        while (!waiter.woken && result != ETIMEDOUT)
            result = milliseconds < 0 ? pthread_cond_wait(&waiter.event, queue)
                                      : pthread_cond_timedwait(&waiter.event, queue, &deadline);
    }
    // A wake that coincides with the time-out is still reported, so none is lost.
    return waiter.woken;
}

void VAK_WaitCondition::wakeOne()
{
    std::lock_guard<std::mutex> guard(queueMutex);
    for (Waiter* waiter = first; waiter; waiter = waiter->next)
        if (!waiter->woken) return waiter->wake();
}

void VAK_WaitCondition::wakeAll()
{
    std::lock_guard<std::mutex> guard(queueMutex);
    for (Waiter* waiter = first; waiter; waiter = waiter->next)
        waiter->wake();
}
