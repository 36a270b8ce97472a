/*
 * Checks in which order waiting threads are woken and what a wait returns when nobody wakes it.
 * The threads are started one by one, so their arrival is known, and each adds its letter under
 * the mutex once woken.
 */
#include "runtime/threads/VAK_WaitCondition.h"

#include "runtime/threads/VAK_Thread.h"

#include <atomic>
#include <gtest/gtest.h>
#include <string>
#include <sys/resource.h>
#include <thread>
#include <unistd.h>
#include <vector>

TEST(VAK_WaitCondition, WakesByPriorityThenByArrival)
{
    VAK_Mutex mutex;
    VAK_WaitCondition condition;
    std::string woken;
    std::vector<std::thread> threads;
    // A higher nice value is a lower priority: B arrives second but is woken last, after A and C.
    const struct
    {
        char letter;
        int nice;
    } waiters[] = {{'A', 0}, {'B', 5}, {'C', 0}};
    std::atomic<int> waiting{0};
    for (const auto& waiter : waiters) {
        threads.emplace_back([&] {
            // On Linux this changes the one thread whose id is given. The value is added to the
            // present one, because raising it needs no privilege.
            setpriority(PRIO_PROCESS, gettid(), getpriority(PRIO_PROCESS, gettid()) + waiter.nice);
            VAK_MutexLocker locker(mutex);
            ++waiting;
            EXPECT_TRUE(condition.wait(&mutex));
            woken += waiter.letter;
        });
        // Whoever has counted itself holds the mutex until it waits.
        while (waiting != int(threads.size()))
            VAK_Thread::sleep(1);
        VAK_MutexLocker locker(mutex);
    }
    const auto wokenCount = [&] {
        VAK_MutexLocker locker(mutex);
        return woken.size();
    };
    for (size_t count = 1; count <= threads.size(); ++count) {
        // The next thread is woken only after the last has written its letter; otherwise two could
        // write in either order.
        condition.wakeOne();
        while (wokenCount() != count)
            VAK_Thread::sleep(1);
    }
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(woken, "ACB");
}

TEST(VAK_WaitCondition, TimeRunsOut)
{
    VAK_Mutex mutex;
    VAK_WaitCondition condition;
    condition.wakeAll(); // nobody waits: lost
    mutex.lock();
    EXPECT_FALSE(condition.wait(&mutex, 0));
    EXPECT_FALSE(condition.wait(&mutex, 5));
    EXPECT_FALSE(condition.wait(nullptr));
    // Asked from a second thread, which does not hold the mutex: a wait that timed out must have
    // locked it again.
    std::thread([&] { EXPECT_FALSE(mutex.tryLock()); }).join();
    mutex.unlock();
}
