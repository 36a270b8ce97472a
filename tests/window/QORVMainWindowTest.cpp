/*
 * Opens the main window on a real show, feeds it keys, mouse movements, touches and MIDI messages,
 * and reads the effect from the show's steps and output levels or from the widgets. Keys and
 * movements enter through send() and moveMouse(), MIDI through theApp()->eRemoteMsgReceived();
 * theApp()->processTask() then stands for a tick that works them off. The current tab matters
 * throughout, as it sets the show's mode: movements are recorded into steps in the Setup and
 * Editor tabs, while the Live tab plays and records nothing. After a change made directly in the
 * show, refreshChannels() or refreshView() brings the window up to date.
 */
#include "Core/show/CORVShow.h"
#include "app/UserOptions.h"
#include "scenebuilder/QView2D.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/window/RandomUser.h"
#include "tests/window/WindowTest.h"
#include "views/channels/QViewChannel.h"
#include "views/editor/QViewEditor.h"
#include "views/live/QViewUser.h"
#include "widgets/faders/QControlChannel.h"
#include "widgets/pickers/QControlPanTilt.h"
#include "widgets/remote/QRemoteTButton.h"

#include <QMenuBar>
#include <QSettings>
#include <QSplitter>
#include <QTreeView>
#include <QUndoStack>

