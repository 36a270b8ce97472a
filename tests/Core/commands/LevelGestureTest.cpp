/*
 * Tries levels, colours, positions and presets on a small show and checks what a gesture leaves in
 * the lamps, the steps, the output and the undo stack. A setter acts on the light at once;
 * record() then turns the result into an undoable change of the steps, except while a scene plays
 * or in the Live and Stand alone tabs. Tests start with two selected steps that differ in their
 * lamp and head levels, and the later one is what the fixtures show. After each test the rules
 * that hold for any show are checked as well.
 */
#include "Core/commands/steps/LevelGesture.h"

#include "Core/commands/fixtures/AddFixtureCommand.h"
#include "Core/commands/fixtures/ChangeFixtureAddressCommand.h"
#include "Core/commands/fixtures/DeleteFixtureCommand.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/Core/ShowRules.h"
#include "tests/Core/TestHost.h"

using namespace ShowBuilder;

namespace {

using Levels = std::vector<int>;

// A lamp of dimmer, red, green and blue at 1 and a head with 16-bit pan and tilt at 11, in a scene of two steps.
class LevelGestureTest : public testing::Test
{
protected:
    // The levels are written to the steps before the selection, which brings them to the fixtures.
    // The last selected step is the one held, so a test starts with the lamp at 50, 60, 70, 80 and
    // the head at 5, 6, 7, 8.
    LevelGestureTest()
    {
        CORVScene* scene = show.InsertScene();
        first = addStep(scene, 0, 25);
        second = addStep(scene, 0, 25);
        setLevels(first, lamp, {10, 20, 30, 40});
        setLevels(second, lamp, {50, 60, 70, 80});
        setLevels(first, head, {1, 2, 3, 4});
        setLevels(second, head, {5, 6, 7, 8});
        show.SelectSteps({first, second});
        show.SetMode(CORVShow::Editor);
    }
    // Runs while all members are still alive. A test that stops outside the Stand alone tab must
    // leave the fixtures and free channels at the levels of the last selected step, or it fails
    // here.
    ~LevelGestureTest() override { ShowRules::expectAll(show); }

    // Reads the step by address, counted from 1, so fixture channels and free channels are read
    // the same way. The fixture's own GetDmxValue counts from 0: address 2 is the lamp's index 1.
    static Levels levels(const CORVStep* step, int address, int count)
    {
        Levels levels;
        for (int i = 0; i < count; ++i)
            levels.push_back(step->GetDmxValue(CDmxAddr(address + i)));
        return levels;
    }

    // Members are initialised in this order, and the order matters: lamp and head are patched into
    // the show, the host takes its address, and undo refers to the host's stack. The gesture comes
    // after them and is destroyed before them.
    CORVShow show;
    CORVFixture* lamp = patchFixture(show, show.Keep(dimmedRgb()), {1, 1});
    CORVFixture* head = patchFixture(show,
                                     show.Keep(library({coarse(CZFLChannel::Pan, 1), fine(CZFLChannel::Pan, 0),
                                                        coarse(CZFLChannel::Tilt, 3), fine(CZFLChannel::Tilt, 2)})),
                                     {11, 1});
    TestHost host{&show};
    QUndoStack& undo = *host.undoStack();
    LevelGesture gesture;
    CORVStep* first;
    CORVStep* second;
};

} // namespace

