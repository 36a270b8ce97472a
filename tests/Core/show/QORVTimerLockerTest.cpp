#include "Core/show/QORVTimerLocker.h"

#include <gtest/gtest.h>

#include <thread>

TEST(QORVTimerLockerTest, aQuestionToTheUserLetsTheLightsGoOn)
{
    const QORVTimerLocker outer("outer");
    const QORVTimerLocker inner("inner");
    EXPECT_STREQ(QORVTimerLocker::currentHolder(), "inner");
    {
        const QORVTimerUnlocker waiting;
        // Would hang if the mutex were still held, however often.
        std::thread([] { const QORVTimerLocker tick("tick"); }).join();
        const QORVTimerLocker again("again");
        EXPECT_STREQ(QORVTimerLocker::currentHolder(), "again");
    }
    EXPECT_STREQ(QORVTimerLocker::currentHolder(), "inner");
}

TEST(QORVTimerLockerTest, whatWaitsForWindowsComesWhenTheMutexIsFree)
{
    std::string order;
    const auto leave = [&order](char task) {
        QORVTimerLocker::afterwards([&order, task] {
            EXPECT_FALSE(QORVTimerLocker::isHeld());
            order += task;
        });
    };
    leave('a');
    {
        const QORVTimerLocker outer("outer");
        {
            const QORVTimerLocker inner("inner");
            leave('b');
        }
        leave('c');
        EXPECT_EQ(order, "a");
        {
            const QORVTimerUnlocker waiting;
            EXPECT_EQ(order, "abc");
        }
        leave('d');
    }
    EXPECT_EQ(order, "abcd");
}
