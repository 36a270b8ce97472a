/*
 * Operates the channel view with mouse, wheel, keys and remote messages, and checks the selection,
 * the levels that the show puts out and those recorded in its steps. The fixture hands a show to
 * the application and hooks updateView() into ViewWindow::tick(), so a tick first processes the
 * show and then brings the view up to date. Outputs are therefore read after a tick, while a
 * finished movement must be in the selected steps without one. After changing the show's structure
 * or shortcuts, a test calls OnUpdate() before it uses the faders.
 */
#include "views/channels/QViewChannel.h"

#include "Core/commands/fixtures/AddFixtureCommand.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/views/ViewWindow.h"
#include "tests/widgets/FaderHelp.h"
#include "tests/widgets/MouseHelp.h"
#include "widgets/pickers/QControlColorWheel.h"
#include "widgets/pickers/QControlPresets.h"

#include <QDialog>
#include <QLineEdit>
#include <QScreen>
#include <QScrollBar>
#include <QTabBar>
#include <QTest>
#include <QUndoStack>
#include <QWheelEvent>
#include <gtest/gtest.h>

namespace {

using namespace ShowBuilder;

// Two lamps of four channels from address 1 on, and two steps of which the first is selected.
class QViewChannelTest : public testing::Test
{
protected:
    QViewChannelTest()
    {
        auto owned = std::make_unique<CORVShow>();
        // The application takes the show over below; this pointer and those to lamps and steps are
        // valid only until the show is replaced.
        show = owned.get();
        CZFLFixture* type = show->Keep(dimmedRgb());
        lamp = patchFixture(*show, type, {1, 1});
        otherLamp = patchFixture(*show, type, {5, 1});
        CORVScene* scene = show->InsertScene();
        step = addStep(scene, 0, 25);
        addStep(scene, 0, 25);
        show->SetCurrentScene(scene);
        theApp()->replaceShow(std::move(owned));

        // Has to be set before the first tick() below, which already relies on it to update the
        // view.
        window.onTick = [this] { view.updateView(); };
        view.resize(1000, 500);
        view.show();
        view.OnUpdate();
        fitFaders(view);
        window.tick();
    }

    // Counts on the faders being found in the order of their addresses: address 1 is at index 0.
    // It gives the fader of the universe on display, whichever that is.
    QControlChannel& fader(int address) const { return *view.findChildren<QControlChannel*>().at(address - 1); }
    QList<int> selection() const
    {
        QList<int> addresses;
        for (const QControlChannel* fader : view.findChildren<QControlChannel*>())
            if (fader->hasFocusMark()) addresses += fader->channel()->address.GetAddress();
        return addresses;
    }
    void press(int address, Qt::KeyboardModifiers modifiers = {}) const
    {
        // A click on the number only selects; other places on a fader can open a picker, edit the
        // value or take hold of the handle.
        QTest::mouseClick(&fader(address), Qt::LeftButton, modifiers, kNumber);
    }
    void drag(int address, int level, Qt::KeyboardModifiers modifiers = {}) const
    {
        dragFader(fader(address), level, modifiers);
    }
    uchar output(int address) const { return show->GetOutputValue(CDmxAddr(address)); }

    static constexpr QPoint kNumber{16, 8};
    static constexpr QPoint kValue{16, 28};