TEST_F(LevelGestureTest, RecordsWhatItSetIntoAllSelectedStepsAndNothingElse)
{
    // Address 2 is the lamp's red and 300 belongs to no fixture. The same value goes into both
    // steps, while their other channels keep their differences.
    gesture.setFader({2, 1}, 99);
    gesture.setFader({300, 1}, 33);
    EXPECT_EQ(lamp->GetDmxValue(1), 99) << "at once";
    EXPECT_EQ(undo.count(), 0);
    gesture.record();
    EXPECT_EQ(levels(first, 1, 4), (Levels{10, 99, 30, 40}));
    EXPECT_EQ(levels(second, 1, 4), (Levels{50, 99, 70, 80}));
    EXPECT_EQ(levels(first, 300, 1), Levels{33});

    // The position holds pan 1, 2 and tilt 3, 4 as coarse and fine bytes, but only tilt may be
    // taken. The first step has that tilt already; the second goes from 7, 8 to 3, 4 and keeps its
    // pan of 5, 6.
    gesture.setPanTilt(*head->GetFirstBeam(), {0x0102, 0x0304}, PositionPart::Tilt);
    gesture.record();
    EXPECT_EQ(levels(first, 11, 4), (Levels{1, 2, 3, 4}));
    EXPECT_EQ(levels(second, 11, 4), (Levels{5, 6, 3, 4}));
    // A fader moves its coarse byte; the fine one is then the same in all steps.
    gesture.setFader({11, 1}, 9);
    gesture.record();
    // The fine byte 6 is that of the second step, which is on stage; the first step had 2.
    EXPECT_EQ(levels(first, 11, 4), (Levels{9, 6, 3, 4}));

    ASSERT_EQ(undo.count(), 1) << "successive changes of the same steps are one";
    undo.undo();
    EXPECT_EQ(levels(first, 1, 4), (Levels{10, 20, 30, 40}));
    EXPECT_EQ(levels(second, 11, 4), (Levels{5, 6, 7, 8}));
    EXPECT_EQ(levels(first, 300, 1), Levels{0}) << "free channels, too";
    undo.redo();
    EXPECT_EQ(levels(second, 11, 4), (Levels{9, 6, 3, 4}));
    EXPECT_EQ(levels(second, 300, 1), Levels{33});
}

TEST_F(LevelGestureTest, RecordsOnlyWhatChangesSomethingAndOnlyWhileNothingPlays)
{
    // The lamp shows 50 already, from the second step. The first step has 10, so there is still
    // something to record: comparing with the light on stage alone would miss it.
    gesture.setFader({1, 1}, 50);
    gesture.record();
    EXPECT_EQ(undo.count(), 1) << "the first step had another level";
    gesture.setFader({1, 1}, 50);
    gesture.record();
    // From here on a clean stack proves that no command was pushed, whatever the count is.
    undo.setClean();
    gesture.setFader({300, 1}, 0);
    gesture.record();
    EXPECT_TRUE(undo.isClean());

    show.Play();
    gesture.setFader({1, 1}, 7);
    gesture.record();
    show.Stop();
    show.SetMode(CORVShow::Live);
    gesture.setFader({1, 1}, 7);
    gesture.record();
    // Takes the tried levels off the stage again, as the check at the end of the test compares the
    // fixtures with the selected step once nothing plays.
    show.HoldSelectedStep();
    EXPECT_TRUE(undo.isClean());
}

// Setup doesn't show which steps are selected.
TEST_F(LevelGestureTest, ALampThatIsTriedInSetupChangesTheStepThatIsSeen)
{
    // Both steps stay selected, but only the second, whose levels the lamp shows, may take the new
    // dimmer. The first keeps its 10.
    show.SetMode(CORVShow::Setup);
    gesture.setFader({1, 1}, 99);
    gesture.record();
    EXPECT_EQ(levels(first, 1, 1), Levels{10});
    EXPECT_EQ(levels(second, 1, 1), Levels{99});
    EXPECT_EQ(show.GetSelectedSteps(), QList({first, second}));
}

TEST_F(LevelGestureTest, AColourThatIsChosenIsSeen)
{
    // This lamp has no dimmer channel, so its dimmer exists only as a scale on red and green: red
    // at a dimmer of 100 goes out as 100, 0.
    CORVFixture* rgb = patchFixture(show, show.Keep(library({channel(CZFLChannel::Red) + channel(CZFLChannel::Green)})),
                                    CDmxAddr(101));
    gesture.setColor(*rgb->GetFirstBeam(), Qt::red);
    gesture.setDimmer(*rgb->GetFirstBeam(), 0);
    gesture.record();
    EXPECT_EQ(levels(second, 101, 2), (Levels{0, 0}));
    // The dimmer was left at 0, which would hide the green. Choosing a whole colour on a dark lamp
    // opens it fully, hence 255; the later choice of red at a dimmer of 100 keeps that 100.
    gesture.setColor(*rgb->GetFirstBeam(), Qt::green);
    EXPECT_EQ(rgb->GetDmxValue(1), 255);
    gesture.record();
    EXPECT_EQ(levels(second, 101, 2), (Levels{0, 255}));
    gesture.setDimmer(*rgb->GetFirstBeam(), 100);
    gesture.setColor(*rgb->GetFirstBeam(), Qt::red);
    gesture.record();
    EXPECT_EQ(levels(second, 101, 2), (Levels{100, 0})) << "as dimmed as it was";

    gesture.setDimmer(*rgb->GetFirstBeam(), 0);
    gesture.record();
    // Two moves, because the first one lights the lamp again. Neither that nor the move after it
    // may bring back the 100 of red from before the dimmer went to 0.
    for (const int green : {90, 100})
        gesture.setColor(*rgb->GetFirstBeam(), QColor(0, green, 0), ColorPart::Green);
    EXPECT_EQ(rgb->GetDmxValue(0), 0) << "the red that was dimmed to black doesn't come back";
    gesture.record();
    EXPECT_EQ(levels(second, 101, 2), (Levels{0, 100}));
}

