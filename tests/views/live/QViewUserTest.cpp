/*
 * Tests the live view, where the enabled scenes appear as buttons that can be clicked, dragged,
 * called by commands or taught new ones. The fixture gives the application a new show and keeps a
 * raw pointer to it; changes made directly to the show reach the buttons when a test calls
 * OnUpdate(). Mouse positions are given in the coordinates of the graphics scene and converted for
 * the viewport. The window counts ticks, names the active tab and notes whether the show was
 * modified, which the tests use to tell playing from editing.
 */
#include "views/live/QViewUser.h"

#include "tests/Core/ShowBuilder.h"
#include "tests/views/ViewWindow.h"
#include "views/live/QViewItemScene.h"
#include "widgets/basic/QControlStatusText.h"
#include "widgets/remote/QRemoteTButton.h"

#include <QGraphicsView>
#include <QLabel>
#include <QMenu>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

#include <algorithm>

namespace {

using namespace ShowBuilder;

// The scenes A, B and C of ten ticks each; B is disabled.
class QViewUserTest : public testing::Test
{
protected:
    // A scene that was just inserted is the current one, so each step goes into its own scene. A
    // is made current again afterwards, as the tests start from it.
    QViewUserTest()
    {
        auto owned = std::make_unique<CORVShow>();
        show = owned.get();
        for (const char* name : {"A", "B", "C"}) {
            show->InsertScene()->SetName(name);
            addStep(show->GetCurrentScene(), 0, 10);
        }
        show->GetScene(1)->SetEnable(false);
        show->SetCurrentScene(show->GetScene(0));
        theApp()->replaceShow(std::move(owned));

        window.onTick = [this] { view.updateView(); };
        view.resize(1000, 500);
        view.show();
        view.OnUpdate();
    }

    QGraphicsView& grid() const { return *view.findChild<QGraphicsView*>(); }
    // Ascending order keeps the buttons in the order of their scenes, so index 0 is A and, while B
    // is disabled, index 1 is C.
    QList<QGraphicsItem*> buttons() const { return grid().scene()->items(Qt::AscendingOrder); }
    QList<QPointF> places() const
    {
        QList<QPointF> places;
        for (const QGraphicsItem* button : buttons())
            places += button->pos();
        return places;
    }
    QString current() const { return show->GetCurrentScene()->GetName(); }
    void press(const QPointF& point) const
    {
        QTest::mousePress(grid().viewport(), Qt::LeftButton, {}, grid().mapFromScene(point));
    }
    void release(const QPointF& point) const
    {
        QTest::mouseRelease(grid().viewport(), Qt::LeftButton, {}, grid().mapFromScene(point));
    }
    // A move names no button as its cause but the left one as held down, which is what makes it a
    // drag.
    void moveTo(const QPointF& point) const
    {
        const QPoint position = grid().mapFromScene(point);
        QMouseEvent move(QEvent::MouseMove, position, grid().viewport()->mapToGlobal(position), Qt::NoButton,
                         Qt::LeftButton, {});
        QApplication::sendEvent(grid().viewport(), &move);
    }
    static void send(const CControlMessage& message) { theApp()->eRemoteMsgReceived(message); }

