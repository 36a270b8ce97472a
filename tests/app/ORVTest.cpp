/*
 * Tests the application object and its dialogs: queued warnings, unanswered questions, the
 * playback mutex and the learning of remote controls. A DialogUser plays the person at the screen,
 * and the waits run the event loop so that dialogs and paint events can arrive. The remote
 * messages are fed in directly and judged by what the signal delivers.
 */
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
            // topLevelWidgets lists hidden windows too, so a waiting warning must not even exist
            // as a modal box while another one is open.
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
        // Has to be arranged before the question, which returns only when it has its answer.
        // Escape yields No, or Cancel where there is one, although Yes is passed as the last
        // argument.
        user.expectDialog<QMessageBox>([](QMessageBox& box) { QTest::keyClick(&box, Qt::Key_Escape); });
        EXPECT_EQ(ask(buttons), answer);
        // No user is arranged for this call: unattended, the question must give the same answer by
        // itself. The switch outlives the call, hence the reset below.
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
    // Queued, the call arrives as a MetaCall event, and the update it runs asks for a Paint event.
    QMetaObject::invokeMethod(&widget, "update", Qt::QueuedConnection);
    for (const auto type : {QEvent::MouseMove, QEvent::MouseButtonRelease}) {
        QMouseEvent mouse(type, {5, 5}, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QCoreApplication::sendEvent(&widget, &mouse);
    }
    // Without this the test would also pass if no event came at all, since the mutex is looked at
    // only inside event().
    const QSet<int> wanted{QEvent::Paint, QEvent::MetaCall, QEvent::MouseMove, QEvent::MouseButtonRelease};
    EXPECT_TRUE(QTest::qWaitFor([&] { return widget.seen.contains(wanted); }, 30000));
}

TEST(ORVTest, LearnsOnlyWhatIsNewAndIgnoresItsRelease)
{
    CControlMessage port;
    port.setInterfaceInput(4);
    CControlMessage pad;
    pad.setMidiBytes(0x90, 60, 100);
    CControlMessage padReleased;
    // In MIDI a note-on with velocity 0 is a release.
    padReleased.setMidiBytes(0x90, 60, 0);
    CControlMessage button;
    button.setRemote(CControlMessage::Button, 7, 1);
    button.event = CControlMessage::Down;
    CControlMessage buttonReleased = button;
    buttonReleased.event = CControlMessage::Up;

    QObject control;
    QStringList received;
    QObject::connect(theApp(), &ORV::remoteMsgReceived, &control, [&](const CControlMessage& message) {
        const bool isLearned = theApp()->isLearning(message.getSource());
        received << QString(isLearned ? "learned %1" : "obeyed %1").arg(message.getKey());
        // Learning ends with the first message learned, so the second press is obeyed.
        if (isLearned) theApp()->setLearning({});
    });
    for (const auto& [pressed, released] : {std::pair{pad, padReleased}, {button, buttonReleased}}) {
        const QString key = QString::number(pressed.getKey());
        received.clear();
        // The interface input is not among the sources to learn from, so port is obeyed even now.
        theApp()->setLearning({CControlMessage::Midi, CControlMessage::Remote});
        for (const CControlMessage& message : {port, pressed, released, pressed, released})
            theApp()->eRemoteMsgReceived(message);
        // Five messages, four entries: the release right after the learned press is swallowed, the
        // release after the second press is not.
        EXPECT_EQ(received, QStringList({"obeyed 4", "learned " + key, "obeyed " + key, "obeyed " + key}));
    }
}

} // namespace
