#include "Core/show/QORVTimerLocker.h"

#include <atomic>
#include <mutex>
#include <utility>

namespace {

// Never destroyed: threads may still ask for it while the program ends.
std::recursive_mutex& playbackMutex()
{
    static auto* const mutex = new std::recursive_mutex;
    return *mutex;
}

std::atomic<const char*> theHolder{nullptr};
thread_local int depthOfThisThread = 0;

} // namespace

QORVTimerLocker::QORVTimerLocker(const char* holder)
{
    playbackMutex().lock();
    ++depthOfThisThread;
    previousHolder_ = theHolder.exchange(holder);
}

QORVTimerLocker::~QORVTimerLocker()
{
    theHolder = previousHolder_;
    --depthOfThisThread;
    playbackMutex().unlock();
}

const char* QORVTimerLocker::currentHolder()
{
    return theHolder;
}

QORVTimerUnlocker::QORVTimerUnlocker() : depth_(std::exchange(depthOfThisThread, 0))
{
    if (depth_ > 0) holder_ = theHolder.exchange(nullptr);
    for (int i = 0; i < depth_; ++i)
        playbackMutex().unlock();
}

QORVTimerUnlocker::~QORVTimerUnlocker()
{
    for (int i = 0; i < depth_; ++i)
        playbackMutex().lock();
    depthOfThisThread += depth_;
    if (depth_ > 0) theHolder = holder_;
}
