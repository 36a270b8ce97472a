/*
 * Checks where a key press ends up: in a widget that takes typing, a menu or dialog, a control
 * that learns, or the show. The fixture installs two event filters on the application, and the
 * tests send key events to native windows, so that focus and popup handling are Qt's own. What
 * reaches the show arrives as the application's remoteMsgReceived signal, whose key texts are
 * collected in one string. Most tests compare that string with what the widgets got. Some set time
 * stamps, scan codes or texts by hand, because repeats, held keys and letter case are told apart
 * by them.
 */
#include "app/input/KeyPressEater.h"

#include "scenebuilder/QView2D.h"
#include "support/HeldKeyFilter.h"
#include "support/dialogs/BusyDialog.h"
#include "tests/window/WindowTest.h"
#include "views/live/QViewUser.h"
#include "widgets/basic/QAnimateTabWidget.h"
#include "widgets/faders/FaderFace.h"
#include "widgets/faders/QControlChannel.h"
#include "widgets/remote/QRemoteTButton.h"
#include "window/QDialogDmxOut.h"

#include <QDialogButtonBox>
#include <QLineEdit>
#include <QListWidget>
#include <QMenu>
#include <QMessageBox>
#include <QPointer>
#include <QPushButton>
#include <QSignalSpy>
#include <QSlider>
#include <QThread>
#include <QTimeEdit>
#include <QTimer>
#include <QWindow>

#include <atomic>

namespace {

// Keys come as the window system sends them: to a window, which hands them to the widget with the focus.
class KeyPressEaterTest : public WindowTest
{
protected:
    KeyPressEaterTest()
    {
        openWindow();
        theApp()->installEventFilter(&filter);
        // Qt asks the filter installed last first, so heldKeys sees an event before filter does,
        // and what it swallows never gets to filter.
        theApp()->installEventFilter(&heldKeys);
        QObject::connect(theApp(), &ORV::remoteMsgReceived, window.get(),
                         [this](const CControlMessage& message) { played += message.keyText(); });
    }
    // Learning is a state of the application, so it is ended here in case a test leaves it on; the
    // next test would otherwise start with its keys being waited for.
    ~KeyPressEaterTest() override { theApp()->setLearning({}); }

    // windowHandle() is null until the native window exists, so whatever is passed here must have
    // been shown before.
    static void press(const QWidget& inWindow, Qt::Key key) { QTest::keyClick(inWindow.window()->windowHandle(), key); }

    KeyPressEater filter;
    // Both filters are members, so they are destroyed before the base class part; a QObject that
    // is destroyed drops out of the event filters by itself.
    HeldKeyFilter heldKeys;
    // What the main window made of the keys.
    QString played;
};

TEST_F(KeyPressEaterTest, KeysPlayTheShowUnlessSomebodyTypes)
{
    QWidget form;
    QLineEdit line(&form);
    QTimeEdit time(QTime(0, 0), &form);
    time.setDisplayFormat("HH:mm");
    QPushButton button(&form);
    form.show();

    line.setFocus();
    press(form, Qt::Key_7);
    time.setFocus();
    // With the hour section selected, 1 and 8 are typed one after the other into the hours, which
    // gives 18:00.
    time.setSelectedSection(QDateTimeEdit::HourSection);
    press(form, Qt::Key_1);
    press(form, Qt::Key_8);
    EXPECT_EQ(line.text(), "7");
    EXPECT_EQ(time.time(), QTime(18, 0));
    EXPECT_EQ(played, "");

    button.setFocus();
    // Shift alone must add nothing, so the text afterwards is exactly "7".
    press(form, Qt::Key_Shift);
    press(form, Qt::Key_7);
    EXPECT_EQ(played, "7");
}

// Behind an input method, keys have no time.
TEST_F(KeyPressEaterTest, AKeyPlaysAfterANameThatEndsWithIt)
{
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    QLineEdit name;
    name.show();
    name.setFocus();
    // Four events, all with time stamp 0: press and release in the name, then press and release in
    // the main window. The second press has the same time as the release before it, which is also
    // how a repeat looks, and must still play.
    for (const QWidget* where : {static_cast<QWidget*>(&name), static_cast<QWidget*>(window.get())})
        for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent event(type, Qt::Key_B, Qt::NoModifier, "b");
            QApplication::sendEvent(where->windowHandle(), &event);
        }
    EXPECT_EQ(name.text(), "b");
    EXPECT_EQ(played, "b");
}