// No fader shows the dimmer that the scene builder has given the lamp.
TEST_F(LevelGestureTest, TheColourOfAFaderGoesOutAsItIsChosen)
{
    CORVFixture* rgb = patchFixture(show, show.Keep(library({channel(CZFLChannel::Red) + channel(CZFLChannel::Green)})),
                                    CDmxAddr(101));
    const CORVFixtureBeam& beam = *rgb->GetFirstBeam();
    gesture.setColor(beam, Qt::red);
    gesture.setDimmer(beam, 8);
    gesture.record();
    // Hue takes neither saturation nor brightness from the given colour: the full green goes out
    // at the 8 that the lamp had. The white given next for Brightness raises it to 255 but leaves
    // the hue green.
    gesture.setFaderColor(beam, Qt::green, ColorPart::Hue);
    EXPECT_EQ(rgb->GetDmxValue(1), 8) << "only the hue has moved";
    gesture.record();
    EXPECT_EQ(levels(second, 101, 2), (Levels{0, 8}));
    gesture.setFaderColor(beam, Qt::white, ColorPart::Brightness);
    gesture.record();
    EXPECT_EQ(levels(first, 101, 2), (Levels{0, 255}));

    gesture.setDimmer(beam, 0);
    gesture.record();
    undo.setClean();
    gesture.setFaderColor(beam, Qt::red, ColorPart::Hue);
    gesture.record();
    EXPECT_TRUE(undo.isClean()) << "a dark lamp stays dark";

    show.SetMode(CORVShow::Live);
    show.Play();
    // A low dimmer set over the scene would hold the colour down. The fader's whole red has to go
    // out at 255 in spite of it.
    setOutModeDimmer(*rgb->GetFirstBeam(), 8);
    gesture.setFaderColor(beam, Qt::red);
    gesture.record();
    show.Process();
    EXPECT_EQ(show.GetOutputValue(CDmxAddr(101)), 255);
    show.Stop();
}

// The light must not change when a picker is released.
TEST_F(LevelGestureTest, RecordsTheLightThatTheLampsHaveAlready)
{
    const QString rgb = channel(CZFLChannel::Red) + channel(CZFLChannel::Green) + channel(CZFLChannel::Blue);
    // The wheel can show just two colours, white at the levels 0 to 9 and green at 10 to 19, so
    // another colour has to end at one of these.
    const QString greenWheel = preset(CZFLPreset::Color, 0, 9, 0xFFFFFF) + preset(CZFLPreset::Color, 10, 19, 0x00FF00);
    const auto patch = [this](const QString& channels, int beams, int address) {
        return patchFixture(show, show.Keep(library({channels}, beams)), CDmxAddr(address));
    };
    const CORVFixture* wheel = patch(channel(CZFLChannel::ColorWheel, {}, greenWheel), 1, 101);
    // In the short mode of a bar, one red drives all beams.
    const CORVFixture* bar = patch(rgb, 2, 111);
    // Notes the levels on stage before record() and compares them with those of the second step
    // after it. Which level the wheel picks for a colour it lacks is left open; it only has to be
    // the same before and after.
    const auto expectSameWhenRecorded = [&] {
        const Levels shown{wheel->GetDmxValue(0), bar->GetDmxValue(0), bar->GetDmxValue(1), bar->GetDmxValue(2)};
        gesture.record();
        Levels recorded = levels(second, 101, 1);
        for (const int level : levels(second, 111, 3))
            recorded.push_back(level);
        EXPECT_EQ(recorded, shown);
        ShowRules::expectSelectedStepHeld(show);
    };

    // On its way to a purple that the wheel doesn't have, the colour passes green.
    gesture.setColor(*wheel->GetFirstBeam(), Qt::green);
    EXPECT_EQ(wheel->GetDmxValue(0), 10);
    gesture.setColor(*wheel->GetFirstBeam(), Qt::magenta);
    expectSameWhenRecorded();

    gesture.setDimmer(*bar->GetBeam(0), 100);
    expectSameWhenRecorded();
    // Both beams share the three channels, so the 100 set through beam 0 also limits the red
    // chosen for beam 1.
    gesture.setColor(*bar->GetBeam(1), Qt::red);
    EXPECT_EQ(bar->GetDmxValue(0), 100);
    expectSameWhenRecorded();

    // A fader that opens the dimmer and comes back to its level.
    gesture.setFader({111, 1}, 200);
    gesture.setFader({111, 1}, 100);
    expectSameWhenRecorded();
}

