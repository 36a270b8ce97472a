/*
 * Notifies listeners that write their letter into a shared log, so that the log shows who was
 * called and in which order. A listener's react changes the manager's list, or notifies again,
 * from inside its own call, and the next pass shows what the list has become.
 */
#include "runtime/VAK_ListenerManager.h"

#include <functional>
#include <gtest/gtest.h>
#include <string>
#include <utility>

namespace {

struct Listener : VAK_Listener
{
    Listener(std::string& log, char letter) : log(log), letter(letter) {}
    void onEvent()
    {
        log += letter;
        // The action is taken out before it runs, so it runs once, and a nested notification that
        // reaches this listener again does not repeat it.
        if (react) std::exchange(react, nullptr)();
    }
    bool answer(int value)
    {
        log += letter;
        return letter == value;
    }
    std::string& log;
    char letter;
    std::function<void()> react;
};

struct VAK_ListenerManagerTest : testing::Test
{
    std::string pass()
    {
        log.clear();
        manager.notify(&Listener::onEvent);
        return log;
    }
    std::string log;
    Listener a{log, 'A'}, b{log, 'B'}, c{log, 'C'}, d{log, 'D'};
    // Declared last and so destroyed first, while the listeners it points to still exist.
    VAK_ListenerManager<Listener> manager;
};

} // namespace

TEST_F(VAK_ListenerManagerTest, ListenersComeAndGoWhileNotified)
{
    EXPECT_EQ(pass(), "");
    for (Listener* listener : {&a, &b, &c})
        manager.addListener(listener);
    manager.removeListener(&d);

    a.react = [this] { manager.removeListener(&a); };
    EXPECT_EQ(pass(), "ABC");
    EXPECT_EQ(pass(), "BC");

    // C is still ahead in this pass and is skipped, while D, added during the pass, is reached in
    // it.
    b.react = [this] {
        manager.removeListener(&c);
        manager.addListener(&d);
    };
    EXPECT_EQ(pass(), "BD");
    EXPECT_EQ(pass(), "BD");
}

TEST_F(VAK_ListenerManagerTest, ListenersMayNotifyAgain)
{
    for (Listener* listener : {&a, &b, &c})
        manager.addListener(listener);
    // While A is called, B removes A and C in a second notification, and A then removes itself once more.
    a.react = [this] {
        // The outer pass logs A, the nested one A and B. C is gone by then, and the outer pass
        // goes on with B, which gives "AABB".
        b.react = [this] {
            manager.removeListener(&a);
            manager.removeListener(&c);
        };
        manager.notify(&Listener::onEvent);
        manager.removeListener(&a);
    };
    EXPECT_EQ(pass(), "AABB");
    EXPECT_EQ(pass(), "B");
}

TEST_F(VAK_ListenerManagerTest, ListenerAddedTwice)
{
    manager.addListener(&a);
    manager.addListener(&a);
    a.react = [this] { manager.removeListener(&a); };
    EXPECT_EQ(pass(), "AA"); // only the entry being called goes
    EXPECT_EQ(pass(), "A");
    // Outside a notification, removing a listener takes both of its entries.
    manager.addListener(&a);
    manager.removeListener(&a);
    EXPECT_EQ(pass(), "");
}

TEST_F(VAK_ListenerManagerTest, AnswersAreJoined)
{
    EXPECT_FALSE(manager.notify(&Listener::answer, 'B'));
    for (Listener* listener : {&a, &b, &c})
        manager.addListener(listener);
    // A true answer does not end the round: the log shows C called after B has agreed.
    EXPECT_TRUE(manager.notify(&Listener::answer, 'B'));
    EXPECT_FALSE(manager.notify(&Listener::answer, 'X'));
    EXPECT_EQ(log, "ABCABC");
}
