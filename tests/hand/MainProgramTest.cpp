// What only a real pointer shows of the main program.
#include "app/input/KeyPressEater.h"
#include "support/ClickFilter.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/hand/Hand.h"
#include "tests/window/WindowTest.h"
#include "views/editor/QSceneItemModel.h"
#include "views/editor/QStepItemModel.h"
#include "views/editor/QViewEditor.h"
#include "views/editor/QViewEditorList.h"
#include "widgets/basic/QAnimateTabWidget.h"
#include "widgets/patch/QControlPatch.h"

#include <QComboBox>
#include <QDialog>
#include <QMenuBar>

namespace {

// Opens the main window for each test and watches the application's events through a ClickFilter.
// The tests play a hand in Hand::run and check what became of the show or the widgets.
class MainProgramUnderHand : public WindowTest
{
protected:
    MainProgramUnderHand()
    {
        theApp()->installEventFilter(&filter);
        openWindow();
    }

    // Destroyed before the WindowTest base. Qt takes a destroyed filter off the application by
    // itself, so nothing has to remove it.
    ClickFilter filter;
};

TEST_F(MainProgramUnderHand, ChoosesAMenuEntryByDrawingToIt)
{
    const QMenuBar& bar = *window->findChild<QMenuBar*>();
    QAction& file = *bar.actions().first();
    QAction* chosen = nullptr;
    QObject::connect(file.menu(), &QMenu::triggered, [&](QAction* action) { chosen = action; });
    Hand::run([&](Hand& hand) {
        hand.moveTo(hand.at(bar, bar.actionGeometry(&file).center()));
        hand.press();
        // The entry has its place on the screen only once the menu is up. A failed ASSERT leaves
        // just this lambda, so the comparison after Hand::run still runs and finds chosen null.
        ASSERT_TRUE(hand.waitUntil([&] { return file.menu()->isVisible(); }));
        const QRect entry = hand.see([&] { return file.menu()->actionGeometry(file.menu()->actions().first()); });
        hand.moveTo(hand.at(*file.menu(), entry.center()));
        // A second, short movement inside the same entry, so that the menu has had the pointer
        // move within it before the button goes up.
        hand.moveTo(hand.at(*file.menu(), entry.center() + QPoint(5, 0)));
        hand.release();
    });
    EXPECT_EQ(file.menu()->actions().first(), chosen);
}

// The way from the right part of "View" to its first entry crosses "User options", which is disabled outside Live.
TEST_F(MainProgramUnderHand, AMenuStaysOpenOnTheWayAcrossADisabledTitle)
{
    const QMenuBar& bar = *window->menuBar();
    const QList<QAction*> titles = bar.actions();
    ASSERT_FALSE(titles[2]->isEnabled());
    Hand::run([&](Hand& hand) {
        const auto pointAt = [&](int title) { hand.moveTo(hand.at(bar, bar.actionGeometry(titles[title]).center())); };
        const auto isOpen = [&](int title) { return hand.see([&] { return titles[title]->menu()->isVisible(); }); };
        // The first round clicks the title, lets go and hovers; the second keeps the button down
        // all the way. In both, the menu of title 1 has to survive title 2, and title 0 has to
        // take over from it.
        for (const bool isDrawn : {false, true}) {
            pointAt(1);
            hand.press();
            if (!isDrawn) hand.release();
            pointAt(2);
            EXPECT_TRUE(isOpen(1)) << isDrawn;
            pointAt(0);
            EXPECT_TRUE(isOpen(0)) << isDrawn;
            if (isDrawn) hand.release();
            hand.key("Escape");
        }
    });
}

// Some window managers leave the keyboard to the main window. Alt+F4 would end the program.
TEST_F(MainProgramUnderHand, AToolWindowOpensWithTheKeyboard)
{
    for (QAction* toolWindow : window->menuBar()->actions().at(1)->menu()->actions().mid(0, 2)) {
        // After the first round a tool window may still be active and would satisfy the check
        // below at once. So the main window gets the keyboard back first, which takes a moment to
        // happen.
        window->activateWindow();
        Hand::run([&](Hand& hand) {
            ASSERT_TRUE(hand.waitUntil([&] { return window->isActiveWindow(); }));
            hand.see([&] { return toolWindow->trigger(), true; });
            EXPECT_TRUE(hand.waitUntil([] { return qobject_cast<QDialog*>(QApplication::activeWindow()); }))
                << toolWindow->text().toStdString();
        });
    }
}

// The list opens while the button is down, and stays open when it is released, however late.
TEST_F(MainProgramUnderHand, ChoosesTheNextSceneInAListThatADoubleClickOpens)
{
    window->findChild<QAnimateTabWidget*>()->setCurrentIndex(EditorTab);
    CORVShow& show = *theApp()->currentShow();
    for (const char* name : {"Intro", "Song", "Outro"})
        show.InsertScene()->SetName(name);
    for (CORVScene* scene : show.GetScenes())
        scene->SetNbLoop(1);
    // The scenes were changed in the show itself, so the lists have to be filled again before
    // their cells are looked up.
    window->refreshView();

    const QViewEditorList& scenes = *window->findChild<QViewEditor*>()->findChild<QViewEditorList*>();
    const auto cell = [&](int row) { return scenes.visualRect(scenes.model()->index(row, QSceneItemModel::Next)); };
    const auto list = [&] { return scenes.findChild<QComboBox*>()->view(); };
    // Row 0 of the list stands before the scenes, so row n is scene n - 1: entry(2) chooses
    // GetScene(1).
    const auto entry = [&](int row) {
        return list()->viewport()->mapToGlobal(list()->visualRect(list()->model()->index(row, 0)).center());
    };
    const auto isOpen = [&] { return QApplication::activePopupWidget() != nullptr; };
    Hand::run([&](Hand& hand) {
        hand.doublePress(hand.at(*scenes.viewport(), cell(0).center()));
        // Longer than a double-click can last: with an interval of 400 ms the button stays down
        // for 500 ms.
        hand.pause(QApplication::doubleClickInterval() + 100);
        hand.release();
        hand.pause();
        ASSERT_TRUE(hand.see(isOpen));
        hand.click(hand.see([&] { return entry(2); }));

        // Or one draws to the entry and lets go there.
        hand.doublePress(hand.at(*scenes.viewport(), cell(1).center()));
        ASSERT_TRUE(hand.waitUntil(isOpen));
        hand.moveTo(hand.see([&] { return entry(3); }) - QPoint(4, 4));
        hand.moveTo(hand.see([&] { return entry(3); }));
        hand.release();
        hand.pause();
    });
    EXPECT_EQ(show.GetScene(0)->GetNextScene(), show.GetScene(1)->GetName());
    EXPECT_EQ(show.GetScene(1)->GetNextScene(), show.GetScene(2)->GetName());
}

// The first click takes what was typed into the cell before, and both lists are filled anew. All steps are selected,
// the last of them out of sight.
TEST_F(MainProgramUnderHand, EditsOneCellAfterTheOther)
{
    window->findChild<QAnimateTabWidget*>()->setCurrentIndex(EditorTab);
    const CORVShow& show = *theApp()->currentShow();
    for (int i = 0; i < 50; ++i)
        show.GetScene(0)->InsertStep(false);
    window->refreshView();
    const auto lists = window->findChild<QViewEditor*>()->findChildren<QViewEditorList*>();
    const auto middleOf = [](const QViewEditorList& list, int column) {
        return list.visualRect(list.model()->index(0, column)).center();
    };
    // The two lists are told apart only by their order: scenes first, then steps.
    ASSERT_EQ(lists.size(), 2);
    const QViewEditorList& scenes = *lists[0];
    QViewEditorList& steps = *lists[1];
    steps.selectAll();
    steps.scrollToTop();
    Hand::run([&](Hand& hand) {
        hand.doubleClick(hand.at(*scenes.viewport(), middleOf(scenes, QSceneItemModel::Name)));
        hand.type("Opening");
        // No Return after the name: this double-click into the other list has to store it. The
        // same goes for the 7 below; only the 5 is finished with Return.
        hand.doubleClick(hand.at(*steps.viewport(), middleOf(steps, QStepItemModel::FadeTime)));
        hand.type("7");
        hand.doubleClick(hand.at(*steps.viewport(), middleOf(steps, QStepItemModel::HoldTime)));
        hand.type("5");
        hand.key("Return");
        hand.pause();
    });
    EXPECT_EQ(show.GetScene(0)->GetName(), "Opening");
    // Only row 0 was typed into, yet each selected step must have both times, the ones out of
    // sight included.
    for (const CORVStep* step : show.GetScene(0)->GetSteps()) {
        EXPECT_EQ(step->GetFadeTime().toString(), "00m07s00");
        EXPECT_EQ(step->GetWaitTime().toString(), "00m05s00");
    }
}

// Qt remembers a modifier key that was let go until the next key or movement of the mouse.
TEST_F(MainProgramUnderHand, AMidiFaderMovesTheSelectedOnesOnlyWhileCtrlIsHeld)
{
    CORVShow& show = *theApp()->currentShow();
    // Fader 1 drives channel 1 and fader 2 drives channel 2: the second byte is the address, the
    // same number that move sends as its fader.
    for (const int address : {1, 2})
        show.GetPatchChannel({quint16(address), 1})->midiShortcut.setMidiBytes(0xB0, address, 0);
    window->refreshChannels();
    const auto move = [](Hand& hand, int fader, int value) {
        hand.see([&] {
            CControlMessage message;
            message.setMidiBytes(0xB0, fader, value);
            theApp()->eRemoteMsgReceived(message);
            return true;
        });
    };
    // Lets the program work out its output first, so that the values include the fader moves just
    // made. The 0 to 127 of a fader becomes 0 to 255: 127 gives 255, and 64 gives 128.
    const auto levels = [&] {
        theApp()->processTask();
        return QPair<int, int>(show.GetOutputValue({1, 1}), show.GetOutputValue({2, 1}));
    };
    Hand::run([&](Hand& hand) {
        hand.click(hand.at(*window->menuBar(), QPoint(700, 5)));
        move(hand, 1, 127);
        move(hand, 2, 127);
        // Each key is pressed and let go before the fader moves, with no mouse movement between,
        // so a modifier taken from Qt's memory would drag channel 2 along to 0.
        for (const char* key : {"ctrl", "shift"}) {
            hand.key(key);
            move(hand, 1, 0);
            EXPECT_EQ(hand.see(levels), qMakePair(0, 255)) << key;
        }
        // Now Ctrl is really down, and fader 1 alone takes channel 2 from 255 to 128 as well.
        hand.pressKey("ctrl");
        move(hand, 1, 64);
        hand.releaseKey("ctrl");
        EXPECT_EQ(hand.see(levels), qMakePair(128, 128));
    });
}

// An open menu takes the keys; a closed one, or Alt alone, leaves them to the show, though the menu bar has the focus.
TEST_F(MainProgramUnderHand, TheShowHasItsKeysAgainAfterAMenu)
{
    KeyPressEater keys;
    theApp()->installEventFilter(&keys);
    QString played;
    QObject::connect(theApp(), &ORV::remoteMsgReceived, window.get(),
                     [&](const CControlMessage& message) { played += message.keyText(); });
    CORVShow& show = *theApp()->currentShow();
    while (show.GetNumberofScene(true) < 9)
        show.InsertScene();
    window->findChild<QAnimateTabWidget*>()->setCurrentIndex(LiveTab);
    show.SetCurrentScene(show.GetScene(0));
    const QMenuBar& bar = *window->menuBar();
    Hand::run([&](Hand& hand) {
        hand.click(hand.at(bar, bar.actionGeometry(bar.actions().first()).center()));
        hand.key("a");
        EXPECT_EQ(played, "");
        hand.key("Escape");
        hand.key("b");
        hand.key("Escape");
        hand.key("c");
        // Alt alone gives the menu bar the focus. The d and the Return still belong to the show,
        // and Return must not open a menu.
        hand.key("alt");
        hand.key("d");
        hand.key("Return");
        EXPECT_EQ(hand.see([] { return QApplication::activePopupWidget(); }), nullptr);
        hand.key("Escape");
        // Held down, yet it counts once: the show goes from scene 0 to scene 1. The nine scenes
        // leave room for repeats that counted to carry it further.
        hand.holdKey("Prior");
    });
    EXPECT_EQ(played, "bcd\r");
    EXPECT_EQ(show.GetCurrentScene(), show.GetScene(1));
}

TEST_F(MainProgramUnderHand, ASecondButtonDropsNothing)
{
    CORVShow& show = *theApp()->currentShow();
    CZFLFixture* type = show.GetZFLFixture(ORV::getLibraryFolder() + "Generic/Dimmer.zfl2", 0);
    const CORVFixture& dimmer = *ShowBuilder::patchFixture(show, type, CDmxAddr(1));
    window->refreshAll();
    const QControlPatch& grid = *window->findChild<QControlPatch*>();
    Hand::run([&](Hand& hand) {
        // Cells are 25 pixels wide, so 12 is about the middle of the first.
        const QPoint first = hand.at(grid, {12, 12});
        hand.moveTo(first);
        hand.press();
        for (int column = 1; column <= 5; ++column)
            hand.moveTo(first + QPoint(25 * column, 0));
        hand.press(Qt::RightButton);
        hand.release(Qt::RightButton);
        hand.pause();
        // A drop by the right button would have put the fixture five cells on, at address 6. Only
        // letting go of the left one, nine cells on, takes it from address 1 to 10.
        EXPECT_EQ(dimmer.GetAddress(), CDmxAddr(1));
        hand.moveTo(first + QPoint(25 * 9, 0));
        hand.release();
        hand.pause();
    });
    EXPECT_EQ(dimmer.GetAddress(), CDmxAddr(10));
}

} // namespace
