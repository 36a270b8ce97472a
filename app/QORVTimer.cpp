#include "app/QORVTimer.h"

#include "Core/QORVTimerLocker.h"

#include <chrono>
#include <sys/resource.h>

namespace {
// How far the playback thread goes before others; the system may refuse it.
constexpr int kNiceness = -15;
} // namespace

QORVTimer::QORVTimer(std::function<void()> tick) : tick_(std::move(tick)), thread_(*this)
{
    thread_.start(QThread::HighPriority);
}

QORVTimer::~QORVTimer()
{
    {
        const std::lock_guard<std::mutex> lock(stopMutex_);
        stop_ = true;
    }
    stopped_.notify_all();
    // A tick in progress ends by itself: everything it waits for has a time-out.
    thread_.wait();
}

void QORVTimer::processTask()
{
    const QORVTimerLocker locker("QORVTimer::processTask ");
    tick_();
}

void QORVTimer::MainThread::run()
{
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds kTick(kTickMilliseconds);

    ::setpriority(PRIO_PROCESS, 0, kNiceness);

    // Ticks have moments, not distances, so that small delays never add up.
    Clock::time_point next = Clock::now() + kTick;
    for (;;) {
        {
            std::unique_lock<std::mutex> lock(clock_.stopMutex_);
            if (clock_.stopped_.wait_until(lock, next, [this] { return clock_.stop_; })) return;
        }
        clock_.processTask();
        next += kTick;
        // A tick that took too long is followed by the next at once; nothing is caught up.
        if (const Clock::time_point now = Clock::now(); next < now) next = now;
    }
}