namespace {

class QORVMainWindowTest : public WindowTest
{
protected:
    // Calls the window's handlers directly, so neither the focus nor the active window decides who
    // gets the key. The event carries no modifiers.
    void send(QEvent::Type type, int key, const char* text) const
    {
        QKeyEvent event(type, key, Qt::NoModifier, text);
        type == QEvent::KeyPress ? window->onKeyPressed(&event) : window->onKeyReleased(&event);
    }
    // Only the global position is filled in; the local one stays at zero. The real cursor doesn't
    // move, so QCursor::pos() gives the same place before and after.
    void moveMouse(const QPoint& position) const
    {
        QMouseEvent move(QEvent::MouseMove, {}, position, Qt::NoButton, Qt::NoButton, Qt::NoModifier);
        QApplication::sendEvent(window.get(), &move);
    }
    // Both texts have to match exactly. Null comes back if there is no such entry, and the callers
    // use the result without asking.
    QAction* entry(const QString& menu, const QString& text) const
    {
        for (QAction* top : window->menuBar()->actions()) {
            if (top->text() != menu) continue;
            for (QAction* action : top->menu()->actions())
                if (action->text() == text) return action;
        }
        return nullptr;
    }
};

TEST_F(QORVMainWindowTest, FirstStartAndCloseWriteTheDefaults)
{
    openWindow();
    EXPECT_TRUE(window->close());
    // Opened only after the window was closed, since closing writes some of the values. They are
    // compared as text, which is how an ini file keeps them.
    const QSettings settings(path("_global.ini"), QSettings::IniFormat);
    const std::pair<const char*, QString> expected[] = {
        {"DisplayDmxMode", "1"},       {"LTP", "true"},          {"HTP", "true"},
        {"ColorFader", "true"},        {"StaticFader", "false"}, {"KeyboardPriority", "0"},
        {"StartWithLastShow", "false"}};
    for (const auto& [key, value] : expected)
        EXPECT_EQ(settings.value(key).toString(), value) << key;
    EXPECT_EQ(settings.value("Main/geometry").toByteArray(), QByteArray("\x41\x28\x28\x28"));
}

// It would take the keyboard from the choice of the interface, which is open meanwhile.
TEST_F(QORVMainWindowTest, NoOtherWindowIsSeenWhileItIsMade)
{
    class WindowCounter : public QObject
    {
    public:
        bool eventFilter(QObject* object, QEvent* event) override
        {
            // A filter on the application sees the events of all objects in this thread.
            // isWindowType() is true for a QWindow and not for a QWidget, so a window is counted
            // once and its child widgets not at all. Returning false lets the event go on.
            if (event->type() == QEvent::Show && object->isWindowType()) ++shown;
            return false;
        }
        int shown = 0;
    } windows;
    qApp->installEventFilter(&windows);
    openWindow();
    EXPECT_EQ(windows.shown, 1);
}

TEST_F(QORVMainWindowTest, TabsAreTheModesOfTheShow)
{
    openWindow();
    auto* tabs = window->findChild<QTabWidget*>();
    struct Case
    {
        int tab;
        bool plays;
    };
    // The Editor tab comes before and after the Live tab, so one change has to start the playing
    // and the next has to end it.
    for (const Case& c : {Case{EditorTab, false}, Case{LiveTab, true}, Case{EditorTab, false}, Case{SetupTab, false}}) {
        tabs->setCurrentIndex(c.tab);
        EXPECT_EQ(theApp()->currentShow()->GetMode(), c.tab);
        EXPECT_EQ(theApp()->currentShow()->IsPlaying(), c.plays);
        window->refreshAll();
        EXPECT_EQ(theApp()->currentShow()->IsPlaying(), c.plays) << "while the last tab slides out";
    }
}

TEST_F(QORVMainWindowTest, ASmallScreenShowsWholeFadersUntilTheSplitterIsMoved)
{
    openWindow();
    window->resize(1280, 690);
    window->findChild<QTabWidget*>()->setCurrentIndex(EditorTab);
    const auto* faders = window->findChild<QViewChannel*>();
    EXPECT_GE(faders->height(), 280);

    auto* splitter = window->findChild<QSplitter*>();
    // Emitting the signal stands for a drag by the user. The window remembers the 500 and applies
    // it at the next resize, which leaves less than 200 of the 700 for the faders.
    emit splitter->splitterMoved(500, 1);
    window->resize(1280, 700);
    EXPECT_LT(faders->height(), 200);
}

TEST_F(QORVMainWindowTest, EachTabHasItsOwnSplitterPosition)
{
    openWindow();
    auto* tabs = window->findChild<QTabWidget*>();
    auto* splitter = window->findChild<QSplitter*>();
    tabs->setCurrentIndex(EditorTab);
    emit splitter->splitterMoved(512, 1);
    // The Editor tab comes last, so its position has to outlive two other tabs with positions of
    // their own. The 512 comes back as 510.
    for (const auto& [tab, height] : {std::pair(SetupTab, 650), {LiveTab, 400}, {EditorTab, 510}}) {
        tabs->setCurrentIndex(tab);
        EXPECT_EQ(splitter->sizes().first(), height);
    }
}

TEST_F(QORVMainWindowTest, NothingIsDraggedAway)
{
    QORVGlobalIni().setValue("Main/geometry", QByteArray(4, '\0'));
    openWindow();
    auto* splitter = window->findChild<QSplitter*>();
    const auto bothAreInSight = [splitter] {
        return splitter->sizes().first() > 200 && splitter->sizes().last() > 100;
    };
    EXPECT_TRUE(bothAreInSight());
    // The two ends of the splitter, each of which would push one part out of sight. The resize by
    // a single pixel makes the window lay out its parts again.
    for (const int position : {0, splitter->height()}) {
        emit splitter->splitterMoved(position, 1);
        window->resize(window->size() - QSize(0, 1));
        EXPECT_TRUE(bothAreInSight()) << position;
    }
}

TEST_F(QORVMainWindowTest, PageKeysChangeTheSceneAfterAFaderWasMoved)
{
    openWindow();
    CORVShow& show = *theApp()->currentShow();
    // Three scenes are needed, as the two keys below lead from the first to the third.
    while (show.GetNumberofScene(true) < 3)
        show.InsertScene();
    show.SetCurrentScene(show.GetScene(0));
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    auto* fader = window->findChild<QControlChannel*>();
    fader->setFocus();
    // The release alone changes the scene. The focus is on a fader the first time and on the live
    // view the second, and each time it must be exactly one scene further.
    send(QEvent::KeyRelease, Qt::Key_PageUp, "");
    EXPECT_EQ(show.GetCurrentScene(), show.GetScene(1));
    window->findChild<QViewUser*>()->setFocus();
    send(QEvent::KeyRelease, Qt::Key_PageUp, "");
    EXPECT_EQ(show.GetCurrentScene(), show.GetScene(2)) << "once for each key";
}

// Another tab would end the show.
TEST_F(QORVMainWindowTest, NoKeyLeavesTheLiveTab)
{
    openWindow();
    window->activateWindow();
    // Without an active window QApplication::focusWidget() is null, and the keys below would have
    // no receiver.
    ASSERT_TRUE(QTest::qWaitForWindowActive(window.get()));
    CORVShow& show = *theApp()->currentShow();
    show.SetOutMode(show.GetPatchChannel(0), CPatchChannel::FixedLevel);
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    // The channel's mode was changed in the show, so the window has to catch up before a fader is
    // looked for.
    window->refreshChannels();
    auto* fader = window->findChild<QControlChannel*>();

    struct Press
    {
        Qt::Key key;
        Qt::KeyboardModifiers modifiers;
    };
    // Three ways to finish typing a level. Each closes the field that the double click opened, and
    // the focus has to return to the fader instead of wandering on to the tabs.
    for (const Press& end :
         {Press{Qt::Key_Return, {}}, Press{Qt::Key_Tab, {}}, Press{Qt::Key_Backtab, Qt::ShiftModifier}}) {
        QTest::mouseDClick(fader, Qt::LeftButton, {}, FaderFace::kValueBox.center());
        QTest::keyClicks(QApplication::focusWidget(), "100");
        QTest::keyClick(QApplication::focusWidget(), end.key, end.modifiers);
        EXPECT_EQ(QApplication::focusWidget(), fader) << end.key;
    }

    // The keys go to whatever has the focus by then, so their order matters. Ctrl+Tab turns the
    // pages of a QTabWidget, and Left does so while its tab bar has the focus; Shift+Tab could
    // lead there, which is why Left comes a second time.
    const Press presses[] = {{Qt::Key_Left, {}},
                             {Qt::Key_Tab, Qt::ControlModifier},
                             {Qt::Key_Backtab, Qt::ControlModifier | Qt::ShiftModifier},
                             {Qt::Key_Backtab, Qt::ShiftModifier},
                             {Qt::Key_Left, {}}};
    for (QWidget* start : {static_cast<QWidget*>(fader), static_cast<QWidget*>(window->findChild<QViewUser*>())}) {
        start->setFocus();
        for (const Press& press : presses) {
            QTest::keyClick(QApplication::focusWidget(), press.key, press.modifiers);
            EXPECT_EQ(window->currentTab(), LiveTab) << press.key;
        }
    }
}

TEST_F(QORVMainWindowTest, TheEditorFollowsALearnedNext)
{
    openWindow();
    CORVShow& show = *theApp()->currentShow();
    // The first scene has a step from the start and gets a second one, while the inserted scene
    // has only the step added here. So the number of rows, 2 or 1, tells which scene the editor
    // shows.
    ShowBuilder::addStep(show.GetScene(0), 0, 10);
    ShowBuilder::addStep(show.InsertScene(), 0, 10);
    show.SetCurrentScene(show.GetScene(0));
    window->findChild<QTabWidget*>()->setCurrentIndex(EditorTab);
    const auto* steps = window->findChild<QViewEditor*>()->findChildren<QTreeView*>().last();
    ASSERT_EQ(steps->model()->rowCount(), 2);
    // The last of these buttons is Next. Clicking it changes the scene without any help from the
    // editor, whose list has to follow.
    window->findChild<QViewUser*>()->findChildren<QRemoteTButton*>().last()->click();
    EXPECT_EQ(show.GetCurrentScene(), show.GetScene(1));
    EXPECT_EQ(steps->model()->rowCount(), 1);
}

// A MIDI fader is recorded a moment after its last movement; the tab may have changed by then.
TEST_F(QORVMainWindowTest, AMovementBelongsToTheTabInWhichItWasMade)
{
    const auto library = ShowBuilder::dimmedRgb();
    openWindow();
    CORVShow& show = *theApp()->currentShow();
    CORVFixture* wash = ShowBuilder::patchFixture(show, library.get(), {1, 1});
    CPatchChannel* channel = wash->GetPatchChannel(1);
    channel->midiShortcut.setMidiBytes(0xB0, 7, 0);
    channel->outMode = CPatchChannel::FixedLevel;
    show.AddOutModeChannel(channel);
    auto* tabs = window->findChild<QTabWidget*>();
    // Moves the MIDI fader in one tab and changes to the other at once, before the movement would
    // be recorded by itself. The change of tab has to settle it according to the tab that is left.
    // Returns the level in the first selected step.
    const auto recorded = [&](int from, int to, int level) {
        tabs->setCurrentIndex(from);
        window->refreshChannels();
        CControlMessage message;
        message.setMidiBytes(0xB0, 7, level);
        theApp()->eRemoteMsgReceived(message);
        theApp()->processTask();
        tabs->setCurrentIndex(to);
        return int(show.GetSelectedSteps().first()->GetFixtureDmx(wash).GetOutputValue(1));
    };
    EXPECT_EQ(recorded(LiveTab, SetupTab, 127), 0) << "nothing of the playing show gets into its steps";
    // MIDI levels from 0 to 127 are spread over 0 to 255: 64 × 255 / 127 is 128.5, of which 128 is
    // kept, and 127 gives 255.
    EXPECT_EQ(recorded(EditorTab, LiveTab, 64), 128);
    EXPECT_EQ(recorded(SetupTab, EditorTab, 127), 255);
}

// It shows the lamp's colour, which the playing scene changes in each tick.
TEST_F(QORVMainWindowTest, AFaderIsClickedWhileTheTickRuns)
{
    openWindow();
    CORVShow& show = *theApp()->currentShow();
    CORVFixture* wash = ShowBuilder::patchFixture(show, show.Keep(ShowBuilder::dimmedRgb()), {1, 1});
    show.SetOutMode(wash->GetPatchChannel(1), CPatchChannel::FixedLevel);
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    window->refreshChannels();
    // The fixture starts at channel 1 of universe 1, so its channel with index 1 has the address
    // {2, 1}, which is read at the end. The fader with the same index belongs to it.
    QControlChannel& fader = *window->findChildren<QControlChannel*>().at(1);
    RandomUser user;
    for (int i = 0; i < 5; ++i)
        user.act([&fader] { click(fader, {16, 120}); });
    const QORVTimerLocker locker("AFaderIsClickedWhileTheTickRuns ");
    EXPECT_EQ(show.GetOutputValue({2, 1}), 50);
}

TEST_F(QORVMainWindowTest, AMovementBelongsToTheStepThatWasSelected)
{
    const auto library = ShowBuilder::dimmedRgb();
    openWindow();
    CORVShow& show = *theApp()->currentShow();
    CORVFixture* wash = ShowBuilder::patchFixture(show, library.get(), {1, 1});
    wash->GetPatchChannel(1)->midiShortcut.setMidiBytes(0xB0, 7, 0);
    CORVScene* scene = show.GetScene(0);
    // This makes two steps in the first scene and one in the second, so levels() returns three
    // numbers in that order.
    ShowBuilder::addStep(scene, 0, 10);
    ShowBuilder::addStep(show.InsertScene(), 0, 10);
    show.SetCurrentScene(scene);
    window->findChild<QTabWidget*>()->setCurrentIndex(EditorTab);
    window->refreshChannels();
    // The first list holds the scenes, the second the steps of the current scene.
    const auto lists = window->findChild<QViewEditor*>()->findChildren<QTreeView*>();
    const auto moveFader = [](int level) {
        CControlMessage message;
        message.setMidiBytes(0xB0, 7, level);
        theApp()->eRemoteMsgReceived(message);
        theApp()->processTask();
    };
    const auto select = [](QTreeView* list, int row) { list->setCurrentIndex(list->model()->index(row, 0)); };
    const auto levels = [&] {
        QList<int> levels;
        for (const CORVScene* each : show.GetScenes())
            for (const CORVStep* step : each->GetSteps())
                levels += step->GetFixtureDmx(wash).GetOutputValue(1);
        return levels;
    };
    // The movement is still waiting to be recorded when the next step is selected. It belongs to
    // the first step, so 255 has to be written there before the selection changes.
    moveFader(127);
    select(lists[1], 1);
    EXPECT_EQ(levels(), QList({255, 0, 0}));
    EXPECT_EQ(show.GetSelectedSteps(), QList({scene->GetStep(1)}));
    EXPECT_EQ(lists[1]->selectionModel()->selectedRows().value(0).row(), 1) << "the list shows the step that records";
    // Now the second step is selected and gets the 128, although a click on another scene follows
    // at once.
    moveFader(64);
    select(lists[0], 1);
    EXPECT_EQ(levels(), QList({255, 128, 0}));
    EXPECT_EQ(show.GetCurrentScene(), show.GetScene(1));
    EXPECT_EQ(lists[0]->selectionModel()->selectedRows().value(0).row(), 1);
    // Takes back only the last recording: the 128 goes, the 255 of the first step stays.
    theApp()->undoStack()->undo();
    EXPECT_EQ(levels(), QList({255, 0, 0}));
    show.SetCurrentScene(scene);
    window->refreshView();
    // Back in the first scene its first step is selected again, so 32 × 255 / 127, cut to 64,
    // replaces the 255 there before Next changes the scene.
    moveFader(32);
    window->findChild<QViewUser*>()->findChildren<QRemoteTButton*>().last()->click();
    EXPECT_EQ(show.GetCurrentScene(), show.GetScene(1));
    EXPECT_EQ(levels(), QList({64, 0, 0})) << "a learned Next";
}

TEST_F(QORVMainWindowTest, StartsWithTheLastShowPlaying)
{
    openWindow();
    window->openLastShow();
    EXPECT_EQ(window->currentTab(), SetupTab) << "there was none";

    // The answer has to be prepared before saveAs(), which waits for its dialog. Saving makes this
    // show the last one.
    expectFileDialog(path("last.kwm"));
    ASSERT_TRUE(window->document()->saveAs());
    window->openLastShow();
    EXPECT_EQ(window->currentTab(), LiveTab);
    EXPECT_TRUE(theApp()->currentShow()->IsPlaying());
    // A refresh after the change of tab mustn't end the playing.
    window->refreshAll();
    EXPECT_TRUE(theApp()->currentShow()->IsPlaying());
}

TEST_F(QORVMainWindowTest, MenusDoWhatTheySay)
{
    openWindow();
    entry("View", "Value -> %")->trigger();
    EXPECT_EQ(UserOptions::current().DisplayDmxMode, UserOptions::Percent);

    theApp()->currentShow()->SetNbUnivers(2);
    QMenu* channels = entry("User options", "All Channels")->menu();
    // The first entry makes all channels automatic, the second gives them a mode of their own.
    // Choosing what is already the case mustn't mark the show as changed.
    channels->actions().at(0)->trigger();
    EXPECT_FALSE(window->isWindowModified()) << "they were automatic before";
    channels->actions().at(1)->trigger();
    EXPECT_TRUE(window->isWindowModified());
    // Two universes of 512 channels each.
    EXPECT_EQ(theApp()->currentShow()->GetOutModeChannels().size(), 1024);
    channels->actions().at(0)->trigger();
    EXPECT_TRUE(theApp()->currentShow()->GetOutModeChannels().isEmpty());
}

// Ticks that come while the window is busy leave one refresh behind, not a queue of them.
TEST_F(QORVMainWindowTest, RefreshesOnceForManyTicks)
{
    openWindow();
    // Clears what opening the window has left in the queue, so that only refreshes caused by the
    // ticks below are counted.
    QCoreApplication::processEvents();
    int refreshes = 0;
    QObject::connect(window.get(), &QORVMainWindow::periodicUpdate, [&] { ++refreshes; });
    for (int i = 0; i < 10; ++i)
        window->processTask();
    QCoreApplication::processEvents();
    EXPECT_EQ(refreshes, 1);
}

TEST_F(QORVMainWindowTest, TheProgramEndsWithItsWindowAlsoWhileAControlLearns)
{
    openWindow();
    auto* button = window->findChild<QRemoteTButton*>();
    // Runs only once exec() is under way. Closing the window before that would come too early to
    // end the event loop.
    QTimer::singleShot(0, [&] {
        button->startLearning({CControlMessage::Midi});
        window->close();
    });
    constexpr int kPatience = 60000;
    // A program that doesn't end by itself fails here with 1 instead of hanging. The timer belongs
    // to the window and is dropped if that is destroyed first.
    QTimer::singleShot(kPatience, window.get(), [] { QCoreApplication::exit(1); });
    EXPECT_EQ(QApplication::exec(), 0);
    button->stopLearning();
}

TEST_F(QORVMainWindowTest, APadOpenedByAKeyRecordsWhatItChanges)
{
    const auto library = ShowBuilder::sixteenChannels();
    openWindow();
    window->findChild<QTabWidget*>()->setCurrentIndex(EditorTab);
    CORVShow& show = *theApp()->currentShow();
    CORVFixture* head = ShowBuilder::patchFixture(show, library.get(), {1, 1});
    head->SetShortcut("q");
    // Find() gives null as long as nothing was recorded for the fixture, which counts as 0. Each
    // round below must raise the level further, so the second can't pass with the result of the
    // first.
    const auto recordedPan = [&] {
        const CFixtureDmx* levels = show.GetScene(0)->GetSteps().first()->GetFixtureDmx().Find(head);
        return levels ? levels->GetOutputValue(0) : 0;
    };

    // Whatever is let go first, the key or the mouse button, and however soon the key is pressed again.
    for (const bool keyFirst : {true, false}) {
        const int before = recordedPan();
        send(QEvent::KeyPress, Qt::Key_Q, "q");
        const QList<QControlPanTilt*> pads = window->findChildren<QControlPanTilt*>();
        // The pad of the first round may still be among the children when the key is pressed
        // again, so the last one is taken.
        QControlPanTilt* pad = pads.last();
        QTest::mousePress(pad, Qt::LeftButton, {}, pad->rect().center());
        QTest::mouseMove(pad, pad->rect().center() + QPoint(60, 0));
        // With the key gone first, the mouse button is still down on the pad, and the movement has
        // to be recorded all the same.
        if (keyFirst) send(QEvent::KeyRelease, Qt::Key_Q, "q");
        QTest::mouseRelease(pad, Qt::LeftButton);
        if (!keyFirst) send(QEvent::KeyRelease, Qt::Key_Q, "q");
        EXPECT_GT(recordedPan(), before);
    }

    // Other keys have their own meaning meanwhile.
    QString played;
    QObject::connect(theApp(), &ORV::remoteMsgReceived, window.get(),
                     [&](const CControlMessage& message) { played += message.keyText(); });
    // Q opens the pad and is not passed on as a remote message; S is, even while the pad is open.
    // So only the s may arrive.
    send(QEvent::KeyPress, Qt::Key_Q, "q");
    send(QEvent::KeyPress, Qt::Key_S, "s");
    EXPECT_EQ(played, "s");
    send(QEvent::KeyRelease, Qt::Key_Q, "q");
    send(QEvent::KeyRelease, Qt::Key_S, "s");
}

// Text fields would get no key any more.
TEST_F(QORVMainWindowTest, GivesTheKeyboardBackWhenAPadsFixtureIsGone)
{
    const auto library = ShowBuilder::sixteenChannels();
    openWindow();
    CORVShow& show = *theApp()->currentShow();
    CORVFixture* head = ShowBuilder::patchFixture(show, library.get(), {1, 1});
    head->SetShortcut("q");
    send(QEvent::KeyPress, Qt::Key_Q, "q");
    EXPECT_EQ(QWidget::keyboardGrabber(), window.get());
    // The release that follows finds no fixture with this shortcut any more, but still has to end
    // the grab.
    show.DeleteFixture(head);
    send(QEvent::KeyRelease, Qt::Key_Q, "q");
    EXPECT_EQ(QWidget::keyboardGrabber(), nullptr);
}

// On KDE, Alt+F4 closes the window that grabbed the keyboard last.
TEST_F(QORVMainWindowTest, APadOverTheSceneBuilderLeavesItTheKeyboard)
{
    const auto library = ShowBuilder::sixteenChannels();
    openWindow();
    ShowBuilder::patchFixture(*theApp()->currentShow(), library.get(), {1, 1})->SetShortcut("q");
    auto* sceneBuilder = window->findChild<QView2D*>();
    sceneBuilder->show();
    sceneBuilder->activateWindow();
    ASSERT_TRUE(QTest::qWaitFor([&] { return QApplication::activeWindow() == sceneBuilder; }));
    send(QEvent::KeyPress, Qt::Key_Q, "q");
    // The active window gets the grab, not the main window, although the main window handled the
    // key.
    EXPECT_EQ(QWidget::keyboardGrabber(), sceneBuilder);
    send(QEvent::KeyRelease, Qt::Key_Q, "q");
    EXPECT_EQ(QWidget::keyboardGrabber(), nullptr);
}

// The window system may lose the release of a key while the pad closes.
TEST_F(QORVMainWindowTest, GivesTheKeyboardBackWhenAPadCloses)
{
    const auto library = ShowBuilder::sixteenChannels();
    openWindow();
    ShowBuilder::patchFixture(*theApp()->currentShow(), library.get(), {1, 1})->SetShortcut("q");
    send(QEvent::KeyPress, Qt::Key_Q, "q");
    // No release of the key is sent in this test, so closing the pad alone has to give the
    // keyboard back.
    window->findChild<QControlPanTilt*>()->OnHide(); // as after a click beside it
    EXPECT_TRUE(QTest::qWaitFor([] { return !QWidget::keyboardGrabber(); }, 30000));
}

// A channel follows the mouse while its key is held; the press alone is no movement.
TEST_F(QORVMainWindowTest, AKeyThatStartsASceneHoldsNoLevelOfTheOldOne)
{
    openWindow();
    CORVShow& show = *theApp()->currentShow();
    show.SetNbUnivers(2);
    CControlMessage key;
    // One key has three meanings here: it starts the next scene and is the shortcut of two
    // channels, one in each universe.
    key.setKeyboard("a", 0);
    CORVScene* next = show.InsertScene();
    next->SetKeyShortcut(key);
    ShowBuilder::addStep(next, 0, 25);
    const CDmxAddr lamps[] = {{3, 1}, {3, 2}};
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    for (const CDmxAddr& lamp : lamps) {
        // The old scene has these lamps at 200, the next one leaves them at 0. If the press took
        // the 200 as a level held by the channel, AtLeastLevel would keep it in the output after
        // the scene has changed.
        show.GetScene(0)->GetStep(0)->SetDmxValue(lamp, 200, nullptr);
        show.GetPatchChannel(lamp)->keyShortcut = key;
        show.SetOutMode(show.GetPatchChannel(lamp), CPatchChannel::AtLeastLevel);
    }
    show.SetCurrentScene(show.GetScene(0));
    window->refreshChannels();
    // A tick before the key, so that the 200 is really in the output when it is pressed.
    theApp()->processTask();
    send(QEvent::KeyPress, Qt::Key_A, "a");
    send(QEvent::KeyRelease, Qt::Key_A, "a");
    theApp()->processTask();
    EXPECT_EQ(show.GetCurrentScene(), next);
    for (const CDmxAddr& lamp : lamps)
        EXPECT_EQ(show.GetOutputValue(lamp), 0) << lamp.GetUniverse();
}

TEST_F(QORVMainWindowTest, HeldKeysMoveTheirChannels)
{
    openWindow();
    window->findChild<QTabWidget*>()->setCurrentIndex(EditorTab);
    for (int channel : {3, 5}) {
        CControlMessage key;
        key.setKeyboard(channel == 3 ? "a" : "b", 0);
        theApp()->currentShow()->GetPatchChannel(CDmxAddr(channel, 1))->keyShortcut = key;
    }
    std::vector<CControlMessage> sent;
    QObject::connect(theApp(), &ORV::remoteMsgReceived, window.get(),
                     [&](const CControlMessage& message) { sent.push_back(message); });

    send(QEvent::KeyPress, Qt::Key_A, "a");
    send(QEvent::KeyPress, Qt::Key_B, "b");
    EXPECT_NE(QApplication::overrideCursor(), nullptr);

    moveMouse(QCursor::pos() - QPoint(0, 10));
    // Each held channel gets a message of its own. Upward movement counts as negative in it, as on
    // the screen.
    ASSERT_EQ(sent.size(), 2u);
    for (const CControlMessage& message : sent)
        EXPECT_EQ(message.value, -10);

    // The text differs from that of the press, so the release has to be recognised by its key
    // code. The cursor stays hidden or changed until the last held key is let go.
    send(QEvent::KeyRelease, Qt::Key_A, "A"); // Shift came in between
    EXPECT_NE(QApplication::overrideCursor(), nullptr);
    send(QEvent::KeyRelease, Qt::Key_B, "b");
    EXPECT_EQ(QApplication::overrideCursor(), nullptr);

    // Another program in front gets the release.
    send(QEvent::KeyPress, Qt::Key_A, "a");
    // The release never reaches this window, so losing the front has to end the holding by itself.
    emit theApp()->applicationStateChanged(Qt::ApplicationInactive);
    EXPECT_EQ(QApplication::overrideCursor(), nullptr);
}

TEST_F(QORVMainWindowTest, EveryMovementCountsForAChannelHeldInTheLiveTab)
{
    openWindow();
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    const CDmxAddr lamp(3, 1);
    theApp()->currentShow()->GetPatchChannel(lamp)->keyShortcut.setKeyboard("a", 0);
    send(QEvent::KeyPress, Qt::Key_A, "a");
    // The real cursor stays here, so the three positions are 10, 20 and 30 above the same point.
    // Each adds 10, and by the tick all of them must have counted: 30, not just the last 10.
    const QPoint start = QCursor::pos();
    // A mouse moves several times in a tick.
    for (int y = 10; y <= 30; y += 10)
        moveMouse(start - QPoint(0, y));
    theApp()->processTask();
    EXPECT_EQ(theApp()->currentShow()->GetOutputValue(lamp), 30);
    send(QEvent::KeyRelease, Qt::Key_A, "a");
}

TEST_F(QORVMainWindowTest, WhatMovesAPadMovesNoHeldChannel)
{
    const auto library = ShowBuilder::sixteenChannels();
    openWindow();
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    CORVShow& show = *theApp()->currentShow();
    ShowBuilder::patchFixture(show, library.get(), {1, 1})->SetShortcut("q");
    // The fixture takes channels 1 to 16, so this lamp lies outside it.
    const CDmxAddr lamp(30, 1);
    show.GetPatchChannel(lamp)->keyShortcut.setKeyboard("a", 0);
    send(QEvent::KeyPress, Qt::Key_A, "a");
    // Lifts the lamp off 0 first, so that an unwanted movement could be seen in both directions.
    moveMouse(QCursor::pos() - QPoint(0, 100));
    for (const bool isClosedFirst : {true, false}) {
        send(QEvent::KeyPress, Qt::Key_Q, "q");
        const int level = show.GetOutModeValue(lamp);
        // This way of 100 belongs to the pad. Once the pad is closed, the lamp has to go on from
        // the new place: the last movement adds 10 and not 110.
        QCursor::setPos(QCursor::pos() - QPoint(0, 100));
        if (isClosedFirst) {
            // In the first round the pad closes while its key is still down, and the mouse reports
            // its place once more before the release. In the second round the release closes it.
            window->findChild<QControlPanTilt*>()->OnHide();
            moveMouse(QCursor::pos());
        }
        send(QEvent::KeyRelease, Qt::Key_Q, "q");
        moveMouse(QCursor::pos() - QPoint(0, 10));
        EXPECT_EQ(show.GetOutModeValue(lamp), level + 10);
    }
    send(QEvent::KeyRelease, Qt::Key_A, "a");
}

TEST_F(QORVMainWindowTest, AFingerThatComesDownMovesNoHeldChannel)
{
    openWindow();
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    const CDmxAddr lamp(3, 1);
    theApp()->currentShow()->GetPatchChannel(lamp)->keyShortcut.setKeyboard("a", 0);
    send(QEvent::KeyPress, Qt::Key_A, "a");
    moveMouse(QCursor::pos() - QPoint(0, 30));
    QTouchDevice* screen = QTest::createTouchDevice();
    // The finger lands 200 below the last place of the mouse. Taken as a movement, that would pull
    // the lamp from 30 down to 0; only the 10 upward after it may count, which makes 40.
    const QPoint point(700, QCursor::pos().y() + 200);
    QTest::touchEvent(window.get(), screen).press(1, point, window.get());
    QTest::touchEvent(window.get(), screen).move(1, point - QPoint(0, 10), window.get());
    QTest::touchEvent(window.get(), screen).release(1, point - QPoint(0, 10), window.get());
    theApp()->processTask();
    EXPECT_EQ(theApp()->currentShow()->GetOutputValue(lamp), 40);
    send(QEvent::KeyRelease, Qt::Key_A, "a");
}

} // namespace