// The first step has gobo 2 standing at 12, the second gobo 1 turning at 25. The rotation channel
// turns gobos only while the wheel is at 20 or above, so the first step's wheel must move to 30,
// where the same gobo turns. The second is in the right range and keeps its 25.
TEST_F(LevelGestureTest, AChosenPresetIsPutInForceWithTheGoboThatEachStepHas)
{
    CORVFixture* spot = patchFixture(show, show.Keep(turningGobos()), {31, 1});
    setLevels(first, spot, {12, 0});
    setLevels(second, spot, {25, 0});
    // The new fixture's levels were written to the steps only; selecting again brings them on
    // stage.
    show.SelectSteps({first, second});
    const CZFLChannel& rotation = *spot->GetZFLChannel(1);
    // Presets are counted through both lists: 0 is the one without function, 1 stands still and 2
    // turns, from 128 on.
    gesture.setPreset(*spot, rotation, *rotation.GetPreset(2), 128);
    EXPECT_EQ(spot->GetCurrentPreset({32, 1}), rotation.GetPreset(2));
    gesture.record();
    EXPECT_EQ(levels(first, 31, 2), (Levels{30, 128}));
    EXPECT_EQ(levels(second, 31, 2), (Levels{25, 128}));
    undo.undo();
    EXPECT_EQ(levels(first, 31, 2), (Levels{12, 0}));
}

