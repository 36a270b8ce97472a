/*
 * Counts for each thread how deep it holds the playback mutex, and keeps the tasks it has put off
 * until the mutex is free. Lockers raise and lower the count; an unlocker sets it to zero for a
 * while and then restores it. Tasks run in the thread that left them, once its count is back at
 * zero.
 */
#include "Core/show/QORVTimerLocker.h"

#include <QPointer>

#include <atomic>
#include <mutex>
#include <utility>
#include <vector>

namespace {

// Never destroyed: threads may still ask for it while the program ends.
std::recursive_mutex& playbackMutex()
{
    static auto* const mutex = new std::recursive_mutex;
    return *mutex;
}

std::atomic<const char*> theHolder{nullptr};
std::atomic<bool> isClockRunning{false};
thread_local int depthOfThisThread = 0;
thread_local std::vector<std::function<void()>> tasksOfThisThread;

// A task may take the mutex again, and leave tasks of its own.
void runTasks()
{
    // The list is emptied before the first task runs: a locker inside a task would otherwise run
    // the same tasks again, and a new task would change the list during the loop.
    for (const auto& task : std::exchange(tasksOfThisThread, {}))
        task();
}

} // namespace

QORVTimerLocker::QORVTimerLocker(const char* holder)
{
    playbackMutex().lock();
    ++depthOfThisThread;
    previousHolder_ = theHolder.exchange(holder);
}

QORVTimerLocker::~QORVTimerLocker()
{
    // The name goes back while the mutex is still held; later it could overwrite that of the next
    // holder.
    theHolder = previousHolder_;
    --depthOfThisThread;
    playbackMutex().unlock();
    if (depthOfThisThread == 0) runTasks();
}

const char* QORVTimerLocker::currentHolder()
{
    return theHolder;
}

bool QORVTimerLocker::isHeld()
{
    return depthOfThisThread > 0;
}

void QORVTimerLocker::setNeeded(bool needed)
{
    isClockRunning = needed;
}

bool QORVTimerLocker::isNeeded()
{
    return isClockRunning;
}

void QORVTimerLocker::afterwards(std::function<void()> task)
{
    isHeld() ? tasksOfThisThread.push_back(std::move(task)) : task();
}

void QORVTimerLocker::afterwards(const QObject* owner, std::function<void()> task)
{
    // The QPointer turns null when the owner is deleted, and the task is then dropped.
    afterwards([owner = QPointer<const QObject>(owner), task = std::move(task)] {
        if (owner) task();
    });
}

QORVTimerUnlocker::QORVTimerUnlocker() : depth_(std::exchange(depthOfThisThread, 0))
{
    // The count is zero already, so lockers used in the meantime start afresh and their tasks
    // don't wait for the outer levels.
    if (depth_ > 0) holder_ = theHolder.exchange(nullptr);
    for (int i = 0; i < depth_; ++i)
        playbackMutex().unlock();
    runTasks();
}

QORVTimerUnlocker::~QORVTimerUnlocker()
{
    // As many locks as were released, since each outer locker will still unlock once.
    for (int i = 0; i < depth_; ++i)
        playbackMutex().lock();
    depthOfThisThread += depth_;
    if (depth_ > 0) theHolder = holder_;
}