    // The order of these members matters: the view is destroyed before the window, whose
    // destructor takes the show away from the application.
    ViewWindow window{EditorTab};
    QViewChannel view;
    QUndoStack& undo = *theApp()->undoStack();
    CORVShow* show;
    CORVFixture* lamp;
    CORVFixture* otherLamp;
    CORVStep* step;
};

// The faders are painted by their banks, in strips: no old handle or digit may stay behind.
TEST_F(QViewChannelTest, WhatIsRepaintedInStripsIsWhatAFullRepaintShows)
{
    const auto onScreen = [this] {
        QCoreApplication::processEvents();
        return view.screen()->grabWindow(view.winId()).toImage();
    };
    QImage previous = onScreen();
    for (const int step : {1, 37, 200}) {
        // Goes through 1, 3, 4, 6, 7, 9 and so on, so changed faders have unchanged neighbours
        // such as 2, 5 and 8. The cast lets the sums wrap at 256.
        for (int address = 1; address <= 40; address += address % 3 + 1)
            fader(address).setValue(uchar(fader(address).value() + step * address));
        // Marked in the second round and unmarked in the third, so both the appearance and the
        // removal of the mark are repainted, on a fader whose level stays.
        fader(2).setFocusMark(step == 37);
        const QImage inStrips = onScreen();
        // Without a visible change the comparison with the full repaint would prove nothing.
        EXPECT_FALSE(inStrips == previous) << step;
        view.repaint();
        previous = onScreen();
        EXPECT_TRUE(inStrips == previous) << step;
    }
}

TEST_F(QViewChannelTest, RecordsAMovementThatNoTickHasSeen)
{
    drag(2, 200);
    EXPECT_EQ(step->GetDmxValue({2, 1}), 200);
    window.tick();
    drag(2, 90);
    EXPECT_EQ(step->GetDmxValue({2, 1}), 90);
    // A free channel, in the step at once.
    drag(300, 50);
    EXPECT_EQ(step->GetDmxValue({300, 1}), 50);

    // Three drags on two channels have become one command, so a single undo takes channel 2 from
    // 90 to 0, not back to 200.
    ASSERT_EQ(undo.count(), 1);
    undo.undo();
    EXPECT_EQ(step->GetDmxValue({2, 1}), 0);
    undo.redo();
    EXPECT_EQ(step->GetDmxValue({2, 1}), 90);
    EXPECT_EQ(step->GetDmxValue({1, 1}), 0);
}

TEST_F(QViewChannelTest, KeepsWhatTheStepLitBeforeTheFixtureCame)
{
    // The lamp added next has four channels from 300 on, so 302 lies inside it and already holds a
    // level.
    drag(302, 50);
    undo.push(new AddFixtureCommand(lamp->GetZFLFixture(), {300, 1}, 1, 1));
    view.OnUpdate();
    drag(300, 100);
    window.tick();
    EXPECT_EQ(output(300), 100);
    EXPECT_EQ(output(302), 50);
    // Takes 300 back to 0 but must leave 302 at 50, as that was lit before the fixture came.
    undo.undo();
    window.tick();
    EXPECT_EQ(output(300), 0);
    EXPECT_EQ(output(302), 50);
}

TEST_F(QViewChannelTest, RecordsWhatWasTypedOrTurnedBeforeAnotherFaderIsTouched)
{
    view.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
    press(1);
    QTest::mouseDClick(&fader(1), Qt::LeftButton, {}, kValue);
    // The edit field is a child of the fader's parent, not of the fader. No Enter is typed: the
    // press on another fader has to store the 77.
    QTest::keyClicks(fader(1).parentWidget()->findChild<QLineEdit*>(), "77");
    press(5);
    EXPECT_EQ(step->GetDmxValue({1, 1}), 77);

    // One notch of the wheel, 120 in Qt's units, raises the level from 0 to the 6 that is expected
    // below.
    QWheelEvent wheel(kValue, fader(5).mapToGlobal(kValue), {}, {0, 120}, Qt::NoButton, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(&fader(5), &wheel);
    // Sent by hand, since the wheel event was delivered without moving a real pointer that could
    // leave the fader.
    QEvent leave(QEvent::Leave);
    QApplication::sendEvent(&fader(5), &leave);
    press(2);
    EXPECT_EQ(step->GetDmxValue({5, 1}), 6);
}

TEST_F(QViewChannelTest, AClickThatOnlySelectsIsNoEdit)
{
    drag(1, 120);
    undo.undo();
    press(1);
    press(300);
    // A push onto an undo stack drops the commands that could be redone, so this shows that
    // neither press pushed one.
    EXPECT_TRUE(undo.canRedo());
}

TEST_F(QViewChannelTest, RecordsIntoAllSelectedSteps)
{
    CORVStep* second = show->GetCurrentScene()->GetStep(1);
    // Adds the second step to the selection; the first stays in it, and one command covers both.
    show->SelectStep(second, true);
    drag(1, 120);
    EXPECT_EQ(step->GetDmxValue({1, 1}), 120);
    EXPECT_EQ(second->GetDmxValue({1, 1}), 120);
    EXPECT_EQ(undo.count(), 1);
}

// A beam without a dimmer channel has a dimmer of its own, in the show and in the step.
TEST_F(QViewChannelTest, RecordsTheLevelAsItIsSetOnADimmedLamp)
{
    CORVFixture* bar = patchFixture(*show, show->Keep(library({channel(CZFLChannel::Red)})), {20, 1});
    step->GetFixtureDmx().SetFixtureDimmer(bar, 0, 0);
    show->LoadStep(step);
    view.OnUpdate();
    // The lamp's own dimmer was loaded with 0. If it still scaled the red channel, the output
    // would stay at 0 instead of reaching 200.
    drag(20, 200);
    window.tick();
    EXPECT_EQ(output(20), 200);
    EXPECT_EQ(step->GetDmxValue({20, 1}), 200);
}

// A fader in a bank has its updates off, which its children must not take over.
TEST_F(QViewChannelTest, AFadersPickerIsPainted)
{
    QTest::mouseClick(&fader(2), Qt::LeftButton, {}, FaderFace::kNameArea.center());
    QWidget* picker = QApplication::activePopupWidget();
    ASSERT_TRUE(picker);
    EXPECT_TRUE(picker->updatesEnabled());
    picker->close();
}

TEST_F(QViewChannelTest, AFadersPickerChangesOnlyWhatMovedInEachStep)
{
    CORVStep* second = show->GetCurrentScene()->GetStep(1);
    setLevels(step, lamp, {255, 0, 200, 100});
    setLevels(second, lamp, {255, 200, 0, 0});
    show->SelectStep(second, true);
    QTest::mouseClick(&fader(2), Qt::LeftButton, {}, FaderFace::kNameArea.center());
    auto* wheel = qobject_cast<QControlColorWheel*>(QApplication::activePopupWidget());
    ASSERT_TRUE(wheel);
    // The arc on the right has the brightness, half of it in the middle.
    ::drag(*wheel, wheel->pointAt(45, 45), wheel->pointAt(0, 45));
    wheel->close();
    // Each step keeps its own hue and only its brightness changes: 200 and 100 become 127 and 63,
    // still two to one, and the red of 200 becomes 127. The tolerance of 4 allows for the coarse
    // steps of mouse positions.
    for (const auto& [each, red, green, blue] : {std::tuple{step, 0, 127, 63}, {second, 127, 0, 0}}) {
        EXPECT_NEAR(each->GetDmxValue({2, 1}), red, 4);
        EXPECT_NEAR(each->GetDmxValue({3, 1}), green, 4);
        EXPECT_NEAR(each->GetDmxValue({4, 1}), blue, 4);
    }
}

// The colour picker sets the white channel as well.
TEST_F(QViewChannelTest, RecordsAllChannelsOfAChosenColor)
{
    CZFLFixture* type = show->Keep(library({channel(CZFLChannel::Red), channel(CZFLChannel::Green),
                                            channel(CZFLChannel::Blue), channel(CZFLChannel::MixColor)}));
    CORVFixture* bar = patchFixture(*show, type, {20, 1});
    view.OnUpdate();
    press(20);
    // Stands in for the picker: the first signal brings the colour, and the second follows it as
    // the change of value. The fourth level expected below, 128, equals the smallest of red, green
    // and blue.
    emit fader(20).colorChanging(bar->GetBeam(0), QColor(255, 128, 128));
    emit fader(20).valueChanged(nullptr);
    window.tick();
    const int levels[] = {255, 128, 128, 128};
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(step->GetDmxValue(CDmxAddr(20 + i)), levels[i]);
        EXPECT_EQ(output(20 + i), levels[i]);
    }
}

// Otherwise the fader would go there, and the gobo wouldn't turn.
TEST_F(QViewChannelTest, APresetOfThePickerIsPutInForce)
{
    CORVFixture* spot = patchFixture(*show, show->Keep(turningGobos()), {20, 1});
    view.OnUpdate();
    // Used in both tabs. A failing ASSERT_TRUE leaves only this lambda, not the whole test.
    const auto turn = [&] {
        QTest::mouseClick(&fader(21), Qt::LeftButton, {}, FaderFace::kNameArea.center());
        auto* picker = qobject_cast<QControlPresets*>(QApplication::activePopupWidget());
        ASSERT_TRUE(picker);
        click(*picker, picker->pointAt(330, 85));
        picker->close();
        window.tick();
        EXPECT_EQ(output(20), 20);
        EXPECT_EQ(output(21), 128);
    };
    turn();
    EXPECT_EQ(step->GetDmxValue({20, 1}), 20);
    EXPECT_EQ(undo.count(), 1);

    undo.undo();
    window.tab = LiveTab;
    show->Play();
    // Now the turning channel has a fixed level of its own, and the preset must still bring 128 to
    // it while the show plays.
    show->SetOutMode(spot->GetPatchChannel(1), CPatchChannel::FixedLevel);
    window.tick();
    // Paints the fader at once, without waiting for the event loop, so that the click meets it as
    // it looks with its out mode.
    fader(21).grab();
    turn();
}

TEST_F(QViewChannelTest, RecordsWhatAMidiFaderChangedJustBeforeAPress)
{
    CControlMessage message;
    // A MIDI control change for controller 3 with the value 100, which is expected as level 200:
    // twice the MIDI value.
    message.setMidiBytes(0xB0, 3, 100);
    show->GetPatchChannel({3, 1})->midiShortcut = message;
    view.OnUpdate();
    theApp()->eRemoteMsgReceived(message);
    // No tick comes between the message and this press, so the press itself has to record the
    // pending change.
    press(7);
    EXPECT_EQ(step->GetDmxValue({3, 1}), 200);
}

TEST_F(QViewChannelTest, ALearnedCommandWorksInEveryUniverse)
{
    show->SetNbUnivers(2);
    CControlMessage message;
    message.setMidiBytes(0xB0, 3, 100);
    show->GetPatchChannel({3, 2})->midiShortcut = message;
    view.OnUpdate();
    theApp()->eRemoteMsgReceived(message);
    // Ends the change without a press on another fader. The message was learned for channel 3 of
    // the second universe, and the level has to arrive there.
    view.finishChange();
    EXPECT_EQ(step->GetDmxValue({3, 2}), 200);
}

// What the scene puts out at the moment must not get into the step.
TEST_F(QViewChannelTest, RecordsNothingWhilePlaying)
{
    press(1);
    show->Play();
    // Written straight into the step, past the undo stack, so a count of 0 below speaks for the
    // drag alone. Had the drag been recorded, channel 1 would be 200 instead of 10.
    setLevels(step, lamp, {10, 20, 30, 40});
    window.tick();
    drag(1, 200);
    EXPECT_EQ(step->GetDmxValue({1, 1}), 10);
    EXPECT_EQ(undo.count(), 0);
}

TEST_F(QViewChannelTest, CtrlDragMovesTheWholeSelection)
{
    press(10);
    press(20, Qt::ShiftModifier);
    // Filled beforehand, so that an empty list below proves that the signal came, and came without
    // fixtures.
    QList<CORVFixture*> changed{lamp};
    QObject::connect(&view, &QViewChannel::fixtureDataChanged,
                     [&](const QList<CORVFixture*>& fixtures) { changed = fixtures; });
    drag(15, 77, Qt::ControlModifier);
    window.tick();
    for (int address = 1; address <= 512; ++address)
        ASSERT_EQ(output(address), address >= 10 && address <= 20 ? 77 : 0) << address;
    // No fixture is among them.
    EXPECT_TRUE(changed.isEmpty());

    press(1);
    press(2, Qt::ControlModifier);
    press(5, Qt::ControlModifier);
    // Channels 1 and 2 belong to the first lamp and 5 to the other, yet each lamp is expected
    // once. Fader 5 is already selected, and a drag with Ctrl must not take it out.
    drag(5, 30, Qt::ControlModifier);
    EXPECT_EQ(changed, QList({lamp, otherLamp}));
}

TEST_F(QViewChannelTest, ADialogThatOpensEndsADrag)
{
    ::press(fader(10), handleAt(0));
    fader(20).startLearning({CControlMessage::Midi}); // its "Waiting command..." lets the user go on
    window.tick();
    // The button is held from the press on. The opening dialog must end the drag at 100 and record
    // it, so the later move to 200, without any release, has no effect.
    moveTo(fader(10), handleAt(100));
    QDialog dialog(&view); // gets the release
    dialog.open();
    window.tick();
    EXPECT_EQ(undo.count(), 1);
    moveTo(fader(10), handleAt(200));
    window.tick();
    EXPECT_NEAR(output(10), 100, 1);
}

// Wherever the fader is pressed: on the track and on the handle, too.
TEST_F(QViewChannelTest, SelectingMoreChangesNoLevel)
{
    drag(10, 200);
    window.tick();
    // A click at the height of level 100 would set that level if it counted as a drag; channel 12
    // has to stay at 0.
    QTest::mouseClick(&fader(12), Qt::LeftButton, Qt::ControlModifier, handleAt(100));
    // The range starts at 12, the fader pressed last, and adds 13 and 14, while 10 stays selected.
    QTest::mouseClick(&fader(14), Qt::LeftButton, Qt::ShiftModifier, handleAt(0));
    EXPECT_EQ(selection(), QList({10, 12, 13, 14}));
    window.tick();
    for (int address = 1; address <= 512; ++address)
        ASSERT_EQ(output(address), address == 10 ? 200 : 0) << address;
}

TEST_F(QViewChannelTest, SelectsWithCtrlAndShift)
{
    press(8, Qt::ShiftModifier);
    EXPECT_EQ(selection(), QList<int>()) << "there is nothing to select from here to";
    press(30);
    press(12);
    press(14, Qt::ControlModifier);
    EXPECT_EQ(selection(), QList({12, 14}));
    // The range also works downwards, from 14 to 10, and takes in 12, which is already selected.
    press(10, Qt::ShiftModifier);
    EXPECT_EQ(selection(), QList({10, 11, 12, 13, 14}));
    // The same channel of every lamp of the type.
    press(7);
    // Shift on the fader that was pressed last spans no range. Channel 7 is the third of the
    // second lamp, which starts at 5, so the third of the first lamp, 3, joins it.
    press(7, Qt::ShiftModifier);
    EXPECT_EQ(selection(), QList({3, 7}));
}

TEST_F(QViewChannelTest, ShowsOneUniverseAtATime)
{
    show->SetNbUnivers(3);
    view.OnUpdate();
    auto* tabs = view.findChild<QTabBar*>();
    ASSERT_EQ(tabs->count(), 3);
    press(9);
    tabs->setCurrentIndex(2);
    EXPECT_EQ(selection(), QList<int>()) << "a change would go to channels that nobody sees";
    EXPECT_EQ(fader(9).channel(), show->GetPatchChannel({9, 3}));

    auto* bar = view.findChild<QScrollArea*>()->horizontalScrollBar();
    // Universe 3 is on display, so an address in universe 1 must not move the bar.
    view.scrollToAddress({100, 1});
    EXPECT_EQ(bar->value(), 0);
    view.scrollToAddress({100, 3});
    // Fader 100 has 99 faders of 33 pixels on its left: 99 * 33 = 3267.
    EXPECT_EQ(bar->value(), 3267);
    // 13 pixels past the left edge of fader 100; the view has to settle on a whole fader again.
    bar->setValue(3280);
    EXPECT_EQ(fader(100).mapTo(&view, {}).x(), view.findChild<QScrollArea*>()->viewport()->mapTo(&view, {}).x())
        << "no fader is cut at the left edge";
    view.scrollToAddress({512, 3});
    EXPECT_FALSE(fader(512).visibleRegion().isEmpty());
    EXPECT_EQ(fader(512).visibleRegion().boundingRect().width(), QControlChannel::kWidth);

    view.OnUpdate();
    EXPECT_EQ(tabs->currentIndex(), 2);
    EXPECT_EQ(fader(1).channel()->address, CDmxAddr(1, 3));
}

TEST_F(QViewChannelTest, LaysOutModeLevelsOverTheSceneInTheLiveTab)
{
    window.tab = LiveTab;
    show->Play();
    lamp->GetPatchChannel(0)->outMode = CPatchChannel::FixedLevel;
    show->AddOutModeChannel(lamp->GetPatchChannel(0));
    window.tick();
    // The fader is lower by its out-mode button.
    QControlChannel& dragged = fader(1);
    dragged.grab();
    press(1);
    dragged.changeValue(200);
    window.tick();
    EXPECT_EQ(output(1), 200);
    // The test gives an out mode to the first channel only, but the colour has to be put out on
    // the other three as well, over the playing scene and without an undo command.
    emit fader(2).colorChanging(lamp->GetBeam(0), QColor(10, 20, 30));
    window.tick();
    EXPECT_EQ(output(2), 10);
    EXPECT_EQ(output(4), 30);
    EXPECT_EQ(undo.count(), 0);
}

// Faders out of sight don't follow the output.
TEST_F(QViewChannelTest, ALearnedKeyChangesTheLevelThatIsPutOut)
{
    CControlMessage key;
    key.setKeyboard("k", 0);
    show->GetPatchChannel({400, 1})->keyShortcut = key;
    view.OnUpdate();
    show->SetDmxValue({400, 1}, 100);
    window.tick();
    // The mouse moves up by 5 pixels, twice within a tick.
    key.value = -5;
    // Both messages come before the tick, and the second has to build on the first: 100 + 5 + 5 =
    // 110. Starting twice from the level last put out would give 105.
    theApp()->eRemoteMsgReceived(key);
    theApp()->eRemoteMsgReceived(key);
    window.tick();
    EXPECT_EQ(output(400), 110);
}

TEST_F(QViewChannelTest, TheShiftThatTypesALearnedKeySelectsNoRange)
{
    CControlMessage key;
    key.setKeyboard("A", -5);
    show->GetPatchChannel({9, 1})->keyShortcut = key;
    view.OnUpdate();
    press(3);
    // Sent to the window rather than to a fader, with Shift down as for typing a capital. Taken as
    // a range, it would select 3 to 9 instead of just 3 and 9.
    QTest::keyPress(view.windowHandle(), Qt::Key_A, Qt::ShiftModifier);
    theApp()->eRemoteMsgReceived(key);
    QTest::keyRelease(view.windowHandle(), Qt::Key_A);
    EXPECT_EQ(selection(), QList<int>({3, 9}));
    window.tick();
    // Only the learned channel moves, by the 5 of the message, although 3 is selected too.
    EXPECT_EQ(output(9), 5);
    EXPECT_EQ(output(3), 0);
}

TEST_F(QViewChannelTest, LetsGoOfTheOldShow)
{
    press(1);
    // Leaves a change unfinished, so that the view still has something of the old show in hand
    // when that is replaced.
    fader(1).changeValue(9);
    theApp()->replaceShow(std::make_unique<CORVShow>());
    // From here on show, lamp and step point into the old show, so the test asks the application
    // for the current one.
    EXPECT_EQ(fader(1).channel(), nullptr);
    view.updateView();
    view.OnUpdate();
    press(3);
    drag(3, 200);
    window.tick();
    EXPECT_EQ(theApp()->currentShow()->GetOutputValue(CDmxAddr(3)), 200);
}

} // namespace