// One row is what one lamp has in each step, and what is left of it.
TEST_F(LevelGestureTest, ChangesOnlyThePartOfAColourThatMoved)
{
    const QString white = channel(CZFLChannel::MixColor, QStringLiteral("ZFLCHANNELCOLORMAX=\"%1\"").arg(0xFFFFFF));
    CORVFixture* rgbw = patchFixture(
        show,
        show.Keep(library({channel(CZFLChannel::Red), channel(CZFLChannel::Green), channel(CZFLChannel::Blue), white})),
        {101, 1});
    const CORVFixtureBeam& beam = *rgbw->GetFirstBeam();
    // Hue is in degrees, saturation and value go from 0 to 255. A saturation of 0 gives a grey,
    // whose hue says nothing.
    const auto hsv = [](int hue, int saturation, int value) { return QColor::fromHsv(hue, saturation, value); };
    using Moves = std::vector<std::pair<ColorPart, QColor>>;
    // The moves are made in order within one gesture. Index 0 of before and after is the first
    // step, index 1 the second, which is on stage and so must match the lamp even before
    // recording.
    struct Case
    {
        const char* what;
        Moves moves;
        std::array<Levels, 2> before;
        std::array<Levels, 2> after;
    };
    // The levels are red, green, blue and white. Brightness scales a lamp's own mix: 0, 100, 50
    // with a new peak of 200 gives 0, 200, 100. With red 60 and white 200 the sum of 260 is capped
    // at 255, so both shrink by 100/255, to 23 and 78 without fractions. A dark step stays at 0
    // when the picker starts with Hue, but takes blue 50 when it starts with Light. A whole colour
    // of 10, 20, 30 also sets white to 10, the smallest of the three.
    const Case cases[] = {
        {"brightness",
         {{ColorPart::Brightness, hsv(240, 255, 200)}},
         {Levels{255, 0, 0, 0}, {0, 100, 50, 0}},
         {Levels{200, 0, 0, 0}, {0, 200, 100, 0}}},
        {"the mix stays",
         {{ColorPart::Brightness, hsv(0, 0, 100)}},
         {Levels{0, 0, 0, 200}, {60, 0, 0, 200}},
         {Levels{0, 0, 0, 100}, {23, 0, 0, 78}}},
        {"down to black and up again",
         {{ColorPart::Brightness, hsv(0, 0, 0)},
          {ColorPart::Light, hsv(0, 0, 9)},
          {ColorPart::Brightness, hsv(0, 0, 200)}},
         {Levels{0, 0, 0, 200}, {0, 0, 0, 0}},
         {Levels{0, 0, 0, 200}, {0, 0, 0, 0}}},
        {"what is dark stays dark",
         {{ColorPart::Hue, hsv(240, 255, 255)}, {ColorPart::Brightness, hsv(240, 255, 200)}},
         {Levels{255, 0, 0, 0}, {0, 0, 0, 0}},
         {Levels{0, 0, 200, 0}, {0, 0, 0, 0}}},
        {"unless the picker was dark",
         {{ColorPart::Light, hsv(240, 255, 50)}, {ColorPart::Hue, hsv(240, 255, 50)}},
         {Levels{255, 0, 0, 0}, {0, 0, 0, 0}},
         {Levels{0, 0, 255, 0}, {0, 0, 50, 0}}},
        {"white takes a hue with the saturation",
         {{ColorPart::Saturation, hsv(120, 255, 255)}},
         {Levels{255, 128, 128, 128}, {200, 200, 200, 200}},
         {Levels{255, 0, 0, 0}, {0, 200, 0, 0}}},
        {"green",
         {{ColorPart::Green, QColor(7, 90, 7)}},
         {Levels{255, 0, 0, 0}, {0, 0, 0, 0}},
         {Levels{255, 90, 0, 0}, {0, 90, 0, 0}}},
        {"a whole colour",
         {{ColorPart::Hue, Qt::green}, {ColorPart::Whole, QColor(10, 20, 30)}},
         {Levels{255, 0, 0, 0}, {0, 0, 0, 0}},
         {Levels{10, 20, 30, 10}, {10, 20, 30, 10}}},
    };
    for (const Case& c : cases) {
        for (const auto& [step, values] : {std::pair{first, c.before[0]}, {second, c.before[1]}})
            setLevels(step, rgbw, {uchar(values[0]), uchar(values[1]), uchar(values[2]), uchar(values[3])});
        // setLevels writes to the steps alone. Without this the gesture would start from the light
        // that the previous case left on stage.
        show.HoldSelectedStep();
        for (const auto& [part, color] : c.moves)
            gesture.setColor(beam, color, part);
        const std::vector<int> shown(rgbw->GetDmxData(), rgbw->GetDmxData() + 4);
        EXPECT_EQ(shown, c.after[1]) << c.what;
        gesture.record();
        EXPECT_EQ(levels(first, 101, 4), c.after[0]) << c.what;
        EXPECT_EQ(levels(second, 101, 4), c.after[1]) << c.what;
    }
}

// Also in a later gesture, and over a scene. White has no hue to remember, and is a colour all the same.
TEST_F(LevelGestureTest, EachLampComesBackFromBlackInItsOwnColour)
{
    const QString rgb = channel(CZFLChannel::Red) + channel(CZFLChannel::Green) + channel(CZFLChannel::Blue);
    CORVFixture* par = patchFixture(show, show.Keep(library({rgb})), {101, 1});
    // Recording in between ends the first gesture at black, so the colour has to be remembered
    // beyond it. The picker returns with red, which none of the lamps had: a lamp that came back
    // red would have lost its own colour.
    const auto dimToBlackAndBack = [&] {
        gesture.setColor(*par->GetFirstBeam(), Qt::black, ColorPart::Brightness);
        gesture.record();
        show.Process();
        EXPECT_EQ(show.GetOutputValue(CDmxAddr(101)), 0);
        gesture.setColor(*par->GetFirstBeam(), QColor(9, 0, 0), ColorPart::Light);
        gesture.setColor(*par->GetFirstBeam(), QColor(200, 0, 0), ColorPart::Brightness);
        gesture.record();
        show.Process();
    };
    // Green in one step and white in the other. Both return with a peak of 200, as 0, 200, 0 and
    // 200, 200, 200.
    setLevels(first, par, {0, 100, 0});
    setLevels(second, par, {100, 100, 100});
    show.HoldSelectedStep();
    dimToBlackAndBack();
    EXPECT_EQ(levels(first, 101, 3), (Levels{0, 200, 0}));
    EXPECT_EQ(levels(second, 101, 3), (Levels{200, 200, 200}));

    show.SetMode(CORVShow::Live);
    // Over the scene the green step plays, so address 101, the red, must stay at 0 while the green
    // at 102 comes back to 200.
    show.SelectStep(first, false);
    show.Play();
    show.Process();
    dimToBlackAndBack();
    EXPECT_EQ(show.GetOutputValue(CDmxAddr(101)), 0);
    EXPECT_EQ(show.GetOutputValue(CDmxAddr(102)), 200);
    show.Stop();
}

