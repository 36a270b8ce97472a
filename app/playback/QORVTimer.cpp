#include "app/playback/QORVTimer.h"

#include "Core/show/ORVTime.h"
#include "Core/show/QORVTimerLocker.h"

#include <algorithm>
#include <sys/resource.h>

namespace {
// The priority of the playback thread; the system may refuse it.
constexpr int kNiceness = -15;
} // namespace

QORVTimer::QORVTimer(std::function<void()> tick) : tick_(std::move(tick)), thread_(*this)
{
    QORVTimerLocker::setNeeded(true);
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
    QORVTimerLocker::setNeeded(false);
}

void QORVTimer::raisePriority()
{
    ::setpriority(PRIO_PROCESS, 0, kNiceness);
}

void QORVTimer::processTask()
{
    const QORVTimerLocker locker("QORVTimer::processTask ");
    tick_();
}

bool QORVTimer::isStoppedBefore(Clock::time_point moment)
{
    std::unique_lock<std::mutex> lock(stopMutex_);
    return stopped_.wait_until(lock, moment, [this] { return stop_; });
}

// Ticks are due at fixed times, so that small delays never add up. One that took too long is followed by the next
// at once; nothing is caught up.
QORVTimer::Clock::time_point QORVTimer::nextTick(Clock::time_point due, Clock::time_point done)
{
    return std::max(due + std::chrono::milliseconds(ORVTime::kTickMSecs), done);
}

void QORVTimer::MainThread::run()
{
    raisePriority();
    const Clock::time_point start = Clock::now();
    for (Clock::time_point due = nextTick(start, start); !clock_.isStoppedBefore(due);) {
        clock_.processTask();
        due = nextTick(due, Clock::now());
    }
}
