#include "app/ORV.h"

#include "Core/show/QORVTimerLocker.h"
#include "support/dialogs/Dialogs.h"
#include "tests/support/dialogs/DialogUser.h"

#include <QMouseEvent>
#include <QSet>
#include <QTest>

#include <algorithm>

namespace {

TEST(ORVTest, WarningsComeOneAfterTheOther)
{
    const QStringList texts{"first", "second", "third"};
    DialogUser user;
    QStringList seen;
    for (const QString& text : texts) {
        theApp()->warn("Error", text);
        user.expectDialog<QMessageBox>([&seen](QMessageBox& box) {
            const QWidgetList windows = QApplication::topLevelWidgets();
            EXPECT_EQ(std::count_if(windows.begin(), windows.end(), std::mem_fn(&QWidget::isModal)), 1);
            seen << box.text();
            box.accept();
        });
    }
    ASSERT_TRUE(QTest::qWaitFor([&] { return seen.size() == texts.size(); }, 30000));
    EXPECT_EQ(seen, texts);
}

TEST(ORVTest, AQuestionThatNobodyAnswersChangesNothing)
{
    const auto ask = [](QMessageBox::StandardButtons buttons) {
        return Dialogs::question(nullptr, "Question", "Erase it ?", buttons, QMessageBox::Yes);
    };
    const QMessageBox::StandardButtons yesOrNo = QMessageBox::Yes | QMessageBox::No;
    DialogUser user;
    for (const auto& [buttons, answer] :
         {std::pair{yesOrNo, QMessageBox::No}, {yesOrNo | QMessageBox::Cancel, QMessageBox::Cancel}}) {
        user.expectDialog<QMessageBox>([](QMessageBox& box) { QTest::keyClick(&box, Qt::Key_Escape); });
        EXPECT_EQ(ask(buttons), answer);
        Dialogs::setUnattended(true);
        EXPECT_EQ(ask(buttons), answer);
        Dialogs::setUnattended(false);
    }
}

// To paint, or to open a window, Qt waits for the window system: the tick must not wait along.
TEST(ORVTest, EventsDontHoldThePlaybackMutex)
{
    struct Watcher : QWidget
    {
        QSet<int> seen;
        bool event(QEvent* event) override
        {
            seen.insert(event->type());
            EXPECT_EQ(QORVTimerLocker::currentHolder(), nullptr) << "event " << event->type();
            return QWidget::event(event);
        }
    } widget;
    widget.show();
    QMetaObject::invokeMethod(&widget, "update", Qt::QueuedConnection);
    for (const auto type : {QEvent::MouseMove, QEvent::MouseButtonRelease}) {
        QMouseEvent mouse(type, {5, 5}, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QCoreApplication::sendEvent(&widget, &mouse);
    }
    const QSet<int> wanted{QEvent::Paint, QEvent::MetaCall, QEvent::MouseMove, QEvent::MouseButtonRelease};
    EXPECT_TRUE(QTest::qWaitFor([&] { return widget.seen.contains(wanted); }, 30000));
}

} // namespace
