/*
 * Teaches buttons a command from MIDI, the keyboard or a remote and checks when they click
 * afterwards. A test puts a button into learning, then sends messages through the application's
 * remoteMsgReceived signal: the first one of the wanted source becomes the command, and later ones
 * that match it click. What was learned goes into the settings, from which a new button takes it
 * up. Learning is a state of the whole application with one waiting dialog, so the tests also
 * cover what ends it: a message, cancelling, a question or the end of the learner.
 */
#include "widgets/remote/QRemoteTButton.h"

#include "app/QORVGlobalIni.h"
#include "tests/widgets/StandInWindow.h"

#include <QActionGroup>
#include <QMessageBox>
#include <QProgressDialog>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <gtest/gtest.h>

namespace {

class QRemoteItemTest : public testing::Test
{
protected:
    // The settings go to a temporary folder before a button is made, because a button reads its
    // commands from them.
    QRemoteItemTest() { QORVGlobalIni::setFolder(folder.path()); }
    ~QRemoteItemTest() override { QORVGlobalIni::setFolder({}); }

    static std::unique_ptr<QRemoteTButton> makeButton(const QString& id = "Play")
    {
        return std::make_unique<QRemoteTButton>(QIcon(), "Play", id);
    }

    static CControlMessage midi(int data2)
    {
        // Status and note are fixed, so midi(127) and midi(5) are the same key struck with
        // different force.
        CControlMessage message;
        message.setMidiBytes(0x90, 60, data2);
        return message;
    }

    static void send(const CControlMessage& message) { emit theApp()->remoteMsgReceived(message); }

    // Finds hidden dialogs, too: after learning, the tests ask the dialog whether it is still
    // visible.
    static QProgressDialog* waitingDialog()
    {
        for (QWidget* widget : QApplication::topLevelWidgets())
            if (auto* dialog = qobject_cast<QProgressDialog*>(widget)) return dialog;
        return nullptr;
    }