TEST_F(KeyPressEaterTest, MenusPickersAndDialogsKeepTheirKeys)
{
    // The popups, dialogs and the list below each get keys that Qt has a use for. One look at the
    // played text at the end covers them all, since it is never cleared in between.
    QMenu menu;
    menu.addAction("Entry");
    menu.popup(QPoint());
    press(menu, Qt::Key_Escape);
    EXPECT_FALSE(menu.isVisible());

    QWidget picker(window.get(), Qt::Popup);
    picker.show();
    menu.popup(QPoint());
    menu.setActiveAction(menu.actions().first());
    QSignalSpy chosen(&menu, &QMenu::triggered);
    // The key goes to the picker's window, but the menu was opened last and is the topmost popup,
    // so Qt hands it Return and its active entry is triggered.
    press(picker, Qt::Key_Return);
    EXPECT_EQ(chosen.count(), 1);
    // The menu has closed with its choice, so the picker is the topmost popup again and Escape is
    // its own.
    press(picker, Qt::Key_Escape);
    EXPECT_FALSE(picker.isVisible());

    // Like the scene builder's colours.
    QDialog colors(window.get(), Qt::Popup);
    QDialogButtonBox choice(QDialogButtonBox::Ok, &colors);
    QObject::connect(&choice, &QDialogButtonBox::accepted, &colors, &QDialog::accept);
    QWidget swatch(&colors);
    colors.show();
    // The focus is on a plain widget and not on the OK button, so Return has to travel up to the
    // dialog, which then clicks its default button.
    swatch.setFocus();
    press(colors, Qt::Key_Return);
    EXPECT_EQ(colors.result(), QDialog::Accepted);

    QDialog output(window.get());
    output.show();
    press(output, Qt::Key_Escape);
    EXPECT_FALSE(output.isVisible());

    QDialog dialog(window.get());
    QDialogButtonBox buttons(QDialogButtonBox::Ok, &dialog);
    QObject::connect(&buttons, &QDialogButtonBox::accepted, &dialog, &QDialog::accept);
    dialog.open();
    press(dialog, Qt::Key_Return);
    EXPECT_EQ(dialog.result(), QDialog::Accepted);

    QListWidget list;
    list.addItem("100%");
    list.show();
    auto* slider = new QSlider(list.viewport());
    list.setIndexWidget(list.model()->index(0, 0), slider);
    // The slider sits inside a list entry and has the focus itself, so this Return starts at a
    // child of the list's viewport and not at the list.
    slider->setFocus();
    press(list, Qt::Key_Return);
    EXPECT_EQ(played, "");
}

// X sends a held key again and again, as a release and a press of the same moment.
TEST_F(KeyPressEaterTest, AHeldKeyIsPressedOnce)
{
    // Time stamps are set by hand because they are what distinguishes a repeat from a new press.
    const auto send = [this](QEvent::Type type, ulong timestamp) {
        QKeyEvent event(type, Qt::Key_B, Qt::NoModifier, "b");
        event.setTimestamp(timestamp);
        QApplication::sendEvent(window->windowHandle(), &event);
    };
    send(QEvent::KeyPress, 1000);
    // Gives five pairs, at 1500, 1540, 1580, 1620 and 1660. Release and press of a pair share
    // their time, so together with the press at 1000 there are six presses, which count as one.
    for (ulong repeat = 1500; repeat < 1700; repeat += 40) {
        send(QEvent::KeyRelease, repeat);
        send(QEvent::KeyPress, repeat);
    }
    EXPECT_EQ(played, "b");
    send(QEvent::KeyRelease, 2000);
    // Five milliseconds lie between this press and the release, so it is a new one and plays a
    // second "b".
    send(QEvent::KeyPress, 2005);
    EXPECT_EQ(played, "bb");
}

