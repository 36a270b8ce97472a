/*
 * Sends the gestures of the preset pickers through the scene builder and reads what reaches the
 * lamps, the selected step and the live output. In the editor a finished gesture is recorded in
 * the step and can be undone; with the show playing it changes the output and leaves the undo
 * stack alone. The lamps come from a selection on the plan, or from the pen and the bucket, which
 * paint with what was picked before. Pickers follow the lamps at a tick, so several tests need one
 * before the next nudge.
 */
#include "scenebuilder/panels/presets/QControlPresetsDimmer.h"
#include "tests/scenebuilder/BuilderTest.h"
#include "tests/widgets/MouseHelp.h"
#include "widgets/pickers/QControlColorWheel.h"
#include "widgets/pickers/QControlPanTilt.h"

#include <QColorDialog>

namespace {

using Values = std::vector<int>;

// Reaches the pickers on the page that is shown and plays gestures on them, either by their
// signals or with the mouse.
class Presets : public BuilderTest
{
protected:
    // Looks on the current page of the categories, so a test for another kind of lamp must change
    // the page first. The page must hold such a picker, as the pointer is followed unchecked.
    template <class Picker>
    Picker& picker() const
    {
        return *categories().currentWidget()->findChild<Picker*>();
    }

    // Whole gestures, without a tick before their end.
    void pickColor(const RangeColor& color, ColorPart part = ColorPart::Whole) const
    {
        // The first signal carries the value while it is being dragged and says which part counts;
        // the second ends the gesture.
        emit picker<QControlColorWheel>().colorChanging(color, part);
        emit picker<QControlColorWheel>().colorChanged(color);
    }
    void pickPosition(const RangePoint& position, PositionPart part = PositionPart::Both) const
    {
        emit picker<QControlPanTilt>().positionChanging(position, part);
        emit picker<QControlPanTilt>().positionChanged(position);
    }
    void pickDimmer(const RangeValue& value) const
    {
        emit picker<QControlPresetsDimmer>().dimmerChanging(nullptr, value);
        emit picker<QControlPresetsDimmer>().dimmerChanged(nullptr, value);
    }

    // Switches to the live tab and starts the show. The tick lets the builder and the output take
    // up the new state before a test goes on.
    void playLive()
    {
        window.tab = LiveTab;
        show().Play();
        window.tick();
    }
    // As far as a hand nudges a lamp.
    void nudgePad() const
    {
        auto& pad = picker<QControlPanTilt>();
        // Ten pixels to the right turn the pan by 250, at 25 a pixel, and leave the tilt as it is.
        drag(pad, pad.rect().center() + QPoint(7, 20), pad.rect().center() + QPoint(17, 20));
    }