// Though another hand moves a fader meanwhile.
TEST_F(LevelGestureTest, DroppedColoursLeaveEveryLevelAsItWas)
{
    // A trial of two colours with a fader move and a record() between them. Dropping must take
    // back the red that was recorded as well as the blue that was not, yet leave the dimmer at 99,
    // since that came from the fader.
    const auto dropColors = [this] {
        QObject dialog;
        gesture.beginTrial(&dialog);
        gesture.setColor(*lamp->GetFirstBeam(), Qt::red);
        gesture.setFader({1, 1}, 99);
        gesture.record();
        gesture.setColor(*lamp->GetFirstBeam(), Qt::blue);
        gesture.dropColors();
    };
    dropColors();
    EXPECT_EQ(levels(first, 1, 4), (Levels{99, 20, 30, 40}));
    EXPECT_EQ(levels(second, 1, 4), (Levels{99, 60, 70, 80}));
    EXPECT_EQ(lamp->GetDmxValue(3), 80);

    show.SetMode(CORVShow::Live);
    show.Play();
    show.Process();
    // The green already has a level and a mode of its own over the scene. Dropping the colours
    // must restore both, not just clear the channel.
    lamp->GetPatchChannel(2)->outMode = CPatchChannel::AtLeastLevel;
    gesture.setLevel(*lamp, 2, 55);
    gesture.record();
    const QByteArray before = show.GetOutModeState();
    dropColors();
    EXPECT_EQ(lamp->GetOutModeValue(0), 99);
    // The fader's 99 rightly outlives the drop, so it is removed by hand before the whole state is
    // compared with the one saved earlier.
    lamp->SetOutModeValue(0, 0);
    lamp->SetOutModeValue(0, -1);
    EXPECT_EQ(show.GetOutModeState(), before);
}

// Over a scene, a picker starts from the colours that the scene shows.
TEST_F(LevelGestureTest, ChangesAPartOfTheColourThatPlays)
{
    show.SetMode(CORVShow::Live);
    show.SelectStep(first, false);
    show.Play();
    show.Process();
    const auto output = [this] {
        show.Process();
        return Levels{show.GetOutputValue(CDmxAddr(1)), show.GetOutputValue(CDmxAddr(2)),
                      show.GetOutputValue(CDmxAddr(3)), show.GetOutputValue(CDmxAddr(4))};
    };
    EXPECT_EQ(output(), (Levels{10, 20, 30, 40}));
    // The picker's blue only gives the new peak of 80. The playing colour 20, 30, 40 is doubled to
    // 40, 60, 80, and the dimmer channel stays at 10.
    gesture.setColor(*lamp->GetFirstBeam(), QColor(0, 0, 80), ColorPart::Brightness);
    EXPECT_EQ(output(), (Levels{10, 40, 60, 80}));
    gesture.record();
    EXPECT_EQ(undo.count(), 0);

    // With LTP off the dimmer of 200 has no effect on the output, and the colours set before
    // remain.
    host.ltp = false;
    gesture.setDimmer(*lamp->GetFirstBeam(), 200);
    EXPECT_EQ(output(), (Levels{10, 40, 60, 80})) << "only channels with an out mode follow";
    show.Stop();
}

