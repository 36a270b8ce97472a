/*
 * Drives the scene and step editor the way a user would, with clicks, keys and actions on real
 * widgets, and then checks the show data, the selection and the undo stack behind them. A fixture
 * builds a new show for each test, hands it to the application and keeps a raw pointer to it, so a
 * test can change the show directly and call updateSceneList() to make the lists follow. An edit
 * usually runs from edit() or doubleClick() through typed keys to settle(), and the show is read
 * after that. Undo counts tell whether an action really changed something, since one that has no
 * effect must leave no entry.
 */
#include "views/editor/QViewEditor.h"

#include "Core/commands/fixtures/DeleteUniversCommand.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/support/dialogs/DialogUser.h"
#include "tests/views/ViewWindow.h"
#include "views/editor/QDialogStepSettings.h"
#include "views/editor/QDialogTriggerSettings.h"
#include "views/editor/QSceneItemModel.h"
#include "views/editor/QStepItemModel.h"
#include "views/editor/QViewEditorList.h"
#include "widgets/basic/QControlStatusText.h"
#include "widgets/basic/QControlTimeEditor.h"

#include <QAction>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QSlider>
#include <QTest>
#include <QUndoStack>
#include <gtest/gtest.h>

namespace {

using namespace ShowBuilder;

// The scenes "Intro", "Song" and "Outro"; the first has four steps of one, two, three and four seconds.
class QViewEditorTest : public testing::Test
{
protected:
    // Builds the whole show before the application gets it, so the view meets it complete. One
    // second is 25 ticks here, so a tick lasts 40 ms and the steps of the first scene hold 25, 50,
    // 75 and 100 ticks.
    QViewEditorTest()
    {
        // Ownership goes to the application with replaceShow(), and the raw pointer taken before
        // the move is what the tests use. It belongs to this show alone: a test that replaces the
        // show again must ask the application for the new one.
        auto owned = std::make_unique<CORVShow>();
        show = owned.get();
        for (const char* name : {"Intro", "Song", "Outro"})
            show->InsertScene()->SetName(name);
        for (int seconds = 1; seconds <= 4; ++seconds)
            addStep(show->GetScene(0), 0, seconds * 25);
        addStep(show->GetScene(1), 0, 25);
        addStep(show->GetScene(2), 0, 25);
        // Tests that click no scene first work on "Intro", and the step list shows the steps of
        // the current scene.
        show->SetCurrentScene(show->GetScene(0));
        theApp()->replaceShow(std::move(owned));

        // From here on, updates that reach the window go on to the view, as after an undo or a
        // command. The first filling of the lists is asked for below.
        window.onUpdate = [this] { view.OnUpdate(); };
        view.resize(1280, 400);
        view.show();
        view.updateSceneList();
    }

    // Finds an action by its exact text, so "Add" and "Add scene" are kept apart. A text that no
    // action has ends the test with an exception that names it, instead of a null reference.
    QAction& action(const QString& text) const
    {
        for (QAction* action : view.findChildren<QAction*>())
            if (action->text() == text) return *action;
        throw std::runtime_error("no action " + text.toStdString());
    }
    // Qt ignores trigger() on a disabled action, and a test would then fail far from the cause or
    // even pass by doing nothing. The check reports that case here. Tests that want to poke an
    // action whatever its state call action() directly.
    void trigger(const QString& text) const
    {
        EXPECT_TRUE(action(text).isEnabled()) << text.toStdString();
        action(text).trigger();
    }

    // The two lists are told apart by their order among the children of the view: scenes come
    // first, steps second. A further list of this type put before them would shift both.
    QViewEditorList& scenes() const { return *view.findChildren<QViewEditorList*>()[0]; }
    QViewEditorList& steps() const { return *view.findChildren<QViewEditorList*>()[1]; }
    QStringList sceneNames() const
    {
        QStringList names;
        for (const CORVScene* scene : show->GetScenes())
            names += scene->GetName();
        return names;
    }
    // Gives step numbers counted from 1, in the order in which the show holds the selection. The
    // order matters in comparisons: {3, 2} says that step 2 joined the selection last.
    QList<int> selectedSteps() const
    {
        QList<int> numbers;
        for (const CORVStep* step : show->GetSelectedSteps())
            numbers += show->GetCurrentScene()->GetStepIndex(step) + 1;
        return numbers;
    }

