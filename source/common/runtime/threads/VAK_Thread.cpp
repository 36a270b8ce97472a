#include "runtime/threads/VAK_Thread.h"

#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <algorithm>
#include <cerrno>
#include <ctime>
#include <pthread.h>
#include <sstream>
#include <thread>
#include <unistd.h>

namespace {

thread_local VAK_Thread* currentThread = nullptr;

} // namespace

uint32_t callingThreadID()
{
    return gettid();
}

// The system's thread. It exists from the start until it is joined; only then may the object be destroyed.
struct VAK_Thread::Handle
{
    VAK_Mutex mutex;
    VAK_WaitCondition changed;
    pthread_t thread{};
    bool held = false;  // started and not joined
    bool begun = false; // the id is known
    bool ended = false; // the body will not touch the object any more
};

VAK_Thread::VAK_Thread(std::string name)
    : VAK_Object("VAK_Thread"), name(std::move(name)), handle(std::make_unique<Handle>())
{
}

VAK_Thread::~VAK_Thread()
{
    stop();
}

bool VAK_Thread::start()
{
    VAK_MutexLocker locker(handle->mutex);
    if (handle->held && !join(-1)) return false;
    launched = true;
    stopRequested = false;
    handle->begun = handle->ended = false;
    if (const int error = pthread_create(&handle->thread, nullptr, &VAK_Thread::staticStart, this)) {
        logError("[VAK_Thread::start] unable to start Thread with name: " + name);
        setSystemError(systemErrorOfErrno(error));
        return false;
    }
    handle->held = true;
    while (!handle->begun)
        handle->changed.wait(&handle->mutex);
    return true;
}

void* VAK_Thread::staticStart(void* argument)
{
    auto* thread = static_cast<VAK_Thread*>(argument);

    // The last access to the object, also when the thread is killed: after a join it may be destroyed.
    struct End
    {
        ~End()
        {
            thread->running = false;
            VAK_MutexLocker locker(thread->handle->mutex);
            thread->handle->ended = true;
            thread->handle->changed.wakeAll();
        }
        VAK_Thread* thread;
    } end{thread};

    currentThread = thread;
    pthread_setname_np(pthread_self(), thread->name.substr(0, 15).c_str());
    {
        VAK_MutexLocker locker(thread->handle->mutex);
        thread->id = callingThreadID();
        thread->running = true;
        thread->handle->begun = true;
        thread->handle->changed.wakeAll();
    }

    const std::string title =
        "[VAK_Thread::staticStart]Thread " + thread->name + " (" + std::to_string(thread->id) + "), run function ";
    thread->logInfo(title + "just start");
    const intptr_t result = thread->run();
    thread->running = false;
    std::ostringstream exit;
    exit << title << "exit with: " << reinterpret_cast<void*>(result);
    thread->logInfo(exit.str());
    thread->runFinished(result);
    return reinterpret_cast<void*>(result);
}

bool VAK_Thread::wait(int milliseconds)
{
    VAK_MutexLocker locker(handle->mutex);
    return join(milliseconds);
}

// The caller holds the handle's mutex, once.
bool VAK_Thread::join(int milliseconds)
{
    if (isCurrentThread()) {
        createError(VAK_InternalError);
        return false;
    }
    if (!handle->held) {
        if (launched) createError(VAK_NoError);
        return true;
    }
    const VAK_ElapsedTimer timer;
    while (handle->held && !handle->ended) {
        const int remaining =
            milliseconds < 0 ? -1 : std::max<int>(0, milliseconds - int64_t(timer.elapsedMilliseconds()));
        if (!handle->changed.wait(&handle->mutex, remaining) && !handle->ended) {
            createError(VAK_TimeOut);
            return false;
        }
    }
    if (handle->held) {
        pthread_join(handle->thread, nullptr); // it has let the mutex go and is about to leave
        handle->held = false;
    }
    return true;
}

void VAK_Thread::stop(int milliseconds)
{
    requestStop();
    if (isCurrentThread()) return;
    VAK_MutexLocker locker(handle->mutex);
    if (!handle->held || join(milliseconds)) return;
    pthread_cancel(handle->thread);
    join(-1);
}

void VAK_Thread::requestStop()
{
    VAK_MutexLocker locker(wakeUpMutex);
    stopRequested = true;
    wakeUpCondition.wakeAll();
}

bool VAK_Thread::kill()
{
    VAK_MutexLocker locker(handle->mutex);
    if (!handle->held) {
        logError("[VAK_Thread::kill] cannot kill an invalide thread (ie not started)");
        createError(VAK_UsageError);
        return false;
    }
    if (!isCurrentThread()) pthread_cancel(handle->thread);
    return join(-1);
}

bool VAK_Thread::isCurrentThread() const
{
    return currentThread == this;
}

bool VAK_Thread::wakeUp()
{
    VAK_MutexLocker locker(wakeUpMutex);
    woken = true;
    wakeUpCondition.wakeAll();
    return true;
}

bool VAK_Thread::sleepInterruptible(int milliseconds)
{
    VAK_MutexLocker locker(wakeUpMutex);
    woken = false;
    if (!stopRequested) wakeUpCondition.wait(&wakeUpMutex, milliseconds);
    return !woken && !stopRequested;
}

// The address sanitizer does not notice that a killed thread leaves this frame.
[[gnu::no_sanitize_address]] bool VAK_Thread::sleep(int milliseconds)
{
    const int64_t nanoseconds = realNanoseconds(milliseconds);
    timespec time{nanoseconds / 1000000000, nanoseconds % 1000000000};
    // Not nanosleep: the thread sanitizer loses track of a thread that is killed in there.
    while (clock_nanosleep(CLOCK_MONOTONIC, 0, &time, &time) == EINTR) {
    }
    return true;
}

unsigned VAK_Thread::getProcessorCount()
{
    return std::thread::hardware_concurrency();
}
