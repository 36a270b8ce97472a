/*
 * Runs small bodies on a VAK_Thread and checks starting again, waiting, stopping, killing and
 * interruptible sleep. A body's result reaches finishedWith through runFinished, so a value still
 * at -1 shows a run that did not end by itself. Atomics shared with the body hold it at a chosen
 * point while the test thread looks.
 */
#include "runtime/threads/VAK_Thread.h"

#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <functional>
#include <gtest/gtest.h>

namespace {

struct Thread : VAK_Thread
{
    explicit Thread(std::function<intptr_t(Thread&)> body)
        : VAK_Object("Thread"), VAK_Thread("Test"), body(std::move(body))
    {
    }
    // Stopped here and not left to a base class, because body and the overrides are gone once this
    // destructor has finished.
    ~Thread() override { stop(); }
    intptr_t run() override { return body(*this); }
    void runFinished(intptr_t result) override { finishedWith = result; }
    bool nap(int milliseconds) { return sleepInterruptible(milliseconds); }

    std::function<intptr_t(Thread&)> body;
    std::atomic<intptr_t> finishedWith{-1};
};

} // namespace

TEST(VAK_Thread, RunsAgainAfterTheFirstRunHasEnded)
{
    std::atomic<int> atWork{0}, runs{0};
    std::atomic<bool> released{false};
    Thread thread([&](Thread& self) {
        // Would be 2 if the second run began while the first was still in its body.
        EXPECT_EQ(++atWork, 1);
        EXPECT_TRUE(self.isCurrentThread());
        // A thread waiting for itself could not come to an end, so it is refused at once with an
        // error.
        EXPECT_FALSE(self.wait(10));
        EXPECT_EQ(lastError(), VAK_InternalError);
        VAK_Thread::sleep(20);
        // The second run stays until released, so the one-millisecond wait below is sure to find
        // it running.
        if (++runs == 2)
            while (!released)
                VAK_Thread::sleep(1);
        --atWork;
        return 7;
    });
    EXPECT_TRUE(thread.wait()); // never started
    EXPECT_EQ(thread.getID(), 0u);

    ASSERT_TRUE(thread.start());
    const uint32_t first = thread.getID();
    ASSERT_TRUE(thread.start());
    EXPECT_NE(thread.getID(), first);
    EXPECT_FALSE(thread.wait(1));
    EXPECT_EQ(lastError(), VAK_TimeOut);
    released = true;
    EXPECT_TRUE(thread.wait());
    EXPECT_EQ(thread.finishedWith, 7);
    EXPECT_FALSE(thread.isRunning());
}

TEST(VAK_Thread, StopKillsABodyThatDoesNotListen)
{
    VAK_Mutex mutex;
    Thread thread([&](Thread&) -> intptr_t {
        // The locker's destructor has to run even when the thread is killed, or the mutex would
        // stay locked for good.
        VAK_MutexLocker locker(mutex);
        while (true)
            VAK_Thread::sleep(1);
    });
    EXPECT_FALSE(thread.kill());
    EXPECT_EQ(lastError(), VAK_UsageError);

    ASSERT_TRUE(thread.start());
    const VAK_ElapsedTimer timer;
    thread.stop(50);
    // stop lets the body have its 50 milliseconds before it kills.
    EXPECT_GE(timer.elapsedMilliseconds(), 50u);
    EXPECT_FALSE(thread.isRunning());
    EXPECT_EQ(thread.finishedWith, -1);
    EXPECT_TRUE(mutex.tryLock()) << "the killed thread keeps its lock";
    mutex.unlock();
    EXPECT_TRUE(thread.wait(0));

    // Killed while it waits on a condition, it must leave condition and mutex in order.
    VAK_WaitCondition condition;
    thread.body = [&](Thread&) {
        VAK_MutexLocker locker(mutex);
        return intptr_t(condition.wait(&mutex));
    };
    ASSERT_TRUE(thread.start());
    EXPECT_TRUE(thread.kill());
    // The killed waiter must no longer be in the queue when this looks for someone to wake.
    condition.wakeOne();
    EXPECT_TRUE(mutex.tryLock());
    mutex.unlock();
}

TEST(VAK_Thread, SleepEndsEarly)
{
    std::atomic<int> sleeps{0};
    Thread thread([&](Thread& self) {
        // True means the whole time has passed; wakeUp and stop make it false.
        EXPECT_TRUE(self.nap(1));
        while (!self.isStopRequested()) {
            ++sleeps;
            EXPECT_FALSE(self.nap(60000));
        }
        EXPECT_FALSE(self.nap(60000));
        return 0;
    });
    ASSERT_TRUE(thread.start());
    while (sleeps < 3) {
        // Held back until the long sleeps begin, as an earlier call could cut the first nap short.
        if (sleeps > 0) thread.wakeUp();
        VAK_Thread::sleep(1);
    }
    // The limit is shorter than a nap, so the run can return its 0 only if stop ends the nap.
    thread.stop(30000);
    EXPECT_EQ(thread.finishedWith, 0);
}
