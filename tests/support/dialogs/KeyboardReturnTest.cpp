/*
 * Checks which window is active after Dialogs::exec has returned. Every case activates its first
 * window, runs dialogs and activations in a given order, waits, and compares the active window
 * with the expected one. Here the test builds the question itself and acts while it is open, which
 * allows for a switch to another window in the meantime.
 */
#include "support/dialogs/Dialogs.h"

#include <QApplication>
#include <QDialog>
#include <QTest>
#include <QTimer>
#include <QWindow>

#include <functional>

#include <gtest/gtest.h>

namespace {

TEST(KeyboardReturn, AToolWindowHasTheKeyboardAgainAfterADialog)
{
    QWidget mainWindow;
    mainWindow.show();
    QDialog toolWindow(&mainWindow, Qt::Tool);
    toolWindow.show();
    QDialog otherWindow(&mainWindow);

    const auto askDuring = [&](const std::function<void()>& happen) {
        QDialog question(&mainWindow);
        // Queued before exec(), so it runs in the event loop of the open dialog. Without the
        // reject() at its end, exec() would not return.
        QTimer::singleShot(0, &question, [&] {
            EXPECT_TRUE(QTest::qWaitForWindowActive(&question));
            happen();
            question.reject();
        });
        Dialogs::exec(question);
    };
    const auto ask = [&] { askDuring([] {}); };
    const auto switchProgram = [] {
        // This window has no parent and is destroyed on return, while the question is still open;
        // the case then expects that no window of the application is active.
        QWidget last;
        last.show();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&last));
    };
    const auto decide = [&] { mainWindow.activateWindow(); }; // as a window manager does

    struct Case
    {
        const char* name;
        QWidget& before;
        std::function<void()> happen;
        QWidget* after;
    };
    const Case cases[] = {
        {"another program", toolWindow, [&] { askDuring(switchProgram); }, nullptr},
        {"a tool window", toolWindow, [&] { ask(), decide(); }, &toolWindow},
        {"a slow window manager", toolWindow, [&] { ask(), QTest::qWait(250), decide(); }, &toolWindow},
        {"two dialogs", toolWindow, [&] { ask(), decide(), ask(), decide(); }, &toolWindow},
        {"a click", toolWindow, [&] { ask(), decide(), QTest::mouseClick(mainWindow.windowHandle(), Qt::LeftButton); },
         &mainWindow},
        {"a new window", toolWindow, [&] { ask(), otherWindow.show(), otherWindow.activateWindow(); }, &otherWindow},
    };
    for (const Case& each : cases) {
        each.before.activateWindow();
        ASSERT_TRUE(QTest::qWaitFor([&] { return QApplication::activeWindow() == &each.before; })) << each.name;
        each.happen();
        // Longer than the 250 ms of the slow window manager, so that a late change of the active
        // window shows up before the check.
        QTest::qWait(400);
        EXPECT_TRUE(QTest::qWaitFor([&] { return QApplication::activeWindow() == each.after; })) << each.name;
    }
}

} // namespace