    // Mouse events go to the viewport of a list, and visualRect() is in the same coordinates, so
    // the centre needs no conversion.
    static QPoint place(const QViewEditorList& list, int row, int column)
    {
        return list.visualRect(list.model()->index(row, column)).center();
    }
    // Clicks ten pixels to the right of the centre of the first column. In the scene list that
    // column has a check box near its left edge, and a click there would switch the scene instead
    // of just choosing it.
    static void click(const QViewEditorList& list, int row, Qt::KeyboardModifiers modifiers = {})
    {
        QTest::mouseClick(list.viewport(), Qt::LeftButton, modifiers, place(list, row, 0) + QPoint(10, 0));
    }
    // Sends what a real double click consists of: a press and a release, the second press reported
    // as a double click, and its release. The first click changes the selection before the editor
    // opens, which several tests depend on.
    static void doubleClick(const QViewEditorList& list, int row, int column, Qt::KeyboardModifiers modifiers = {})
    {
        const QPoint point = place(list, row, column);
        QTest::mouseClick(list.viewport(), Qt::LeftButton, modifiers, point);
        QTest::mouseDClick(list.viewport(), Qt::LeftButton, modifiers, point);
        QTest::mouseRelease(list.viewport(), Qt::LeftButton, modifiers, point);
    }
    // Opens a cell and returns its editor. The result is null if the cell opened none or one of
    // another type, so a caller that isn't sure has to check it.
    template <typename Editor>
    static Editor* edit(const QViewEditorList& list, int row, int column)
    {
        doubleClick(list, row, column);
        return qobject_cast<Editor*>(list.indexWidget(list.model()->index(row, column)));
    }

    // A closed editor reports its entry, and the view takes it, each in a turn of the event loop.
    static void settle()
    {
        // Several short turns are needed because one event may post the next; reading the show
        // right after a key press could still find the old value.
        for (int turn = 0; turn < 4; ++turn)
            QTest::qWait(1);
    }

