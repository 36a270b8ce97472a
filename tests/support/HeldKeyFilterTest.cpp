#include "support/HeldKeyFilter.h"

#include <QAction>
#include <QApplication>
#include <QKeyEvent>
#include <QTest>
#include <QWidget>
#include <QWindow>

#include <gtest/gtest.h>

namespace {

QKeyEvent keyEvent(QEvent::Type type, quint32 scanCode, ulong time)
{
    QKeyEvent event(type, Qt::Key_Delete, Qt::NoModifier, scanCode, 0, 0);
    event.setTimestamp(time);
    return event;
}

// X tells of a held key as released and pressed again in the same moment. A keyboard may also report in one go that one
// key was released and the next pressed.
TEST(HeldKeyFilterTest, KnowsAHeldKeyFromAQuickOne)
{
    HeldKeyFilter filter;
    qApp->installEventFilter(&filter);
    QWidget window;
    QKeyEvent release = keyEvent(QEvent::KeyRelease, 119, 5000);
    QApplication::sendEvent(&window, &release);
    const struct
    {
        quint32 scanCode;
        ulong time;
        bool isRepeat;
    } cases[] = {{119, 5000, true}, {119, 5040, false}, {36, 5000, false}};
    for (const auto& [scanCode, time, isRepeat] : cases)
        EXPECT_EQ(HeldKeyFilter::isRepeat(keyEvent(QEvent::KeyPress, scanCode, time)), isRepeat) << scanCode << time;
}

// After a click behind a dialog on KDE.
TEST(HeldKeyFilterTest, AShortcutWorksInAWindowThatQtTakesForInactive)
{
    HeldKeyFilter filter;
    qApp->installEventFilter(&filter);
    QWidget window;
    QAction save;
    save.setShortcut(QKeySequence::Save);
    window.addAction(&save);
    bool isSaved = false;
    QObject::connect(&save, &QAction::triggered, [&isSaved] { isSaved = true; });
    window.show();
    {
        QWidget dialog;
        dialog.show();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));
    }
    ASSERT_EQ(QApplication::activeWindow(), nullptr);
    QTest::keyClick(window.windowHandle(), Qt::Key_S, Qt::ControlModifier);
    EXPECT_TRUE(isSaved);
}

} // namespace
