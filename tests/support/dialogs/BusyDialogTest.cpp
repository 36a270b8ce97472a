/*
 * Checks a dialog that runs work in another thread while the program stays responsive: it has to
 * serve that work even during the program's end, hand the keyboard back properly and survive a
 * second press of its button. Since run() blocks, whatever should happen meanwhile is queued
 * beforehand with zero timers. Atomic flags keep the work going until the main thread has seen
 * what it needs.
 */
#include "support/dialogs/BusyDialog.h"

#include <QApplication>
#include <QPushButton>
#include <QTest>
#include <QThread>
#include <QTimer>

#include <atomic>

#include <gtest/gtest.h>

namespace {

// A service that was stopped while it read a show without its libraries never ended.
TEST(BusyDialog, AnswersItsWorkWhileTheProgramEnds)
{
    bool asked = false;
    QTimer::singleShot(0, qApp, [&asked] {
        // Queued before run(), so the program is told to quit while the work is still going on.
        QTimer::singleShot(0, qApp, &QCoreApplication::quit);
        BusyDialog("", nullptr).run([&asked] {
            QThread::msleep(200);
            // Blocks the work until the main thread has run the function. If run() stopped
            // handling events after quit(), both threads would wait for each other.
            QMetaObject::invokeMethod(
                qApp, [&asked] { asked = true; }, Qt::BlockingQueuedConnection);
        });
    });
    QCoreApplication::exec();
    EXPECT_TRUE(asked);
}

// What somebody types into another program meanwhile would go on in this one.
TEST(BusyDialog, TakesTheKeyboardFromNoOtherProgram)
{
    for (const bool isLeft : {false, true}) {
        QWidget window;
        window.show();
        BusyDialog dialog("", &window);
        std::atomic<bool> isSeen{false};
        QTimer::singleShot(0, &dialog, [&] {
            EXPECT_TRUE(QTest::qWaitFor([&] { return QApplication::activeWindow() == &dialog; }, 30000));
            // As if the user had gone to another program. The window may then not become active
            // when the dialog closes.
            if (isLeft) QApplication::setActiveWindow(nullptr);
            isSeen = true;
        });
        dialog.run([&isSeen] {
            while (!isSeen)
                QThread::msleep(1);
        });
        // Leaves time for a change of the active window to arrive.
        QTest::qWait(50);
        EXPECT_EQ(window.isActiveWindow(), !isLeft);
    }
}

// Right after another dialog, the window manager may not have given it the keyboard yet when its work has ended.
TEST(BusyDialog, WaitsForTheKeyboardToGiveItBack)
{
    BusyDialog dialog("", nullptr);
    bool hasKeyboard = false;
    std::atomic<bool> isSeen{false};
    QTimer::singleShot(0, &dialog, [&] {
        EXPECT_TRUE(QTest::qWaitFor([&] { return QApplication::activeWindow() == &dialog; }, 30000));
        QApplication::setActiveWindow(nullptr);
        isSeen = true;
        // The work may end as soon as isSeen is set, but the keyboard comes 50 ms later.
        // hasKeyboard is true only if run() has waited for it.
        QTimer::singleShot(50, &dialog, [&] {
            hasKeyboard = true;
            QApplication::setActiveWindow(&dialog);
        });
    });
    dialog.run([&isSeen] {
        while (!isSeen)
            QThread::msleep(1);
    });
    EXPECT_TRUE(hasKeyboard);
}

TEST(BusyDialog, StaysWhenStopIsPressedAgain)
{
    BusyDialog dialog("", nullptr);
    // Looks for the button at the moment of the press and does nothing if there is none.
    const auto pressStop = [&dialog] {
        if (auto* button = dialog.findChild<QPushButton*>()) button->click();
    };
    QTimer::singleShot(0, &dialog, pressStop);
    dialog.runUntilStopped("Stop");
    std::atomic<bool> isPressed{false};
    QTimer::singleShot(0, &dialog, [&] {
        // The first press ended runUntilStopped(). This one comes while the work runs, and the
        // dialog has to stay open until that is done.
        pressStop();
        EXPECT_TRUE(dialog.isVisible());
        isPressed = true;
    });
    dialog.run([&isPressed] {
        while (!isPressed)
            QThread::msleep(1);
    });
}

} // namespace