    ViewWindow window{LiveTab};
    QViewUser view;
    CORVShow* show;
};

// A cell is 160 wide and 70 high and a button is placed by its centre. C is at 175 and not at 105,
// since the disabled B keeps its cell free.
TEST_F(QViewUserTest, EveryEnabledSceneHasAButtonInItsCell)
{
    EXPECT_EQ(places(), QList<QPointF>({{80, 35}, {80, 175}}));
    EXPECT_TRUE(show->IsPlaying());

    window.tick();
    show->GetScene(0)->SetEnable(false);
    view.OnUpdate();
    EXPECT_EQ(places(), QList<QPointF>({{80, 175}}));
    EXPECT_EQ(current(), "A") << "undo may disable what is on stage";
}

TEST_F(QViewUserTest, GoesThroughTheEnabledScenes)
{
    const QList<QRemoteTButton*> tools = view.findChildren<QRemoteTButton*>();
    // The tool buttons are taken by their order: previous, cycle, next.
    QRemoteTButton* previous = tools[0];
    QRemoteTButton* next = tools[2];
    next->click();
    EXPECT_EQ(current(), "C");
    window.tick();
    // There is no scene behind C. It must not start again either, so the ticks it has run stay
    // above zero.
    next->click();
    EXPECT_EQ(current(), "C");
    EXPECT_GT(show->GetCurrentScene()->GetCurrentTicks(), 0) << "the last scene goes on";
    previous->click();
    EXPECT_EQ(current(), "A");
    // Page Up goes to the next scene and Page Down to the previous one.
    QTest::keyClick(&grid(), Qt::Key_PageUp);
    EXPECT_EQ(current(), "C");
    QTest::keyClick(&grid(), Qt::Key_PageDown);
    EXPECT_EQ(current(), "A");

    // Going from scene to scene is playing and leaves the show unmodified; the cycle setting
    // belongs to the show and modifies it.
    EXPECT_FALSE(window.modified);
    tools[1]->click();
    EXPECT_TRUE(show->IsPlayCycle());
    EXPECT_TRUE(window.modified);

    for (CORVScene* scene : show->GetScenes())
        scene->SetEnable(false);
    // With no enabled scene to go to, the current one stays.
    next->click();
    EXPECT_EQ(current(), "A");
}

// A scene with this bit set is passed over although it is enabled. It can still be current, and
// previous then works from its place, as the last step shows.
TEST_F(QViewUserTest, NextAndPreviousSkipTheScenesThatAreNotCalledSo)
{
    const QList<QRemoteTButton*> tools = view.findChildren<QRemoteTButton*>();
    const auto& [previous, next] = std::pair(tools[0], tools[2]);
    show->GetScene(1)->SetEnable(true);
    show->GetScene(1)->SetParamBit1(true);
    view.OnUpdate();
    next->click();
    EXPECT_EQ(current(), "C");
    previous->click();
    EXPECT_EQ(current(), "A");
    show->GetScene(2)->SetParamBit1(true);
    next->click();
    EXPECT_EQ(current(), "A") << "there is no other to be called";
    show->SetCurrentScene(show->GetScene(1));
    previous->click();
    EXPECT_EQ(current(), "A");
}

TEST_F(QViewUserTest, AClickPlaysTheSceneAndItsButtonFollows)
{
    press({80, 175});
    release({80, 175});
    EXPECT_EQ(current(), "C");
    EXPECT_TRUE(buttons()[1]->isSelected());
    EXPECT_FALSE(buttons()[0]->isSelected());
    EXPECT_FALSE(window.modified);
    window.tick();
    EXPECT_TRUE(view.findChild<QControlStatusText*>()->text().startsWith("001 / 001"));
}

// Drags A through a short, a blocked, a free and an outside position. The button jumps from cell
// to cell, and a position that can't be taken leaves it in the last good cell.
TEST_F(QViewUserTest, ADraggedButtonTakesAFreeCell)
{
    press({80, 35});
    moveTo({85, 37});
    EXPECT_FALSE(window.modified) << "an unsteady hand moves nothing";
    moveTo({90, 180});
    EXPECT_EQ(places().first(), QPointF(80, 35)) << "the button of C is there";
    moveTo({250, 40});
    moveTo({250, 900});
    release({250, 900});
    EXPECT_EQ(places().first(), QPointF(240, 35)) << "and not out of sight";
    // The stored position is the lower right corner of the cell: the centre (240, 35) plus half a
    // cell, 80 and 35.
    EXPECT_EQ(show->GetScene(0)->GetPosition(), QPoint(320, 70));
    EXPECT_TRUE(window.modified);

    // It stays there, and a button that was never moved doesn't cover it.
    show->GetScene(0)->SetPosition({160, 210});
    view.OnUpdate();
    EXPECT_EQ(places(), QList<QPointF>({{80, 175}, {80, 245}}));

    // B has been there before, while its scene was enabled.
    show->GetScene(1)->SetPosition({160, 210});
    show->GetScene(1)->SetEnable(true);
    view.OnUpdate();
    EXPECT_EQ(places(), QList<QPointF>({{80, 175}, {80, 105}, {80, 245}}));
}

// The drag holds on to the button that was pressed. Going by the current scene instead would move
// C.
TEST_F(QViewUserTest, OnlyThePressedButtonIsDragged)
{
    press({80, 35});
    show->SetCurrentScene(show->GetScene(2));
    window.tick();
    moveTo({250, 40});
    release({250, 40});
    EXPECT_EQ(places(), QList<QPointF>({{240, 35}, {80, 175}})) << "the show went on to C meanwhile";
}

TEST_F(QViewUserTest, LearnedCommandsCallTheScene)
{
    CControlMessage midi;
    midi.setMidiBytes(0x90, 60, 100);
    CControlMessage element;
    element.setRemote(CControlMessage::Button, 7, 1);
    CControlMessage port;
    port.setInterfaceInput(4);
    show->GetScene(2)->SetMidiShortcut(midi);
    show->GetScene(2)->SetRemoteShortcut(element);
    show->GetScene(2)->SetPort(4);

    // Starts from A each time, so an earlier call can't pass for a new one.
    const auto calls = [this](const CControlMessage& message) {
        show->SetCurrentScene(show->GetScene(0));
        send(message);
        return current() == "C";
    };
    EXPECT_TRUE(calls(midi));
    // The shortcuts were stored before any event was set. The same command calls the scene on
    // Down, but not on Move or Up, so one press calls it once.
    port.event = CControlMessage::Down;
    EXPECT_TRUE(calls(port));
    port.event = CControlMessage::Move;
    EXPECT_FALSE(calls(port)) << "it is still closed";
    element.event = CControlMessage::Down;
    EXPECT_TRUE(calls(element));
    element.event = CControlMessage::Up;
    EXPECT_FALSE(calls(element));
    // The same command that worked above does nothing while another tab is shown.
    window.tab = EditorTab;
    EXPECT_FALSE(calls(midi));
}

// The key belongs to C at first. While A is learning, the key must go to A, be taken from C and
// not start C.
TEST_F(QViewUserTest, AButtonLearnsTheNextCommandAndNothingObeysIt)
{
    CControlMessage key;
    key.setKeyboard("k", 0);
    show->GetScene(2)->SetKeyShortcut(key);
    // The menu runs its own event loop and holds up the test until it closes, so what is to be
    // done in it must be queued before it opens.
    QTimer::singleShot(0, [] {
        auto& menu = dynamic_cast<QMenu&>(*QApplication::activePopupWidget());
        for (QAction* action : menu.actions())
            if (action->text() == "Learn keyboard command...") action->trigger();
        menu.close();
    });
    const QPoint point = grid().mapFromScene(QPointF(80, 35));
    QContextMenuEvent rightClick(QContextMenuEvent::Mouse, point, grid().viewport()->mapToGlobal(point));
    QApplication::sendEvent(grid().viewport(), &rightClick);
    EXPECT_TRUE(theApp()->isLearning());
    window.tab = EditorTab; // a command that is waited for is learned all the same
    send(key);
    EXPECT_FALSE(theApp()->isLearning());
    EXPECT_EQ(show->GetScene(0)->GetKeyShortcutText(), "k");
    EXPECT_EQ(show->GetScene(2)->GetKeyShortcutText(), "") << "the last scene that learned it has it";
    EXPECT_EQ(current(), "A");
}

// The right press on C is never followed by a release in the grid, as the open menu takes it. The
// grid must not go on treating C as the pressed button when A is clicked next.
TEST_F(QViewUserTest, AfterASceneMenuAClickPlaysWhatItIsOn)
{
    const QPoint point = grid().mapFromScene(QPointF(80, 175));
    QTest::mousePress(grid().viewport(), Qt::RightButton, {}, point);
    // It gets the release.
    QTimer::singleShot(0, [] { QApplication::activePopupWidget()->close(); });
    QContextMenuEvent menu(QContextMenuEvent::Mouse, point, grid().viewport()->mapToGlobal(point));
    QApplication::sendEvent(grid().viewport(), &menu);
    press({80, 35});
    EXPECT_EQ(current(), "A");
}

// The buttons have to be gone as soon as the show is replaced, before any update. The calls that
// follow check that the view copes with a show without scenes.
TEST_F(QViewUserTest, LetsGoOfTheOldShow)
{
    theApp()->replaceShow(std::make_unique<CORVShow>());
    EXPECT_TRUE(buttons().isEmpty());
    view.OnUpdate();
    view.updateView();
    view.resize(900, 400);
}

} // namespace