    // Loads the step into the lamps before reading them, so the values are those recorded and not
    // what the gesture left on the lamps.
    static Values recorded(const std::function<int(const CORVFixtureBeam&)>& value)
    {
        show().LoadStep(&step());
        return forAll(value);
    }
    // Qt gives -1 for black, white and grey, which have no hue.
    static int hue(const CORVFixtureBeam& beam) { return beam.GetColor().hue(); }
};

TEST_F(Presets, FansAreSpreadInSelectionOrderAndRecorded)
{
    open({kSpot, kSpot, kSpot, kSpot});
    trigger("Select all fixtures");
    trigger("Linear fan from center");
    pickDimmer({0, 255});
    // Four lamps share 0 to 255 in steps of 85. The fan from the centre gives the outer two 0 and
    // 85 and the inner two 170 and 255.
    EXPECT_EQ(recorded(&CORVFixtureBeam::GetDimmer), (Values{0, 170, 255, 85}));

    trigger("Linear fan from start");
    trigger("Invert index");
    pickPosition({{5, 1000}, {60005, 1000}});
    // Only the tilt of this gesture counts; the pan of 0 in it must not disturb the fan set
    // before.
    pickPosition({{0, 40000}, {0, 40000}}, PositionPart::Tilt);
    EXPECT_EQ(recorded(&CORVFixtureBeam::GetPan), (Values{60005, 40005, 20005, 5}));
    EXPECT_EQ(recorded(&CORVFixtureBeam::GetTilt), Values(4, 40000));

    // A single undo takes back all the gestures above, as far as the dimmer picked first.
    theApp()->undoStack()->undo();
    EXPECT_EQ(recorded(&CORVFixtureBeam::GetDimmer), Values(4, 0));
}

TEST_F(Presets, OneAxisLeavesTheOtherAloneOnASwappedFixture)
{
    open({kSpot});
    fixture(0).SetSwapPanTilt(true);
    fixture(0).SetInvertPan(true);
    trigger("Select all fixtures");
    pickPosition({{1000, 2000}, {1000, 2000}});
    // The tilt of 0 is to be ignored. With the axes swapped, mixing them up would change the wrong
    // one.
    pickPosition({{3000, 0}, {3000, 0}}, PositionPart::Pan);
    EXPECT_EQ(beam(0).GetPanTilt(), QPoint(3000, 2000));
    EXPECT_EQ(step().GetDmxValue(CDmxAddr(1)), 2000 >> 8) << "the pan channel carries the tilt";
}

TEST_F(Presets, AHangingHeadIsAimedInLiveAsInTheEditor)
{
    open({kSpot});
    fixture(0).SetSwapPanTilt(true);
    fixture(0).SetInvertPan(true);
    playLive();
    trigger("Select all fixtures");
    pickPosition({{3000, 2000}, {3000, 2000}});
    window.tick();
    EXPECT_EQ(show().GetOutputValue(CDmxAddr(1)), 2000 >> 8);
    // Swapping sends the pan to the other channel pair, and inverting turns 3000 into 62535, whose
    // upper byte is 244.
    EXPECT_EQ(show().GetOutputValue(CDmxAddr(3)), (0xFFFF - 3000) >> 8);
}

TEST_F(Presets, HuesTurnUpwards)
{
    open({kPar, kPar, kPar});
    trigger("Select all fixtures");
    pickColor({Qt::magenta, Qt::yellow});
    // From magenta at 300 the hue rises through 360 to yellow at 60, so the middle lamp is red.
    // Taking the numbers downwards would give 180.
    EXPECT_EQ(recorded(hue), (Values{300, 0, 60}));
    pickColor({Qt::white, Qt::blue}, ColorPart::Hue);
    EXPECT_EQ(recorded(hue), Values(3, 240)) << "white has no hue of its own";
    // Only the green of 255 is taken, so the blue lamps become cyan, hue 180. The start of the
    // range is no valid colour here and the nines are ignored.
    pickColor({{}, QColor(9, 255, 9)}, ColorPart::Green);
    EXPECT_EQ(recorded(hue), Values(3, 180));
}

TEST_F(Presets, AFanOfBrightnessLightsDarkLamps)
{
    open({kPar, kPar, kPar});
    trigger("Select all fixtures");
    // Black lamps have no colour to brighten, so they take the hue and saturation of the picked
    // one.
    pickColor({QColor::fromHsv(120, 255, 50), QColor::fromHsv(120, 255, 250)}, ColorPart::Brightness);
    EXPECT_EQ(recorded([](const CORVFixtureBeam& lamp) { return lamp.GetColor().value(); }), (Values{50, 150, 250}));
    // Now the lamps are green themselves, so the red of the wheel must not replace their hue.
    pickColor({Qt::red, Qt::red}, ColorPart::Brightness);
    EXPECT_EQ(recorded(hue), Values(3, 120));
}

TEST_F(Presets, SaturationGivesWhiteTheHueOfTheWheel)
{
    open({kPar});
    trigger("Select all fixtures");
    pickColor({Qt::white, Qt::white});
    pickColor({Qt::red, Qt::red}, ColorPart::Saturation);
    EXPECT_EQ(beam(0).GetColor().name(), "#ff0000");
}

// Whatever selects another step or changes its levels.
TEST_F(Presets, ThePickersShowTheSelectedStep)
{
    open({kSpot});
    trigger("Select all fixtures");
    CORVStep* first = &step();
    pickPosition({{9000, 9000}, {9000, 9000}});
    CORVStep* second = show().GetCurrentScene()->InsertStep(false);
    show().SelectStep(second, false);
    // The tick lets the pad take up the new step, where the head is at 0. With the old 9000 still
    // in the pad, the nudge would give 9250.
    window.tick();
    nudgePad();
    EXPECT_EQ(beam(0).GetPanTilt(), QPoint(250, 0));

    show().SelectStep(first, false);
    pickPosition({{500, 500}, {500, 500}});
    // Undo changes the levels without selecting a step; the pad must follow that too, from 500
    // back to 9000.
    theApp()->undoStack()->undo();
    window.tick();
    nudgePad();
    EXPECT_EQ(beam(0).GetPanTilt(), QPoint(9250, 9000));
}

// They are cleared then, but a nudge must not throw the head into the corner.
TEST_F(Presets, AClearedPadMovesTheHeadFromWhereItIs)
{
    open({kSpot});
    trigger("Select all fixtures");
    pickPosition({{9000, 9000}, {9000, 9000}});
    trigger("Reset");
    nudgePad();
    EXPECT_EQ(beam(0).GetPanTilt(), QPoint(9250, 9000));
    playLive();
    nudgePad();
    // In live the nudge reaches the lamp with the next output. It adds 250 to the 9250 of the
    // nudge before.
    window.tick();
    EXPECT_EQ(beam(0).GetPanTilt(), QPoint(9500, 9000));
}

// Meanwhile a MIDI fader, or the app, moves another channel.
TEST_F(Presets, APickerThatIsDraggedIsNotRefreshed)
{
    open({kSpot, kSpot, kSpot});
    trigger("Select all fixtures");
    auto& pad = picker<QControlPanTilt>();
    // A drag in two moves with a refresh between them. It ends 23 pixels from the grip, worth 575.
    const auto dragMeanwhile = [&] {
        const QPoint grip = pad.rect().center() + QPoint(7, 20);
        press(pad, grip);
        moveTo(pad, grip + QPoint(13, 0));
        builder->OnFixtureDataChanged();
        moveTo(pad, grip + QPoint(23, 0));
        release(pad, grip + QPoint(23, 0));
    };
    pad.setPositions({30000, 9000}, {10000, 9000});
    dragMeanwhile();
    // Both ends of the fan have moved by 575 and the middle with them. A refresh in mid-drag would
    // have replaced the fan by the position of one lamp.
    EXPECT_EQ(recorded(&CORVFixtureBeam::GetPan), (Values{10575, 20575, 30575}));
    window.tick();
    EXPECT_EQ(pad.positions().start, QPoint(30575, 9000)) << "afterwards it shows the last lamp";

    playLive();
    dragMeanwhile();
    window.tick();
    // The pad held a single position by then, so all three lamps get 30575 + 575.
    EXPECT_EQ(forAll(&CORVFixtureBeam::GetPan), Values(3, 31150));

    // The button is pressed and not released on the pad. A tick must notice that the dialog took
    // over, or the pad would stay shut to refreshes.
    press(pad, pad.rect().center() + QPoint(7, 20));
    QDialog message(builder); // gets the release
    message.open();
    window.tick();
    EXPECT_FALSE(pad.isInHand());
}

TEST_F(Presets, ADialogThatCtrlOpensEndsTheFan)
{
    open({kSpot});
    builder->activateWindow();
    auto& pad = picker<QControlPanTilt>();
    pad.setFocus();
    QKeyEvent press(QEvent::KeyPress, Qt::Key_Control, {});
    // Goes to the window and not to the pad, so the pad must hear of the key from there.
    QApplication::sendEvent(builder, &press);
    EXPECT_TRUE(pad.isRangeMode());
    QDialog dialog; // gets the release
    dialog.show();
    QApplication::setActiveWindow(&dialog);
    EXPECT_FALSE(pad.isRangeMode());
}

TEST_F(Presets, CancelOfTheColourDialogLeavesAllAsItWas)
{
    open({kPar, kPar});
    trigger("Select all fixtures");
    pickColor({Qt::red, Qt::green});
    auto& wheel = picker<QControlColorWheel>();
    const int commands = theApp()->undoStack()->count();
    // Both ways of changing a lamp are tried: the editor, with its step and undo stack, and the
    // playing show, with its out modes.
    for (const bool isLive : {false, true}) {
        if (isLive) playLive();
        const QByteArray outModes = show().GetOutModeState();
        click(wheel, wheel.rect().center());
        auto* dialog = wheel.findChild<QColorDialog*>();
        // Changes the wheel at once, before the dialog is accepted; this is what reject() has to
        // take back.
        dialog->setCurrentColor(Qt::blue);
        EXPECT_EQ(wheel.colors().end, QColor(Qt::blue));
        dialog->reject();
        window.tick();
        EXPECT_EQ(forAll(hue), (Values{0, 120})) << isLive;
        EXPECT_EQ(show().GetOutModeState(), outModes);
        EXPECT_NE(wheel.colors().end, QColor(Qt::blue));
    }
    EXPECT_EQ(theApp()->undoStack()->count(), commands);
    wheel.setColor(Qt::blue);
    // The dialog is already closed, so finishing the changes must not put the wheel back to its
    // former colours.
    theApp()->finishChanges();
    EXPECT_EQ(wheel.colors().end, QColor(Qt::blue)) << "it was closed before";
}

TEST_F(Presets, ARingSetsAndRecordsBothBytes)
{
    open({kSpot});
    categories().setCurrentIndex(1);
    CZFLChannel* coarse = fixture(0).GetZFLChannel(0);
    QControlPresets& ring = picker<QControlPresets>();
    emit ring.presetChanging(coarse, nullptr, {128, 128});
    emit ring.presetChanged(coarse, nullptr, {128, 128});
    // 128 in the coarse byte and 128 in the fine one make 128 * 256 + 128 = 32896.
    EXPECT_EQ(recorded(&CORVFixtureBeam::GetPan), Values{32896});
}

TEST_F(Presets, APresetIsPutInForceByTheRingAndByThePen)
{
    open({});
    CZFLFixture* type = show().Keep(ShowBuilder::turningGobos());
    for (const int address : {1, 11})
        ShowBuilder::patchFixture(show(), type, CDmxAddr(address))->SetPosition({100 + 10 * address, 100});
    builder->OnUpdate();
    settle();
    categories().setCurrentIndex(1);
    // Picks a preset of the second channel. What it does depends on whether lamps are selected or
    // the pen is in hand, so it serves for both.
    const auto turnGobo = [&] {
        CZFLChannel* rotation = type->GetChannel(1);
        QControlPresets& ring = picker<QControlPresets>();
        emit ring.presetChanging(rotation, rotation->GetPreset(2), {128, 128});
        emit ring.presetChanged(rotation, rotation->GetPreset(2), {128, 128});
    };
    dragOnPlan({centreOf(0)});
    turnGobo();
    trigger("Pen");
    turnGobo();
    dragOnPlan({centreOf(1)});
    for (const int address : {1, 11}) {
        // The ring was given 128 for the second channel alone. The 20 in the first comes with the
        // preset, which needs that level there to be in force.
        EXPECT_EQ(step().GetDmxValue(CDmxAddr(address)), 20);
        EXPECT_EQ(step().GetDmxValue(CDmxAddr(address + 1)), 128);
    }
}

TEST_F(Presets, APlayingShowGetsOutModesUntilReset)
{
    open({kPar});
    playLive();
    trigger("Select all fixtures");
    pickColor({Qt::green, Qt::green});
    window.tick();
    EXPECT_EQ(show().GetOutputValue(CDmxAddr(2)), 255);
    EXPECT_EQ(theApp()->undoStack()->count(), 0);
    trigger("Reset");
    window.tick();
    // Without the out mode the step shows through again, and it was not changed.
    EXPECT_EQ(show().GetOutputValue(CDmxAddr(2)), 0);
}

TEST_F(Presets, ThePenPaintsWithTheSlotOfItsButton)
{
    open({kPar, kPar, kPar});
    trigger("Pen");
    pickColor({Qt::green, Qt::green});
    // The colour went into the first slot, which belongs to the left button. The right one paints
    // with the second and must leave no command while that is empty.
    dragOnPlan({centreOf(0), centreOf(1)}, Qt::RightButton);
    EXPECT_EQ(theApp()->undoStack()->count(), 0) << "the second slot is empty";
    dragOnPlan({centreOf(0), centreOf(1)});
    EXPECT_EQ(recorded(hue), (Values{120, 120, -1}));

    categories().setCurrentIndex(1);
    trigger("Preset 2");
    pickColor({Qt::blue, Qt::blue});
    dragOnPlan({centreOf(1), centreOf(2)}, Qt::RightButton);
    // Lamp 1 was green and is painted over; lamp 0 was not touched by the second stroke.
    EXPECT_EQ(recorded(hue), (Values{120, 240, 240}));
}

TEST_F(Presets, TheBucketAimsTheBeamsThatAimLikeTheClickedOne)
{
    open({kSpot, kSpot, kSpot});
    dragOnPlan({centreOf(1)});
    pickPosition({{700, 700}, {700, 700}});
    trigger("Select all fixtures");
    trigger("Paint bucket");
    pickPosition({{9000, 9000}, {9000, 9000}});
    // Lamp 0 aims at 0, and so does lamp 2. Lamp 1 was turned to 700 before and is left out,
    // although it is selected too.
    dragOnPlan({centreOf(0)});
    EXPECT_EQ(recorded(&CORVFixtureBeam::GetPan), (Values{9000, 700, 9000}));
}

TEST_F(Presets, ARunningEffectIsNotRecordedWithAChangeByHand)
{
    open({kSpot});
    trigger("Select all fixtures");
    addEffect("Position effect");
    window.tick();
    // Makes sure that the preview has turned the head, or the 0 expected in the step would prove
    // nothing.
    ASSERT_NE(beam(0).GetPan(), 0);
    trigger("Beam On");
    EXPECT_EQ(recorded(&CORVFixtureBeam::GetPan), Values{0});
    EXPECT_EQ(recorded(&CORVFixtureBeam::GetDimmer), Values{255});
}

TEST_F(Presets, ALearnedCommandRecordsItsPresetAndThePreviewGoesOn)
{
    open({kSpot});
    int wheel = 0;
    // Relies on the spot having a colour wheel; the search has no other end.
    while (fixture(0).GetZFLChannel(wheel)->GetType() != CZFLChannel::ColorWheel)
        ++wheel;
    CZFLPreset& preset = *fixture(0).GetZFLChannel(wheel)->GetPreset(2);
    preset.shortcut.setMidiBytes(0x90, 60, 127);
    // The panel builds its rings anew, which listen from now on.
    ShowBuilder::patchFixture(show(), fixture(0).GetZFLFixture(), {200, 1});
    builder->OnUpdate();
    trigger("Select all fixtures");
    addEffect("Position effect");
    categories().setCurrentIndex(1);

    theApp()->eRemoteMsgReceived(preset.shortcut);
    // Lets reactions that wait in the event loop run before the step is read.
    QCoreApplication::processEvents();
    const uchar level = step().GetFixtureDmx(&fixture(0)).GetOutputValue(wheel);
    // Looks up the preset by the recorded level, so any level within its range will do.
    EXPECT_EQ(fixture(0).GetZFLChannel(wheel)->GetPresetByValue(level), &preset);
    window.tick();
    const QPoint position = beam(0).GetPanTilt();
    for (int i = 0; i < 10; ++i)
        window.tick();
    // Had the command stopped the effect, the head would stand still over these ten ticks.
    EXPECT_NE(beam(0).GetPanTilt(), position);
}

} // namespace