TEST_F(KeyPressEaterTest, AKeyThatClosesADialogPlaysNothingBehindIt)
{
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    const auto send = [](const QWidget& inWindow, QEvent::Type type, ulong timestamp) {
        QKeyEvent event(type, Qt::Key_Space, Qt::NoModifier, " ");
        event.setTimestamp(timestamp);
        QApplication::sendEvent(inWindow.windowHandle(), &event);
    };
    QDialog dialog(window.get());
    QPushButton button("OK", &dialog);
    QObject::connect(&button, &QPushButton::clicked, &dialog, &QDialog::accept);
    dialog.open();
    button.setFocus();
    send(dialog, QEvent::KeyPress, 1000);
    // A push button is clicked when Space is released, so the dialog closes here, while the key
    // may still be held as far as the repeats tell.
    send(dialog, QEvent::KeyRelease, 1500);
    EXPECT_FALSE(dialog.isVisible());
    // Same time as the release that closed the dialog: the key is still down and its repeat now
    // lands in the main window. The pair at 1540 is another repeat, so nothing may play until the
    // key comes again at 2000.
    send(*window, QEvent::KeyPress, 1500);
    send(*window, QEvent::KeyRelease, 1540);
    send(*window, QEvent::KeyPress, 1540);
    send(*window, QEvent::KeyRelease, 1560);
    EXPECT_EQ(played, "");
    send(*window, QEvent::KeyPress, 2000);
    EXPECT_EQ(played, " ");
}

// Some of the repeats are marked as such, others aren't.
TEST_F(KeyPressEaterTest, APageKeyIsOneSceneInEveryWindow)
{
    CORVShow& show = *theApp()->currentShow();
    // The test goes as far as scene 4 and would go further if a key counted twice, so there must
    // be scenes enough for a wrong step to show.
    while (show.GetNumberofScene(true) < 9)
        show.InsertScene();
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    show.SetCurrentScene(show.GetScene(0));
    ulong time = 1000;
    // One press, four repeats 40 ms apart and a last release. The clock moves on by 5 * 40 + 5 =
    // 205 ms a call, and the final 5 ms keep the next press from sharing the time of this release.
    const auto pressAndHold = [&time](const QWidget& where, Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
        const auto send = [&](QEvent::Type type, bool isMarked) {
            QKeyEvent event(type, key, modifiers, {}, isMarked);
            event.setTimestamp(time);
            QApplication::sendEvent(where.windowHandle(), &event);
        };
        send(QEvent::KeyPress, false);
        for (const bool isMarked : {false, true, true, false}) {
            time += 40;
            send(QEvent::KeyRelease, isMarked);
            send(QEvent::KeyPress, isMarked);
        }
        time += 40;
        send(QEvent::KeyRelease, false);
        time += 5;
    };
    pressAndHold(*window, Qt::Key_PageUp);
    pressAndHold(*window, Qt::Key_PageUp);
    // Two held keys from scene 0 lead to scene 2; each of the two other windows then adds one, up
    // to 4.
    int scene = 2;
    for (QWidget* other : QList<QWidget*>{window->findChild<QView2D*>(), window->findChild<QDialogDmxOut*>()}) {
        // Shown first, as the key is sent to the window's own handle, which doesn't exist before.
        other->show();
        pressAndHold(*other, Qt::Key_PageUp);
        ++scene;
        EXPECT_TRUE(QTest::qWaitFor([&] { return show.GetCurrentScene() == show.GetScene(scene); }, 5000));
    }
    pressAndHold(*window, Qt::Key_PageUp, Qt::KeypadModifier); // 9 without Num Lock
    pressAndHold(*window, Qt::Key_PageUp, Qt::ControlModifier);
    // Of a shortcut with Super, the desktop leaves the end to the program.
    QTest::keyRelease(window->windowHandle(), Qt::Key_PageUp);
    // The keypad key, the one with Ctrl and the lone release must not have moved anything, so one
    // step back from scene 4 is scene 3. Had one of them counted, this would end elsewhere.
    pressAndHold(*window, Qt::Key_PageDown);
    EXPECT_TRUE(QTest::qWaitFor([&] { return show.GetCurrentScene() == show.GetScene(scene - 1); }, 5000));
}