    // Members are created in this order and destroyed in the reverse one, so the window is there
    // before the view and outlives it. The show pointer has no value until the constructor body
    // sets it.
    ViewWindow window{EditorTab};
    QViewEditor view;
    QUndoStack& undo = *theApp()->undoStack();
    CORVShow* show;
};

// Each new scene becomes the current one, so the second goes behind the first and not directly
// behind "Song". The name is already taken by then, hence the "(2)". A new scene starts with one
// step of a second.
TEST_F(QViewEditorTest, AddsASceneBehindTheCurrentOne)
{
    click(scenes(), 1);
    trigger("Add scene");
    trigger("Add scene");
    EXPECT_EQ(sceneNames(), QStringList({"Intro", "Song", "New Scene", "New Scene (2)", "Outro"}));
    EXPECT_EQ(show->GetCurrentScene(), show->GetScene(3));
    ASSERT_EQ(show->GetScene(2)->GetNumberofStep(), 1);
    EXPECT_EQ(show->GetScene(2)->GetStep(0)->GetTotalTicks(), 25);
}

TEST_F(QViewEditorTest, NamesCopiesAfterTheOriginal)
{
    // Copies are added at the end of the list, so the last name is that of the new copy.
    const auto copyOf = [this](int row) {
        click(scenes(), row);
        trigger("Duplicate current scene");
        return sceneNames().last();
    };
    EXPECT_EQ(copyOf(0), "Copy of Intro");
    EXPECT_EQ(copyOf(0), "Copy (2) of Intro");
    EXPECT_EQ(copyOf(0), "Copy (3) of Intro");
    // Row 3 holds "Copy of Intro". Its copy is numbered as a further copy of "Intro" and doesn't
    // become a "Copy of Copy of Intro".
    EXPECT_EQ(copyOf(3), "Copy (4) of Intro") << "the copy of a copy";
    EXPECT_EQ(copyOf(4), "Copy (5) of Intro");
    // A name that merely begins with the letters "Copy" is no copy and gets the full prefix.
    show->GetScene(1)->SetName("Copying");
    EXPECT_EQ(copyOf(1), "Copy of Copying");
    // The copies stand from row 3 on: five of "Intro" in rows 3 to 7 and that of "Copying" in row
    // 8. The step counts show that each took the steps of its own original, one for the former
    // "Song" and four for "Intro".
    EXPECT_EQ(show->GetScene(8)->GetNumberofStep(), 1);
    EXPECT_EQ(show->GetScene(3)->GetNumberofStep(), 4);
}

// Switches off two of three scenes, tries the third, and then deletes scenes until one is left.
// Whichever way it goes, at least one enabled scene has to remain, and undo and redo have to keep
// to that as well.
TEST_F(QViewEditorTest, KeepsOneEnabledScene)
{
    const auto toggle = [this](int row) {
        // The check box is hit nine pixels from the left edge of its cell; the centre of the cell
        // would miss it.
        const QRect cell = scenes().visualRect(scenes().model()->index(row, QSceneItemModel::Enabled));
        QTest::mouseClick(scenes().viewport(), Qt::LeftButton, {}, {cell.left() + 9, cell.center().y()});
        settle();
    };
    toggle(1);
    toggle(2);
    EXPECT_EQ(show->GetCurrentScene(), show->GetScene(2)) << "a changed scene is the current one";
    // "Intro" is the last enabled scene by now, so this click must have no effect.
    toggle(0);
    EXPECT_EQ(show->GetScenes(true), QList({show->GetScene(0)}));
    EXPECT_EQ(scenes().model()->index(0, 0).data(Qt::CheckStateRole), Qt::Checked);

    click(scenes(), 0);
    // The first deletion takes away "Intro", the only enabled scene, and leaves two that were
    // switched off. The second leaves one of these.
    trigger("Delete current scene");
    trigger("Delete current scene");
    EXPECT_FALSE(action("Delete current scene").isEnabled());
    EXPECT_TRUE(show->GetScene(0)->IsEnable()) << "the one that is left is enabled again";
    EXPECT_EQ(scenes().model()->index(0, 0).data(Qt::CheckStateRole), Qt::Checked);
    // Undoing everything also takes back the two switches, so three enabled scenes are expected
    // and not just one. Redoing everything has to end at the single enabled scene again.
    while (undo.canUndo())
        undo.undo();
    EXPECT_EQ(show->GetNumberofScene(true), 3);
    while (undo.canRedo())
        undo.redo();
    EXPECT_EQ(show->GetNumberofScene(true), 1);
}

// Two scenes that start by the same command would surprise whoever gives it.
TEST_F(QViewEditorTest, WhatStartsASceneStaysWithTheOriginal)
{
    CORVScene* intro = show->GetScene(0);
    CORVSceneParam parameters;
    // The parameters are read first and written back as a whole, so what isn't set here keeps its
    // value.
    intro->GetParameters(parameters);
    parameters.keyShortcut.setKeyboard("a", 0);
    parameters.port.setInterfaceInput(4);
    parameters.timeTriggerOn = true;
    parameters.timeTrigger.SetTime1(20, 15);
    intro->SetParameters(parameters);
    trigger("Duplicate current scene");
    const CORVScene* copy = show->GetCurrentScene();
    ASSERT_NE(copy, intro);
    // An empty text means that none of the four settings starts the copy. The time itself is still
    // copied, it just isn't switched on.
    EXPECT_EQ(copy->GetTriggerText(), "");
    EXPECT_EQ(copy->GetTimeTrigger(), intro->GetTimeTrigger()) << "for the day when it is wanted";
}

// "Intro" starts in the first row, so moving up does nothing, and neither does the third move down
// from the last row. Only the two moves that changed the order may be on the undo stack.
TEST_F(QViewEditorTest, MovesScenesWithinTheList)
{
    trigger("Move up");
    EXPECT_EQ(undo.count(), 0);
    trigger("Move down");
    trigger("Move down");
    EXPECT_EQ(sceneNames(), QStringList({"Song", "Outro", "Intro"}));
    trigger("Move down");
    EXPECT_EQ(undo.count(), 2);
}

TEST_F(QViewEditorTest, TakesATypedNameHoweverTheEditorIsClosed)
{
    auto* name = edit<QLineEdit>(scenes(), 1, QSceneItemModel::Name);
    ASSERT_TRUE(name);
    // The typed text replaces the old name instead of being added to it, as the editor opens with
    // its text selected.
    QTest::keyClicks(name, "Ballad");
    QTest::keyClick(name, Qt::Key_Return);
    settle();
    EXPECT_EQ(sceneNames().at(1), "Ballad");
    // After Enter the list has the focus and the row is still current, so F2 opens the same cell
    // again.
    QTest::keyClick(&scenes(), Qt::Key_F2);
    EXPECT_TRUE(scenes().indexWidget(scenes().model()->index(1, QSceneItemModel::Name)));

    name = edit<QLineEdit>(scenes(), 0, QSceneItemModel::Name);
    QTest::keyClicks(name, "Opening");
    // Escape takes the entry too, unlike the habit in many item views.
    QTest::keyClick(name, Qt::Key_Escape);
    settle();
    EXPECT_EQ(sceneNames().at(0), "Opening");

    // A tool bar doesn't take the focus from the editor.
    name = edit<QLineEdit>(scenes(), 2, QSceneItemModel::Name);
    QTest::keyClicks(name, "Finale");
    // There is no settle() before this on purpose: the action itself has to finish the open editor
    // first. Otherwise the copy would be named after "Outro" and the typed name would come too
    // late.
    trigger("Duplicate current scene");
    EXPECT_EQ(sceneNames(), QStringList({"Opening", "Ballad", "Finale", "Copy of Finale"}));
    // Three renamings and one copy.
    EXPECT_EQ(undo.count(), 4);

    // Opened and closed is no edit, and a scene without a name could follow no other.
    name = edit<QLineEdit>(scenes(), 1, QSceneItemModel::Name);
    QTest::keyClick(name, Qt::Key_Escape);
    settle();
    name = edit<QLineEdit>(scenes(), 1, QSceneItemModel::Name);
    // An empty name is refused: both the show and the cell keep "Ballad", and nothing goes on the
    // undo stack.
    name->clear();
    QTest::keyClick(name, Qt::Key_Return);
    settle();
    EXPECT_EQ(sceneNames().at(1), "Ballad");
    EXPECT_EQ(scenes().model()->index(1, QSceneItemModel::Name).data(), "Ballad");
    EXPECT_EQ(undo.count(), 4);

    name = edit<QLineEdit>(scenes(), 1, QSceneItemModel::Name);
    QTest::keyClicks(name, "Finale");
    QTest::keyClick(name, Qt::Key_Return);
    settle();
    EXPECT_EQ(sceneNames().at(1), "Finale (2)") << "scenes are found by their names";
}

// The click has two effects that must not disturb each other: the name goes to the scene that was
// edited, in row 1, and the current scene becomes the one clicked, in row 2.
TEST_F(QViewEditorTest, AClickOnAnotherSceneEndsTheEditingAndChoosesIt)
{
    auto* name = edit<QLineEdit>(scenes(), 1, QSceneItemModel::Name);
    QTest::keyClicks(name, "Ballad");
    click(scenes(), 2);
    settle();
    EXPECT_EQ(sceneNames().at(1), "Ballad");
    EXPECT_EQ(show->GetCurrentScene(), show->GetScene(2));
    EXPECT_EQ(scenes().currentRow(), 2);
}

TEST_F(QViewEditorTest, ChoosesLoopsAndNextScene)
{
    const auto cell = [this](int column) { return scenes().model()->index(0, column); };
    // Chooses an entry as a user would. setCurrentIndex() doesn't emit activated(), which Qt keeps
    // for choices by the user, so the signal is sent by hand. A failed ASSERT_TRUE leaves just
    // this lambda, not the test.
    const auto choose = [&](int column, int entry) {
        auto* box = edit<QComboBox>(scenes(), 0, column);
        ASSERT_TRUE(box);
        box->setCurrentIndex(entry);
        emit box->activated(entry);
        settle();
    };
    EXPECT_EQ(cell(QSceneItemModel::Loops).data(), "Always Loop");
    // A scene that loops for ever never comes to a next one, so that cell is locked until a number
    // of loops is chosen.
    EXPECT_FALSE(cell(QSceneItemModel::Next).flags() & Qt::ItemIsEditable);

    choose(QSceneItemModel::Loops, 5);
    EXPECT_EQ(show->GetScene(0)->GetNbLoop(), 5);
    EXPECT_EQ(cell(QSceneItemModel::Loops).data(), "Loops 5");
    // Entry 0 stands for no next scene and the scenes follow in their order, so entry 3 is the
    // third scene.
    choose(QSceneItemModel::Next, 3);
    EXPECT_EQ(show->GetScene(0)->GetNextScene(), "Outro");
    // The next scene is kept by name. Renaming it directly, without a command, leaves "Intro"
    // pointing at a name that no scene has, and the choice of none must still count as a change.
    show->GetScene(2)->SetName("Finale");
    view.updateSceneList();
    choose(QSceneItemModel::Next, 0);
    EXPECT_EQ(show->GetScene(0)->GetNextScene(), "") << "none, instead of one that is gone";
    EXPECT_EQ(undo.count(), 3);

    // Keys walk through the entries; Enter takes the one they end at.
    auto* box = edit<QComboBox>(scenes(), 0, QSceneItemModel::Loops);
    // Typing "24" goes to that entry and Down to the one after it, 25. The show keeps 5 until
    // Enter, so walking through the list fills no undo stack.
    QTest::keyClicks(box, "24");
    QTest::keyClick(box, Qt::Key_Down);
    EXPECT_EQ(show->GetScene(0)->GetNbLoop(), 5);
    QTest::keyClick(box, Qt::Key_Return);
    settle();
    EXPECT_EQ(show->GetScene(0)->GetNbLoop(), 25);
    EXPECT_EQ(undo.count(), 4);
}

// A learned Next works also while the dialog is open.
TEST_F(QViewEditorTest, ATriggerGoesToTheSceneThatTheDialogWasOpenedFor)
{
    DialogUser user;
    // The handler is set up before the action that opens the dialog. It makes another scene
    // current while the dialog is open, then enters a key and confirms. The key has to land in
    // scene 0, for which the dialog was opened.
    user.expectDialog<QDialogTriggerSettings>([this](QDialog& dialog) {
        show->SetCurrentScene(show->GetScene(1));
        view.OnUpdate();
        dialog.findChild<QLineEdit*>("lineEditKEy")->setText("x");
        dialog.findChild<QPushButton*>("okButton")->click();
    });
    trigger("Set Trigger");
    EXPECT_EQ(show->GetScene(0)->GetKeyShortcutText(), "x");
    // Neither scene may have received the name of the other along with the trigger.
    EXPECT_EQ(sceneNames(), QStringList({"Intro", "Song", "Outro"}));

    user.expectDialog<QDialogTriggerSettings>(
        [](QDialog& dialog) { dialog.findChild<QPushButton*>("okButton")->click(); });
    trigger("Set Trigger");
    EXPECT_EQ(undo.count(), 1) << "nothing was changed";
}

// Steps 2 and 3 are selected and the fade time of step 2 is edited with Ctrl held. One entry must
// reach both steps, as one undo entry, and leave the steps selected.
TEST_F(QViewEditorTest, AStepEditGoesToAllSelectedSteps)
{
    click(steps(), 1);
    click(steps(), 2, Qt::ControlModifier);
    EXPECT_EQ(selectedSteps(), QList({2, 3}));
    // The first click of the double click takes the row out of the selection.
    doubleClick(steps(), 1, QStepItemModel::FadeTime, Qt::ControlModifier);
    auto* time = steps().viewport()->findChild<QControlTimeEditorText*>();
    ASSERT_TRUE(time);
    // 1.05 s is 26.25 ticks; it is cut to 26 ticks, which are 1040 ms.
    QTest::keyClicks(time, "1.05");
    QTest::keyClick(time, Qt::Key_Return);
    settle();

    QList<int> fades;
    for (const CORVStep* step : show->GetScene(0)->GetSteps())
        fades += step->GetFadeTime().toMSecs();
    EXPECT_EQ(fades, QList({0, 1040, 1040, 0})) << "whole ticks";
    EXPECT_EQ(selectedSteps(), QList({3, 2})) << "still, the edited one last";
    EXPECT_EQ(undo.count(), 1);
    undo.undo();
    EXPECT_EQ(selectedSteps(), QList({3, 2})) << "the next level goes there as well";
}

// Opening and closing a cell must not level out steps that differ, but an entry counts even if it
// equals the value the edited step already has.
TEST_F(QViewEditorTest, AnEntryGoesToTheOtherStepsAlsoIfTheEditedOneHasItAlready)
{
    // Gives two numbers for each step, the hold time in seconds and the dimmer.
    const auto values = [this] {
        QList<int> values;
        for (const CORVStep* step : show->GetScene(0)->GetSteps())
            values << step->GetWaitTime().toMSecs() / 1000 << step->GetDimmer();
        return values;
    };
    const auto editLast = [this](int column, const auto& enter) {
        doubleClick(steps(), 3, column);
        enter(*steps().indexWidget(steps().model()->index(3, column)));
        steps().finishEditing();
        settle();
    };
    show->GetScene(0)->GetStep(2)->SetDimmer(50);
    view.updateSceneList();
    click(steps(), 2);
    click(steps(), 3, Qt::ShiftModifier);
    const auto look = [](QWidget&) {};
    // Nothing is entered in these two visits, so step 3 keeps its 3 seconds and its dimmer of 50,
    // though step 4 has other values and was the one opened.
    editLast(QStepItemModel::HoldTime, look);
    editLast(QStepItemModel::Dimmer, look);
    EXPECT_EQ(values(), QList({1, 100, 2, 100, 3, 50, 4, 100}));
    // Step 4 already holds 4 seconds. The entry changes nothing there, but step 3 goes from 3 to
    // 4.
    editLast(QStepItemModel::HoldTime,
             [](QWidget& editor) { QTest::keyClicks(editor.findChild<QControlTimeEditorText*>(), "4"); });
    editLast(QStepItemModel::Dimmer, [](QWidget& editor) {
        // A click at the right end of the bar sets 100, which step 4 has already; step 3 goes from
        // 50 to 100.
        QTest::mouseClick(&editor, Qt::LeftButton, {}, editor.rect().topRight() + QPoint(0, 5));
    });
    EXPECT_EQ(values(), QList({1, 100, 2, 100, 4, 100, 4, 100}));
    EXPECT_EQ(undo.count(), 2);
}

// A plain click on one of several selected rows would normally leave that row alone selected. The
// double click must bring back the selection of steps 2 to 4, so that the dimmer goes to the three
// of them and step 1 keeps 100.
TEST_F(QViewEditorTest, ADoubleClickEditsAllSelectedSteps)
{
    click(steps(), 1);
    click(steps(), 3, Qt::ShiftModifier);
    auto* slider = edit<QSlider>(steps(), 2, QStepItemModel::Dimmer);
    EXPECT_EQ(selectedSteps(), QList<int>({2, 3, 4}));
    slider->setValue(40);
    steps().finishEditing();
    settle();
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(show->GetScene(0)->GetStep(i)->GetDimmer(), i == 0 ? 100 : 40);
}

// Qt scrolls to the last row that is selected, and to the whole of a cell.
TEST_F(QViewEditorTest, ADoubleClickOnSelectedStepsFindsItsCellWhereItWas)
{
    // With the four steps of the fixture this makes 60, far more than fit in the height. The
    // narrow view leaves little room for the columns as well, so both directions could scroll.
    for (int i = 0; i < 56; ++i)
        addStep(show->GetScene(0), 0, 25);
    view.resize(500, 400);
    view.updateSceneList();
    steps().selectAll();
    settle();
    steps().scrollToTop();
    const QModelIndex cell = steps().model()->index(2, QStepItemModel::FadeTime);
    // The place is noted after scrolling to the top, and the cell has to be in the same place once
    // its editor is open. If it moved, the second click of a double click would meet another cell.
    const QRect before = steps().visualRect(cell);
    EXPECT_TRUE(edit<QControlTimeEditor>(steps(), 2, QStepItemModel::FadeTime));
    EXPECT_EQ(steps().visualRect(cell), before);
    EXPECT_EQ(selectedSteps().size(), 60);
}

// Leaves the editor in three ways: with Escape, by a click on another step and by giving the focus
// to the other list. Each must write 9 seconds, 225 ticks, to the step that was edited.
TEST_F(QViewEditorTest, TakesATimeWhenTheEditorIsLeft)
{
    const auto type = [this](int row) {
        auto* editor = edit<QControlTimeEditor>(steps(), row, QStepItemModel::HoldTime);
        QTest::keyClicks(editor->findChild<QControlTimeEditorText*>(), "9");
        return editor;
    };
    QTest::keyClick(type(0), Qt::Key_Escape);
    settle();
    EXPECT_EQ(show->GetScene(0)->GetStep(0)->GetWaitTime(), ORVTime(9 * 25));
    type(1);
    click(steps(), 3);
    settle();
    EXPECT_EQ(show->GetScene(0)->GetStep(1)->GetWaitTime(), ORVTime(9 * 25));
    // The step that was clicked becomes selected, but the entry was meant for step 2 and must not
    // reach it.
    EXPECT_EQ(show->GetScene(0)->GetStep(3)->GetWaitTime(), ORVTime(4 * 25));
    EXPECT_EQ(selectedSteps(), QList({4}));
    EXPECT_EQ(undo.count(), 2);
    type(2);
    scenes().setFocus();
    settle();
    EXPECT_EQ(show->GetScene(0)->GetStep(2)->GetWaitTime(), ORVTime(9 * 25));
    EXPECT_FALSE(steps().viewport()->findChild<QControlTimeEditor*>());
    EXPECT_EQ(undo.count(), 3);
}

// While a cell is open, keys such as Up, Down or a letter belong to its editor and must not move
// the list to another row. Tab closes the cell and gives the focus back to the list, without going
// on to the next cell.
TEST_F(QViewEditorTest, AnOpenCellKeepsTheKeysAndSelectsNothingWhenItCloses)
{
    const struct
    {
        QViewEditorList& list;
        int column;
        const char* typed;
        Qt::Key key;
    } cases[] = {
        {scenes(), QSceneItemModel::Name, "Ballad", Qt::Key_Tab},
        {scenes(), QSceneItemModel::Name, "Song", Qt::Key_Down},
        {steps(), QStepItemModel::FadeTime, "2", Qt::Key_Up},
        {steps(), QStepItemModel::FadeTime, "3", Qt::Key_Tab},
        {steps(), QStepItemModel::Dimmer, "3", Qt::Key_X},
        {steps(), QStepItemModel::Dimmer, "4", Qt::Key_Tab},
    };
    // focusWidget() is null while no window of the application is active, and the keys below are
    // sent to it.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
    click(scenes(), 0);
    for (const auto& each : cases) {
        SCOPED_TRACE(each.typed);
        doubleClick(each.list, 1, each.column);
        QTest::keyClicks(QApplication::focusWidget(), each.typed);
        QTest::keyClick(QApplication::focusWidget(), each.key);
        settle();
        EXPECT_EQ(each.list.currentRow(), 1);
        EXPECT_EQ(each.list.selectedRows(), QModelIndexList({each.list.model()->index(1, 0)}));
        // The list has the focus exactly when the key was Tab; after the other keys the editor
        // still has it.
        EXPECT_EQ(QApplication::focusWidget() == &each.list, each.key == Qt::Key_Tab)
            << "it closes the cell and opens no other";
        each.list.finishEditing();
        settle();
        // Editing a scene in row 1 makes "Song" current, which has a single step. Going back to
        // "Intro" gives the step cases their row 1 again.
        click(scenes(), 0);
    }
}

// The digits typed so far are kept as a number and shown by the bar at once; the step gets the
// value when Enter closes the cell.
TEST_F(QViewEditorTest, DigitsTypedIntoADimmerCellChangeTheDimmer)
{
    auto* bar = edit<QSlider>(steps(), 1, QStepItemModel::Dimmer);
    const auto type = [bar](const char* digits) {
        QTest::keyClicks(bar, digits);
        return bar->value();
    };
    EXPECT_EQ(type("50"), 50);
    // "50" and "0" would make 500, which is limited to 100. Backspace then works on the limited
    // number: 100 becomes 10, not 50.
    EXPECT_EQ(type("0"), 100) << "the highest";
    QTest::keyClick(bar, Qt::Key_Backspace);
    // No digit is typed here; the call just reads the value.
    EXPECT_EQ(type(""), 10);
    bar->setValue(80);
    EXPECT_EQ(type("7"), 7) << "in place of what the mouse has set";
    QTest::keyClick(bar, Qt::Key_Return);
    settle();
    EXPECT_EQ(show->GetScene(0)->GetStep(1)->GetDimmer(), 7);
    EXPECT_EQ(selectedSteps(), QList({2}));
}

TEST_F(QViewEditorTest, CopiesStepsBehindTheCurrentOne)
{
    EXPECT_FALSE(action("Paste").isEnabled());
    // Shift extends from the first row, so steps 1 and 2 are copied.
    click(steps(), 1, Qt::ShiftModifier);
    trigger("Copy");
    click(steps(), 3);
    trigger("Paste");
    QList<int> seconds;
    for (const CORVStep* step : show->GetScene(0)->GetSteps())
        seconds += step->GetWaitTime().toMSecs() / 1000;
    EXPECT_EQ(seconds, QList({1, 2, 3, 4, 1, 2}));
    // Two steps were pasted, as steps 5 and 6, and the first of them is selected.
    EXPECT_EQ(selectedSteps(), QList({5}));

    // The steps go with their show.
    theApp()->replaceShow(std::make_unique<CORVShow>());
    EXPECT_EQ(steps().model()->rowCount(), 0);
    // The new show gets a scene with a step, so there is a place to paste to. Paste stays disabled
    // because the copied steps belonged to the show before.
    theApp()->currentShow()->InsertScene()->InsertStep(false);
    view.updateSceneList();
    EXPECT_FALSE(action("Paste").isEnabled());
}

// A copied step holds levels by address, and the second number of an address is the universe.
// Deleting a universe moves those above it down, and the copy has to follow in both directions,
// although it is in no scene.
TEST_F(QViewEditorTest, CopiedStepsFollowTheirUniverses)
{
    show->SetNbUnivers(3);
    show->GetScene(0)->GetStep(0)->SetDmxValue({7, 3}, 70, nullptr);
    click(steps(), 0);
    trigger("Copy");
    // Pastes behind step 1 and reads the pasted step, which therefore has index 1.
    const auto pastedLevel = [&](const CDmxAddr& address) {
        click(steps(), 0);
        trigger("Paste");
        return int(show->GetScene(0)->GetStep(1)->GetDmxValue(address));
    };
    // push() also carries the command out. Universe 3 becomes universe 2, so the level is looked
    // for there.
    undo.push(new DeleteUniversCommand(1));
    EXPECT_EQ(pastedLevel({7, 2}), 70);
    // The first undo removes the pasted step, the second brings back the deleted universe.
    undo.undo();
    undo.undo();
    EXPECT_EQ(pastedLevel({7, 3}), 70);
}

TEST_F(QViewEditorTest, ASceneKeepsOneStep)
{
    click(steps(), 3, Qt::ShiftModifier);
    EXPECT_FALSE(action("Delete").isEnabled()) << "all are selected";
    click(steps(), 1);
    click(steps(), 2, Qt::ControlModifier);
    trigger("Delete");
    EXPECT_EQ(show->GetScene(0)->GetNumberofStep(), 2);
    // Steps 2 and 3 are gone, so the former step 4 is now number 2 and takes the selection. The
    // step added next copies its hold time of 4 seconds.
    EXPECT_EQ(selectedSteps(), QList({2}));
    trigger("Add");
    EXPECT_EQ(selectedSteps(), QList({3}));
    EXPECT_EQ(show->GetScene(0)->GetStep(2)->GetWaitTime(), ORVTime(4 * 25)) << "like the one before";
}

// "Add" has to go by the step that is selected now and not by a row number remembered from before.
// The three cases follow on from each other, and each starts with the three or four steps that the
// one before has left.
TEST_F(QViewEditorTest, NewStepsGoBehindTheOneThatIsSeen)
{
    const auto addAfter = [this](const char* edit) {
        trigger(edit);
        trigger("Add");
        return selectedSteps();
    };
    click(steps(), 2);
    click(steps(), 3, Qt::ShiftModifier);
    // Steps 3 and 4 are deleted, step 2 is selected, and the new one becomes step 3.
    EXPECT_EQ(addAfter("Delete"), QList({3})) << "the last step was left";
    click(steps(), 0);
    EXPECT_EQ(addAfter("Delete"), QList({2})) << "another one had taken the place";
    // Step 2 is selected. The first click adds step 3 and the second takes it out again, so the
    // list was last clicked at a row that is no longer selected. A new step behind that row would
    // be number 4.
    click(steps(), 2, Qt::ControlModifier);
    click(steps(), 2, Qt::ControlModifier);
    EXPECT_EQ(addAfter("Copy"), QList({3})) << "not behind the step that was let go";
}

TEST_F(QViewEditorTest, StepSettingsWriteOnlyWhatWasEntered)
{
    // Opens the settings for the selected steps, lets the caller enter something, confirms, and
    // returns the fade and hold time of each step in ms. The first time editor of the dialog is
    // the fade time, the second the hold time.
    const auto setUp = [this](const std::function<void(QList<QControlTimeEditor*>)>& enter) {
        DialogUser user;
        user.expectDialog<QDialogStepSettings>([&enter](QDialog& dialog) {
            enter(dialog.findChildren<QControlTimeEditor*>());
            dialog.findChild<QDialogButtonBox*>()->button(QDialogButtonBox::Ok)->click();
        });
        trigger("Settings");
        QList<int> times;
        for (const CORVStep* step : show->GetScene(0)->GetSteps())
            times << step->GetFadeTime().toMSecs() << step->GetWaitTime().toMSecs();
        return times;
    };
    const auto type = [](QControlTimeEditor* editor, const char* time) {
        editor->setFocusAndSelectAll();
        QTest::keyClicks(editor->findChild<QLineEdit*>(), time);
    };
    click(steps(), 1);
    click(steps(), 2, Qt::ShiftModifier);
    // Confirming without an entry must not give both steps the times that the dialog shows, and
    // must leave the undo stack empty.
    EXPECT_EQ(setUp([](const auto&) {}), QList({0, 1000, 0, 2000, 0, 3000, 0, 4000}));
    EXPECT_EQ(undo.count(), 0);
    // Half a second is 12.5 ticks, cut to 12, which are 480 ms. The different hold times of steps
    // 2 and 3 stay as they are.
    EXPECT_EQ(setUp([&type](const auto& times) { type(times[0], "0.5"); }),
              QList({0, 1000, 480, 2000, 480, 3000, 0, 4000}));
    EXPECT_EQ(setUp([&type](const auto& times) { type(times[1], "3"); }),
              QList({0, 1000, 480, 3000, 480, 3000, 0, 4000}))
        << "the time that was shown, for all";
}

TEST_F(QViewEditorTest, AClickBelowTheRowsLetsGoOfThem)
{
    const auto clickBelow = [](const QViewEditorList& list, Qt::KeyboardModifiers modifiers = {}) {
        // The rows don't reach the bottom of the viewport in this test, so its corner is below the
        // last one.
        QTest::mouseClick(list.viewport(), Qt::LeftButton, modifiers, list.viewport()->rect().bottomLeft());
    };
    click(steps(), 2);
    // The step list falls back to the first step instead of an empty selection. The scene list
    // below may be left without one, while the show keeps its current scene.
    clickBelow(steps(), Qt::ControlModifier);
    EXPECT_EQ(selectedSteps(), QList({1})) << "what the faders change goes into some step";
    EXPECT_EQ(steps().currentRow(), 0);

    ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
    click(scenes(), 2);
    clickBelow(scenes());
    EXPECT_TRUE(scenes().selectedRows().isEmpty());
    // Called without the helper, which would complain about a disabled action. With no row
    // selected, nothing may be deleted although the show still has a current scene.
    action("Delete current scene").trigger();
    EXPECT_EQ(undo.count(), 0);
    steps().setFocus();
    scenes().setFocus();
    EXPECT_EQ(show->GetCurrentScene(), show->GetScene(2)) << "the focus comes back and chooses nothing";
    EXPECT_EQ(scenes().currentRow(), -1);
}

TEST_F(QViewEditorTest, StoppingBringsBackTheSelectedStep)
{
    // Reading the output takes a tick as well, since the values are calculated on a tick.
    const auto output = [this] {
        window.tick();
        return show->GetOutputValue(CDmxAddr(1));
    };
    CORVFixture* lamp = patchFixture(*show, show->Keep(dimmedRgb()), {1, 1});
    setLevels(show->GetScene(0)->GetStep(1), lamp, {200});
    trigger("Play scene");
    // The first step lasts 25 ticks and the second 50, so after 30 ticks, and the one in output(),
    // the second step with its level of 200 is on. Step 1 is the selected one and has no level,
    // hence 0 after stopping.
    for (int i = 0; i < 30; ++i)
        window.tick();
    EXPECT_EQ(output(), 200);
    trigger("Stop scene");
    EXPECT_EQ(output(), 0);
}

TEST_F(QViewEditorTest, PlayingLocksTheLists)
{
    auto* status = view.findChild<QControlStatusText*>();
    EXPECT_EQ(status->text(), "Number of steps: 4 - Total time: 00m10s00");
    trigger("Play scene");
    // Without this a tick moves the show but not the status text.
    window.onTick = [this] { view.updateView(); };
    window.tick();
    // One tick of 40 ms has gone by, shown as 04 hundredths. The 10 seconds in the text for the
    // stopped scene are the sum of 1, 2, 3 and 4.
    EXPECT_TRUE(status->text().startsWith("001 / 004 -  Hold time 00m00s04")) << status->text().toStdString();
    for (const char* text : {"Add scene", "Delete current scene", "Set Trigger", "Add", "Copy", "Settings"})
        EXPECT_FALSE(action(text).isEnabled()) << text;
    EXPECT_FALSE(steps().isEnabled());
    trigger("Stop scene");
    EXPECT_EQ(status->text(), "Number of steps: 4 - Total time: 00m10s00");
    EXPECT_TRUE(steps().isEnabled());
    EXPECT_FALSE(action("Record").isEnabled());
}

} // namespace