TEST_F(LevelGestureTest, AColourThatIsChosenOverASceneLeavesTheWheelInItsMode)
{
    // Two wheel lists with the same red and green but different levels: green is at 10 while the
    // channel before the wheel is below 128, and at 110 from there on.
    const auto colors = [](int start) {
        return preset(CZFLPreset::Color, start, start + 9, 0x0000FF) +
               preset(CZFLPreset::Color, start + 10, start + 19, 0x00FF00);
    };
    CORVFixture* spot =
        patchFixture(show,
                     show.Keep(library({channel(CZFLChannel::Speed, {}, preset(CZFLPreset::NoFunction, 0, 255)),
                                        twoLists(CZFLChannel::ColorWheel, 128, colors(0), colors(100))})),
                     {101, 1});
    // Only the second step puts the first channel at 200, so it has to be the one that plays when
    // green is chosen. The result must be 110, with the 200 untouched; a level of 10 would belong
    // to the other list.
    setLevels(second, spot, {200, 100});
    show.SetMode(CORVShow::Live);
    show.Play();
    show.SelectStep(second, false);
    show.Process();
    gesture.setColor(*spot->GetFirstBeam(), Qt::green);
    show.Process();
    EXPECT_EQ(show.GetOutputValue(CDmxAddr(101)), 200);
    EXPECT_EQ(show.GetOutputValue(CDmxAddr(102)), 110);
    show.Stop();
}

TEST_F(LevelGestureTest, WhatIsTriedWhereNothingIsRecordedEndsWithTheTab)
{
    const auto output = [this] {
        show.Process();
        return Levels{show.GetOutputValue(CDmxAddr(1)), show.GetOutputValue(CDmxAddr(300))};
    };
    // Both tabs are tried, as each must end the trial. Entering Stand alone a second time must
    // not, or a refresh would lose the levels. Afterwards the second step is back, with its dimmer
    // of 50 and 0 on the free channel.
    for (const int next : {CORVShow::Setup, CORVShow::Editor}) {
        show.EnterMode(CORVShow::StandAlone);
        gesture.setFader({1, 1}, 200);
        gesture.setFader({300, 1}, 33);
        gesture.record();
        EXPECT_EQ(output(), (Levels{200, 33}));
        show.EnterMode(CORVShow::StandAlone);
        EXPECT_EQ(output(), (Levels{200, 33})) << "the tab was only refreshed";
        show.EnterMode(next);
        EXPECT_EQ(output(), (Levels{50, 0}));
    }
}

TEST_F(LevelGestureTest, UndoOfAnotherStepLeavesTheSelectedOneOnStage)
{
    // The colour goes into the first step alone, and is undone while the second is on stage. The
    // next record() must find the second step's own 50, 60 and 80 around the new 100, not levels
    // that the undo brought back for the first.
    show.SelectStep(first, false);
    gesture.setColor(*lamp->GetFirstBeam(), Qt::red);
    gesture.record();
    show.SelectStep(second, false);
    undo.undo();
    gesture.setFader({3, 1}, 100);
    gesture.record();
    EXPECT_EQ(levels(second, 1, 4), (Levels{50, 60, 100, 80}));
}

TEST_F(LevelGestureTest, AFixtureTakesItsLightAlongAndPicksUpNone)
{
    // Free channels that later lie under the fixture: 101 is its red at address 100, 202 would be
    // its green at address 200.
    for (const int address : {101, 202})
        gesture.setFader(CDmxAddr(address), 77);
    gesture.record();
    undo.push(new AddFixtureCommand(lamp->GetZFLFixture(), {100, 1}, 1, 1));
    ShowRules::expectAll(show);
    EXPECT_EQ(levels(first, 100, 4), (Levels{0, 77, 0, 0})) << "what was lit stays lit";
    // The move to 200 takes the red of 77 along to 201, but the 77 that waits at 202 must not
    // light the green. Undoing it gives 202 its free level back.
    undo.push(new ChangeFixtureAddressCommand({show.GetFixtures().last()}, 100, 0));
    ShowRules::expectAll(show);
    EXPECT_EQ(levels(first, 100, 4), Levels(4, 0));
    EXPECT_EQ(levels(first, 200, 4), (Levels{0, 77, 0, 0}));
    undo.undo();
    EXPECT_EQ(levels(first, 100, 4), (Levels{0, 77, 0, 0}));
    EXPECT_EQ(levels(first, 200, 4), (Levels{0, 0, 77, 0}));
    undo.push(new DeleteFixtureCommand({show.GetFixtureByAddress({100, 1})}));
    EXPECT_EQ(levels(first, 100, 4), Levels(4, 0));
    // The first undo brings the deleted fixture back, the second undoes its adding, so the 77 at
    // 101 returns to the free channel it came from.
    undo.undo();
    undo.undo();
    EXPECT_EQ(levels(first, 100, 4), (Levels{0, 77, 0, 0})) << "the free channels have it again";
}