TEST_F(KeyPressEaterTest, ALettersCaseComesFromShiftAlone)
{
    // Key, modifiers and text are given separately, so that the text can contradict Shift as it
    // does with Caps Lock.
    const auto type = [this](Qt::Key key, Qt::KeyboardModifiers modifiers, const char* text) {
        for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent event(type, key, modifiers, text);
            QApplication::sendEvent(window->windowHandle(), &event);
        }
    };
    type(Qt::Key_K, Qt::NoModifier, "K"); // with Caps Lock
    type(Qt::Key_L, Qt::ShiftModifier, "l");
    type(Qt::Key_M, Qt::ShiftModifier, "M");
    type(Qt::Key_7, Qt::NoModifier, "7");
    // With Alt, Ctrl or Meta a letter is a shortcut and no key of the show, so three times N adds
    // nothing.
    for (const auto modifier : {Qt::AltModifier, Qt::ControlModifier, Qt::MetaModifier})
        type(Qt::Key_N, modifier, "n");
    EXPECT_EQ(played, "kLM7");

    // In a show that was made with Caps Lock on.
    CControlMessage capital;
    capital.setKeyboard("O", 0);
    // Once a scene has the capital as its key, the same event that gave a small letter for K has
    // to play "O" unchanged.
    theApp()->currentShow()->GetScenes().first()->SetKeyShortcut(capital);
    type(Qt::Key_O, Qt::NoModifier, "O");
    EXPECT_EQ(played, "kLM7O");

    // "Next" keeps its own in the settings.
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    QRemoteTButton& next = *window->findChild<QViewUser*>()->findChildren<QRemoteTButton*>().last();
    capital.setKeyboard("P", 0);
    next.startLearning({CControlMessage::Keyboard});
    // The button learns "P" from this signal, and the fixture hears the same signal. So one "P"
    // comes from here and one from the key typed below, which makes "OPP".
    emit theApp()->remoteMsgReceived(capital);
    type(Qt::Key_P, Qt::NoModifier, "P");
    EXPECT_EQ(played, "kLM7OPP");
}

TEST_F(KeyPressEaterTest, ScenesObeyWhileAFileIsSaved)
{
    // Gives a channel a key of its own, to compare with K, which belongs to no channel here.
    theApp()->currentShow()->GetPatchChannel(0)->keyShortcut.setKeyboard("c", 0);
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    BusyDialog dialog("Saving file ...", window.get());
    std::atomic<bool> isPlayed{false};
    // Fires once the dialog processes events, so the keys come while the work is still going on.
    QTimer::singleShot(0, &dialog, [&] {
        press(dialog, Qt::Key_C); // takes no mouse away from the dialog
        EXPECT_EQ(QApplication::overrideCursor(), nullptr);
        press(dialog, Qt::Key_K);
        isPlayed = true;
    });
    // The work waits for the keys, so the dialog can't close before they were sent. The timer can
    // only fire if events are handled meanwhile, which is why the flag is atomic.
    dialog.run([&isPlayed] {
        while (!isPlayed)
            QThread::msleep(1);
    });
    EXPECT_EQ(played, "k");
}