    QTemporaryDir folder;
    StandInWindow window;
};

TEST_F(QRemoteItemTest, ClicksWithWhatItLearnedAlsoAfterARestart)
{
    auto button = makeButton();
    button->startLearning({CControlMessage::Midi});
    EXPECT_TRUE(theApp()->isLearning());
    send(midi(127));
    EXPECT_FALSE(theApp()->isLearning());
    EXPECT_FALSE(window.modified) << "it is in the settings already, not in the show";
    // 0x90 is the status and 0x3C the note 60; the last byte is 0 instead of the velocity. That is
    // why velocity 5 clicks below, though 127 was learned.
    EXPECT_EQ(QORVGlobalIni().value("ShortCut/Play_midi").toString(), QString::number(0x903C00));

    // The new button knows the command from the settings alone, as after a restart.
    button = makeButton();
    QSignalSpy clicked(button.get(), &QToolButton::clicked);
    send(midi(5));
    EXPECT_EQ(clicked.count(), 1);

    // Clearing forgets it for good.
    button->OnMenuRemote(button->actionGroup()->actions()[QRemoteItem::ClearMidi]);
    send(midi(5));
    EXPECT_EQ(clicked.count(), 1);
    EXPECT_FALSE(QORVGlobalIni().contains("ShortCut/Play_midi"));
}

TEST_F(QRemoteItemTest, ClicksWhenARemoteButtonGoesDownOnly)
{
    const auto button = makeButton();
    CControlMessage message;
    message.setRemote(CControlMessage::Button, 7, 1);
    button->startLearning({CControlMessage::Remote});
    send(message);

    QSignalSpy clicked(button.get(), &QToolButton::clicked);
    // One touch sends all three events, and a click for each would start things three times.
    for (int event : {CControlMessage::Down, CControlMessage::Move, CControlMessage::Up}) {
        message.event = event;
        send(message);
    }
    EXPECT_EQ(clicked.count(), 1);
}

TEST_F(QRemoteItemTest, TellsSourcesApart)
{
    const auto button = makeButton();
    CControlMessage key;
    key.setKeyboard("a", 0);
    button->startLearning({CControlMessage::Keyboard});
    send(key);

    QSignalSpy clicked(button.get(), &QToolButton::clicked);
    CControlMessage port;
    // The character is the same as that of the key; only the source differs.
    port.setInterfaceInput('a');
    send(port);
    EXPECT_EQ(clicked.count(), 0);
    send(key);
    EXPECT_EQ(clicked.count(), 1);
}

// The show needs its keys also while a MIDI command is waited for.
TEST_F(QRemoteItemTest, LearnsOnlyWhatWasAskedForAndObeysTheRest)
{
    const auto play = makeButton();
    const auto next = makeButton("Next");
    CControlMessage key;
    key.setKeyboard("a", 0);
    for (QRemoteTButton* button : {play.get(), next.get()}) {
        button->OnMenuRemote(button->actionGroup()->actions()[QRemoteItem::LearnKeyboard]);
        send(midi(127));
        send(key);
    }
    EXPECT_FALSE(QORVGlobalIni().contains("ShortCut/Play_midi"));

    // The spies come after the loop, so that clicks during the learning of the second button don't
    // count.
    QSignalSpy played(play.get(), &QToolButton::clicked);
    QSignalSpy chosen(next.get(), &QToolButton::clicked);
    play->OnMenuRemote(play->actionGroup()->actions()[QRemoteItem::LearnMidi]);
    send(key);
    // Both buttons have the same key and click, although one of them is waiting for MIDI.
    EXPECT_EQ(played.count(), 1);
    EXPECT_EQ(chosen.count(), 1);
    EXPECT_TRUE(theApp()->isLearning());
    send(midi(127));
    EXPECT_FALSE(theApp()->isLearning());
    send(midi(127));
    // One click by the key and one by the second MIDI message; the first was learned and didn't
    // click.
    EXPECT_EQ(played.count(), 2);
    EXPECT_EQ(chosen.count(), 1);
}

TEST_F(QRemoteItemTest, GoesOnListeningAfterAbort)
{
    const auto button = makeButton();
    button->startLearning({CControlMessage::Midi});
    send(midi(127));
    button->startLearning({CControlMessage::Midi});
    ASSERT_TRUE(waitingDialog());
    // Stands for a press on the dialog's cancel button. The command learned before must survive
    // it.
    emit waitingDialog()->canceled();
    EXPECT_FALSE(theApp()->isLearning());
    EXPECT_FALSE(waitingDialog()->isVisible());

    QSignalSpy clicked(button.get(), &QToolButton::clicked);
    send(midi(127));
    EXPECT_EQ(clicked.count(), 1);
}

// It would lie behind the waiting dialog.
TEST_F(QRemoteItemTest, AQuestionEndsTheWaiting)
{
    const auto button = makeButton();
    QSignalSpy learned(button.get(), &QRemoteTButton::OnRecordedMessage);
    button->startLearning({CControlMessage::Midi});
    QMessageBox question;
    question.setModal(true);
    // Shown with show() and not exec(), which would stop the test until the box is closed.
    question.show();
    EXPECT_FALSE(waitingDialog()->isVisible());
    send(midi(127));
    EXPECT_EQ(learned.count(), 0);

    question.close();
    button->startLearning({CControlMessage::Midi});
    EXPECT_TRUE(waitingDialog()->isVisible());
    send(midi(127));
    EXPECT_EQ(learned.count(), 1);
}

TEST_F(QRemoteItemTest, AToolWindowHasTheKeyboardAgainAfterwards)
{
    QWidget mainWindow;
    mainWindow.show();
    QDialog toolWindow(&mainWindow, Qt::Tool);
    toolWindow.show();
    const auto becomesActive = [](const QWidget& window) {
        return QTest::qWaitFor([&] { return QApplication::activeWindow() == &window; });
    };
    toolWindow.activateWindow();
    ASSERT_TRUE(becomesActive(toolWindow));
    const auto button = makeButton();
    button->startLearning({CControlMessage::Midi});
    // The dialog has to be active first, or there would be no change of windows to recover from.
    ASSERT_TRUE(becomesActive(*waitingDialog()));
    send(midi(127));
    mainWindow.activateWindow(); // as a window manager does
    ASSERT_TRUE(becomesActive(mainWindow));
    // Nothing here activates the tool window again; it has to get the keyboard back by itself
    // after the main window was given it.
    EXPECT_TRUE(becomesActive(toolWindow));
}

TEST_F(QRemoteItemTest, LearnsOnWhileAnotherControlGoes)
{
    auto other = makeButton("Next");
    const auto button = makeButton();
    button->startLearning({CControlMessage::Midi});
    // The end of a control that isn't learning must leave the learning of the others alone.
    other.reset();
    EXPECT_TRUE(waitingDialog() && waitingDialog()->isVisible());
    QSignalSpy learned(button.get(), &QRemoteTButton::OnRecordedMessage);
    send(midi(1));
    EXPECT_EQ(learned.count(), 1);
}

TEST_F(QRemoteItemTest, EndsLearningWithTheLearner)
{
    // A second button stays alive, so learning has to end with its learner and not with the last
    // button.
    const auto other = makeButton("Next");
    auto button = makeButton();
    button->startLearning({CControlMessage::Midi});
    button.reset();
    EXPECT_FALSE(theApp()->isLearning());
    EXPECT_FALSE(waitingDialog()->isVisible());
}

} // namespace