// In the dark, a letter is the key of a scene, not that of a button in a question that nobody has seen.
TEST_F(KeyPressEaterTest, AQuestionLeavesTheShowItsKeysInLive)
{
    const struct
    {
        ViewTab tab;
        Qt::Key key;
        Qt::KeyboardModifiers modifiers;
        // NoButton stands for a question that stays open.
        QMessageBox::StandardButton answer;
        QString played;
    } cases[] = {{LiveTab, Qt::Key_N, {}, QMessageBox::NoButton, "n"},
                 {LiveTab, Qt::Key_7, Qt::KeypadModifier, QMessageBox::NoButton, "7"},
                 {LiveTab, Qt::Key_N, Qt::AltModifier, QMessageBox::No, ""},
                 {LiveTab, Qt::Key_Return, {}, QMessageBox::Cancel, ""},
                 {LiveTab, Qt::Key_Space, {}, QMessageBox::Cancel, ""},
                 {LiveTab, Qt::Key_Escape, {}, QMessageBox::Cancel, ""},
                 {EditorTab, Qt::Key_N, {}, QMessageBox::No, ""}};
    for (const auto& each : cases) {
        SCOPED_TRACE(testing::Message() << "tab " << each.tab << ", key " << each.key);
        window->findChild<QTabWidget*>()->setCurrentIndex(each.tab);
        played.clear();
        QMessageBox question(QMessageBox::Warning, "", "Save?", QMessageBox::No | QMessageBox::Cancel, window.get());
        // The text is set by hand so that N is the button's mnemonic whatever the language or
        // style makes of the standard one.
        question.button(QMessageBox::No)->setText("&No");
        // The default button also gets the focus, so Return and Space both mean Cancel, as does
        // Escape, which looks for the button with the cancel role.
        question.setDefaultButton(QMessageBox::Cancel);
        question.open();
        QTest::keyClick(question.windowHandle(), each.key, each.modifiers);
        const bool isAnswered = each.answer != QMessageBox::NoButton;
        // A button pressed by key clicks a little later, so an answered question is waited for
        // until it is gone; an unanswered one has to be visible. clickedButton() is then null, for
        // which standardButton() gives NoButton.
        EXPECT_TRUE(QTest::qWaitFor([&] { return question.isVisible() != isAnswered; }, 30000));
        EXPECT_EQ(question.standardButton(question.clickedButton()), each.answer);
        EXPECT_EQ(played, each.played);
    }
}

// Somebody may be about to press the key that a control learns.
TEST_F(KeyPressEaterTest, ALetterThatIsWaitedForAnswersNoQuestion)
{
    window->findChild<QRemoteTButton*>()->startLearning({CControlMessage::Keyboard});
    QMessageBox question(QMessageBox::Warning, "", "Save?", QMessageBox::No | QMessageBox::Cancel, window.get());
    question.button(QMessageBox::No)->setText("&No");
    question.setModal(true);
    question.show();
    // The question has ended the learning by appearing. N still goes to the show and not to the
    // "No" button, because it may have been meant for the control.
    EXPECT_FALSE(theApp()->isLearning());
    press(question, Qt::Key_N);
    QTest::qWait(300); // a button that a key presses stays down for a moment
    EXPECT_TRUE(question.isVisible());
    EXPECT_EQ(played, "n");
}

TEST_F(KeyPressEaterTest, ADialogWithAListKeepsItsLetters)
{
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    QDialog files(window.get());
    QListWidget list(&files);
    list.addItems({"ballet", "gala"});
    files.open();
    list.setFocus();
    press(files, Qt::Key_G);
    // The list searches for an entry by its first letter: G moves from "ballet" to "gala" in row
    // 1.
    EXPECT_EQ(list.currentRow(), 1);
    EXPECT_EQ(played, "");
}

TEST_F(KeyPressEaterTest, CtrlASelectsAWholeList)
{
    QListWidget list;
    // A QListWidget allows a single selection by default, and selecting all does nothing then.
    list.setSelectionMode(QAbstractItemView::ExtendedSelection);
    list.addItems({"Intro", "Song", "Outro"});
    list.show();
    QTest::keyClick(list.windowHandle(), Qt::Key_A, Qt::ControlModifier);
    EXPECT_EQ(list.selectedItems().size(), 3);
}

TEST_F(KeyPressEaterTest, AHeldDigitEndsWhenShiftCameInBetween)
{
    theApp()->currentShow()->GetPatchChannel(0)->keyShortcut.setKeyboard("1", 0);
    const auto send = [this](QEvent::Type type, Qt::Key key, const char* text) {
        // Press and release name different keys, 1 and the exclamation mark, and carry different
        // texts. The scan code is what they have in common, and it has to be enough to end the
        // held key.
        constexpr quint32 kScanCode = 10;
        QKeyEvent event(type, key, Qt::NoModifier, kScanCode, 0, 0, text);
        QApplication::sendEvent(window->windowHandle(), &event);
    };
    send(QEvent::KeyPress, Qt::Key_1, "1");
    EXPECT_NE(QApplication::overrideCursor(), nullptr);
    send(QEvent::KeyRelease, Qt::Key_Exclam, "!");
    EXPECT_TRUE(QTest::qWaitFor([] { return !QApplication::overrideCursor(); }, 30000));
}

TEST_F(KeyPressEaterTest, WhileAControlLearnsAKeyEveryOneIsItsOwn)
{
    QLineEdit line;
    line.show();
    line.setFocus();
    // Waiting for MIDI leaves the keyboard alone, so the line gets its "j"; waiting for a key
    // takes "k" away from the same line although it has the focus.
    theApp()->setLearning({CControlMessage::Midi});
    press(line, Qt::Key_J);
    EXPECT_EQ(line.text(), "j");
    line.clear();
    theApp()->setLearning({CControlMessage::Keyboard});
    press(line, Qt::Key_K);
    EXPECT_EQ(played, "k");
    EXPECT_EQ(line.text(), "");
}

TEST_F(KeyPressEaterTest, EscapeEndsTheWaitingForACommandAndThenTheTypingOfALevel)
{
    window->findChild<QAnimateTabWidget*>()->setCurrentIndex(EditorTab);
    window->findChild<QRemoteTButton*>()->startLearning({CControlMessage::Midi});
    window->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(window.get(), 30000));
    QTest::mouseDClick(window->findChild<QControlChannel*>(), Qt::LeftButton, {}, FaderFace::kValueBox.center());
    // A QPointer turns null when the editor is destroyed, so it tells whether the level is still
    // being typed without touching a deleted widget.
    const QPointer<QLineEdit> level = window->findChild<QLineEdit*>("faderEditor");
    ASSERT_TRUE(level);

    press(*window, Qt::Key_Escape);
    EXPECT_FALSE(theApp()->isLearning());
    EXPECT_TRUE(level);
    // The first Escape was used up by the learning. Only this one reaches the editor, which may be
    // deleted later from the event loop, hence the wait.
    press(*window, Qt::Key_Escape);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !level; }, 30000));
}

TEST_F(KeyPressEaterTest, OnlyEnterSpaceAndEscapeAbortTheWaitingForACommand)
{
    QRemoteTButton& next = *window->findChild<QViewUser*>()->findChildren<QRemoteTButton*>().last();
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Space, Qt::Key_Escape}) {
        next.startLearning({CControlMessage::Keyboard});
        // While a key is learned, a modal widget is open and gets the keys.
        press(*QApplication::activeModalWidget(), key);
        EXPECT_FALSE(theApp()->isLearning()) << key;
    }
    next.startLearning({CControlMessage::Keyboard});
    window->activateWindow(); // it can be used meanwhile
    ASSERT_TRUE(QTest::qWaitForWindowActive(window.get(), 30000));
    press(*window, Qt::Key_Escape);
    EXPECT_FALSE(theApp()->isLearning());
    // Four aborts, by three keys in the modal widget and by Escape in the main window, have left
    // nothing learned.
    EXPECT_EQ(next.learnedKey(), "");

    next.startLearning({CControlMessage::Keyboard});
    // Delete has a text, a control character, and can be learned like a letter. From here on, this
    // event hides the helper of the same name.
    QKeyEvent press(QEvent::KeyPress, Qt::Key_Delete, Qt::NoModifier, "\x7F");
    QApplication::sendEvent(QApplication::activeModalWidget()->windowHandle(), &press);
    EXPECT_EQ(next.learnedKey(), "\x7F");
}

} // namespace
