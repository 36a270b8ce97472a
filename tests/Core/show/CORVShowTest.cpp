/*
 * Checks what a show puts out, and how its fixtures, universes, scenes and selections hold
 * together when they change. The output tests patch fixtures, set the levels of a step, call
 * Process() once for each tick and read the result, because a change reaches the output with the
 * next Process(). playLive() gives them a scene that stays on one step. The other tests change the
 * structure, take parts away and put them back, and look up what is found at an address or an
 * index.
 */
#include "Core/show/CORVShow.h"

#include "Core/commands/fixtures/AddFixtureCommand.h"
#include "Core/show/IntensityChannel.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/Core/TestHost.h"

#include <gtest/gtest.h>

using namespace ShowBuilder;

namespace {

class CORVShowTest : public testing::Test
{
protected:
    // The address carries over, so a run may pass from channel 512 into the next universe.
    QVector<int> output(const CDmxAddr& address, int count) const
    {
        QVector<int> levels;
        for (int i = 0; i < count; ++i)
            levels.append(show.GetOutputValue(address + i));
        return levels;
    }

    // A scene of one endless step that holds the level on the free channel.
    CORVScene* playLive(const CDmxAddr& address, uchar level)
    {
        // Every call adds a scene; those of earlier calls stay in the show.
        CORVScene* scene = show.InsertScene();
        addStep(scene, 0, 1)->SetDmxValue(address, level, nullptr);
        show.SetCurrentScene(scene);
        // Live by itself puts nothing out, so Play() has to follow.
        show.SetMode(CORVShow::Live);
        show.Play();
        return scene;
    }

    CORVShow show;
    // Has to stand behind show, whose Keep() is called while the members are being set up.
    CZFLFixture* wash = show.Keep(dimmedRgb());
};

} // namespace

TEST_F(CORVShowTest, playsAFadeTickByTick)
{
    CORVFixture* fixture = patchFixture(show, wash, {10, 1});
    CORVScene* scene = show.InsertScene();
    CORVStep* first = addStep(scene, 0, 2);
    setLevels(first, fixture, {200, 255, 0, 0});
    first->SetDmxValue({1, 1}, 50, nullptr);
    CORVStep* second = addStep(scene, 4, 1);
    setLevels(second, fixture, {0, 0, 255, 100});
    second->SetDmxValue({1, 1}, 80, nullptr);
    show.SetCurrentScene(scene);
    show.SetMode(CORVShow::Live);
    show.Play();

    // The columns are channel 1, which has no fixture, and channels 10 to 13. The fade begins on
    // the third frame at the old levels and moves by quarters, cut to whole numbers: 255 becomes
    // 191, 127 and 63. Channel 1 jumps to 80 as the fade begins. The seventh frame is the wait
    // with the full target, and the eighth is the first step again.
    const QVector<int> expected[] = {{50, 200, 255, 0, 0},   {50, 200, 255, 0, 0},    {80, 200, 255, 0, 0},
                                     {80, 150, 191, 63, 25}, {80, 100, 127, 127, 50}, {80, 50, 63, 191, 75},
                                     {80, 0, 0, 255, 100},   {50, 200, 255, 0, 0}};
    int tick = 0;
    for (const QVector<int>& levels : expected) {
        show.Process();
        EXPECT_EQ(output({1, 1}, 1) + output({10, 1}, 4), levels) << "tick " << ++tick;
    }
    EXPECT_EQ(fixture->GetDmxValue(0), 200) << "the live values show what is put out";
}

TEST_F(CORVShowTest, putsOutWhatIsEdited)
{
    // Channels 511 to 514 don't fit into one universe, so nothing is patched yet.
    patchFixture(show, wash, {511, 1});
    show.SetNbUnivers(2);
    CORVFixture* fixture = patchFixture(show, wash, {511, 1});
    ASSERT_TRUE(fixture) << "the second universe is there now";
    show.SetDmxValue({510, 1}, 100);
    // The third channel of the fixture, whose first two are 511 and 512 of universe 1.
    show.SetDmxValue({1, 2}, 255);
    show.Process();
    EXPECT_EQ(output({510, 1}, 5), (QVector<int>{100, 0, 0, 255, 0}));

    show.SetMode(CORVShow::Live);
    // This 1 must not come through; the 100 from before stays out.
    show.SetDmxValue({510, 1}, 1);
    show.Process();
    EXPECT_EQ(output({510, 1}, 1), QVector<int>{100}) << "Live puts nothing out before it plays";
}

TEST_F(CORVShowTest, outModesOverrideTheScene)
{
    const struct
    {
        int outMode;
        uchar sceneLevel;
        int expected;
    } cases[] = {{CPatchChannel::FixedLevel, 200, 40},
                 {CPatchChannel::FixedLevel, 10, 40},
                 {CPatchChannel::AtLeastLevel, 200, 200},
                 {CPatchChannel::AtLeastLevel, 10, 40}};
    // One channel goes through all the rows, while playLive() gives each row a scene of its own.
    CPatchChannel* channel = show.GetPatchChannel(CDmxAddr(1, 1));
    for (const auto& each : cases) {
        playLive({1, 1}, each.sceneLevel);
        channel->outMode = each.outMode;
        // outMode is a plain field here, so the show has to be told about the channel separately.
        show.AddOutModeChannel(channel);
        show.SetOutModeValue({1, 1}, 40);
        show.Process();
        EXPECT_EQ(show.GetOutputValue({1, 1}), each.expected) << each.outMode << " over " << int(each.sceneLevel);
    }

    CORVFixture* fixture = patchFixture(show, wash, {1, 1});
    // 7 is below the 40 that the last row set as the lowest level, so it shows only if that out
    // mode has ended.
    setLevels(show.GetCurrentScene()->GetStep(0), fixture, {7, 0, 0, 0});
    show.Process();
    EXPECT_EQ(show.GetOutputValue({1, 1}), 7) << "a fixture ends the out mode of the free channel below it";
}

TEST_F(CORVShowTest, switchingAnOutModeLeavesTheLightAsItIs)
{
    patchFixture(show, wash, {1, 1});
    CORVStep* step = playLive({100, 1}, 200)->GetStep(0);
    setLevels(step, show.GetFixtureByIndex(0), {70, 0, 0, 0});
    show.Process();
    // A channel with a fixture, at 70, and a free one, at 200, go through the same changes.
    for (const CDmxAddr& address : {CDmxAddr(1, 1), CDmxAddr(100, 1)}) {
        CPatchChannel* channel = show.GetPatchChannel(address);
        const int level = show.GetOutputValue(address);
        EXPECT_GT(level, 0);
        show.SetOutModeValue(address, 13); // of an earlier evening
        show.SetOutMode(channel, CPatchChannel::NoOutMode);
        // A fixed level takes over the light that is out now, not the 13 from before. A lowest
        // level begins at 0, which lets the scene through, and switching back to fixed has to find
        // the same light again.
        for (const int outMode : {CPatchChannel::FixedLevel, CPatchChannel::AtLeastLevel, CPatchChannel::FixedLevel}) {
            show.SetOutMode(channel, outMode);
            show.Process();
            EXPECT_EQ(show.GetOutputValue(address), level) << outMode;
            EXPECT_EQ(show.GetOutModeValue(address), outMode == CPatchChannel::FixedLevel ? level : 0);
        }
    }
}

TEST_F(CORVShowTest, beamDimmersScaleIntensityChannelsOnce)
{
    // Both beams share the two channels, so each of their dimmers acts on red, while zoom has no
    // part in it.
    CZFLFixture* bar = show.Keep(library({channel(CZFLChannel::Red), channel(CZFLChannel::Zoom)}, 2));
    CORVFixture* fixture = patchFixture(show, bar, {1, 1});
    setLevels(playLive({100, 1}, 0)->GetStep(0), fixture, {255, 255});
    setOutModeDimmer(*fixture->GetBeam(0), 128);
    show.Process();
    EXPECT_EQ(output({1, 1}, 2), (QVector<int>{128, 255}));
    // Two dimmers at 128 must not be multiplied, which would leave 128 * 128 / 255 = 64.
    setOutModeDimmer(*fixture->GetBeam(1), 128);
    show.Process();
    EXPECT_EQ(output({1, 1}, 2), (QVector<int>{128, 255}));
    fixture->ClearOutMode();
    fixture->SetOutModeValue(1, 99);
    show.Process();
    EXPECT_EQ(output({1, 1}, 2), (QVector<int>{255, 99})) << "the dimmers don't come back";
}

TEST_F(CORVShowTest, dimmersDoTheSameInEveryTab)
{
    CORVFixture* fixture = patchFixture(show, show.Keep(twoPixels()), {1, 1});
    CORVStep* step = playLive({100, 1}, 0)->GetStep(0);
    for (const std::pair<int, int>& dimmers : {std::pair(100, 255), {255, 100}, {100, 50}, {0, 0}}) {
        // Full levels again in each round, since the dimmers are written into the step further
        // down.
        setLevels(step, fixture, {255, 255, 255});
        setOutModeDimmer(*fixture->GetBeam(0), dimmers.first);
        setOutModeDimmer(*fixture->GetBeam(1), dimmers.second);
        // Has to come before the step itself is dimmed, or the dimmers would count twice in this
        // frame.
        show.Process();
        step->GetFixtureDmx().SetFixtureDimmer(fixture, dimmers.first, 0);
        step->GetFixtureDmx().SetFixtureDimmer(fixture, dimmers.second, 1);
        const QVector<uchar> edited = step->GetFixtureDmx(fixture).GetOutput();
        EXPECT_EQ(output({1, 1}, 3), QVector<int>(edited.begin(), edited.end())) << dimmers.first;
    }
}

TEST_F(CORVShowTest, anOutModeLevelGoesOutAsItIsSet)
{
    CZFLFixture* rgb =
        show.Keep(library({channel(CZFLChannel::Red), channel(CZFLChannel::Green), channel(CZFLChannel::Blue)}));
    CORVFixture* fixture = patchFixture(show, rgb, {1, 1});
    setLevels(playLive({100, 1}, 0)->GetStep(0), fixture, {200, 200, 200});
    setOutModeDimmer(*fixture->GetFirstBeam(), 128);
    fixture->SetOutModeValue(0, 250);
    show.Process();
    // Green and blue are dimmed to 200 * 128 / 255 = 100; red goes out at 250, past the dimmer.
    EXPECT_EQ(output({1, 1}, 3), (QVector<int>{250, 100, 100}));
}

TEST_F(CORVShowTest, theDimmerTickCountsInRecordedSteps)
{
    CZFLFixture* type = show.Keep(library({channel(CZFLChannel::Red), channel(CZFLChannel::Undefined)}));
    CORVFixture* fixture = patchFixture(show, type, {1, 1});
    CORVStep* step = addStep(show.InsertScene(), 0, 1);
    setLevels(step, fixture, {200, 200});
    // A dimmer of 51 leaves 200 * 51 / 255 = 40 on the channels that follow it.
    step->GetFixtureDmx().SetFixtureDimmer(fixture, 51, 0);
    for (const bool isIntensity : {true, false}) {
        // The step isn't touched between the rounds, so the dimmer has to be applied when a value
        // is read, by what the channel is at that moment.
        setIntensityChannel(show, *fixture->GetPatchChannel(1), isIntensity);
        EXPECT_EQ(step->GetDmxValue({1, 1}), 40);
        EXPECT_EQ(step->GetDmxValue({2, 1}), isIntensity ? 40 : 200);
    }
}

TEST_F(CORVShowTest, anOutModeColourTurnsTheColourWheel)
{
    // The wheel has blue at 0 to 9 and green at 10 to 19.
    const QString colors = preset(CZFLPreset::Color, 0, 9, 0x0000FF) + preset(CZFLPreset::Color, 10, 19, 0x00FF00);
    CZFLFixture* scanner =
        show.Keep(library({channel(CZFLChannel::Pan), channel(CZFLChannel::ColorWheel, {}, colors)}));
    CORVFixture* fixture = patchFixture(show, scanner, {1, 1});
    setLevels(playLive({100, 1}, 0)->GetStep(0), fixture, {50, 15});
    // Red isn't on the wheel, which then goes to 0. Green goes to 10, the start of its range,
    // although the 15 of the step is green as well. Pan keeps its 50 both times.
    setOutModeColor(*fixture->GetFirstBeam(), Qt::red);
    show.Process();
    EXPECT_EQ(output({1, 1}, 2), (QVector<int>{50, 0}));
    setOutModeColor(*fixture->GetFirstBeam(), Qt::green);
    show.Process();
    EXPECT_EQ(output({1, 1}, 2), (QVector<int>{50, 10}));
}

TEST_F(CORVShowTest, theEditorShowsWhatLivePlays)
{
    TestHost host(&show);
    CORVScene* scene = playLive({2, 1}, 200);
    // The new fixture covers channels 1 to 4. The step has stored its 200 for channel 2 as a free
    // channel, which now lies under the fixture.
    AddFixtureCommand(wash, {1, 1}, 1, 1).redo();
    show.Process();
    const QVector<int> played = output({1, 1}, 4);
    // The same step by the other way: stopped in the editor, with the step selected instead of
    // played.
    show.SetMode(CORVShow::Editor);
    show.Stop();
    show.SelectStep(scene->GetStep(0), false);
    show.Process();
    EXPECT_EQ(output({1, 1}, 4), played) << "the step lit the channel before the fixture came";
}

TEST_F(CORVShowTest, aSceneThatIsThroughHandsOver)
{
    CORVScene* next = playLive({1, 1}, 2);
    next->SetName("Next");
    CORVScene* scene = playLive({1, 1}, 1);
    scene->GetStep(0)->SetWaitTime(ORVTime(10));
    scene->SetNbLoop(2);
    scene->SetNextScene("Next");
    // Counts the frames before the next scene shows its 2, or gives 50 if it doesn't come.
    const auto ticksUntilNext = [&] {
        show.SetCurrentScene(scene);
        int ticks = 0;
        for (; ticks < 50; ++ticks) {
            show.Process();
            if (show.GetOutputValue({1, 1}) == 2) break;
        }
        return ticks;
    };
    // Without the play cycle the scene holds its level when its passes are over.
    EXPECT_EQ(ticksUntilNext(), 50);
    show.SetPlayCycle(true);
    // Two passes of ten ticks: the 1 is out for 19 frames, and the 20th call already brings the
    // next scene.
    EXPECT_EQ(ticksUntilNext(), 19);

    next->DeleteStep(next->GetStep(0));
    // The count doesn't matter here, as level 2 can't come any more; the 50 frames carry the show
    // over to the empty scene.
    ticksUntilNext();
    EXPECT_EQ(show.GetCurrentScene(), next);
    EXPECT_EQ(show.GetOutputValue({1, 1}), 1) << "an empty scene changes nothing";
}

TEST_F(CORVShowTest, aDeletedFixtureCountsNowhereUntilItReturns)
{
    CORVFixture* fixture = patchFixture(show, wash, {1, 1});
    CORVFixtureGroup* group = show.Keep(std::make_unique<CORVFixtureGroup>("Front"));
    group->AddBeam(fixture->GetFirstBeam());
    show.AddFixtureGroup(group);
    // Lies in no scene of the show, and still has to leave the fixture out while that is deleted.
    CORVStep step(nullptr);
    setLevels(&step, fixture, {9, 9, 9, 9});

    // Keeps the fixture alive outside the show, since the plain pointer is used again below.
    const std::shared_ptr<CORVFixture> held = fixture->shared_from_this();
    EXPECT_TRUE(show.DeleteFixture(fixture));
    EXPECT_FALSE(show.DeleteFixture(fixture));
    EXPECT_EQ(step.GetDmxData().GetValue({1, 1}), 0);
    EXPECT_TRUE(group->GetBeams().isEmpty());
    EXPECT_TRUE(show.IsAddressFree({1, 1}, 4));

    EXPECT_TRUE(show.InsertFixture(fixture));
    EXPECT_FALSE(show.InsertFixture(fixture));
    // The step has kept its values for the fixture, and they count again without being set.
    EXPECT_EQ(step.GetDmxData().GetValue({1, 1}), 9);
    EXPECT_EQ(group->GetBeams(), QList<CORVFixtureBeam*>{fixture->GetFirstBeam()});
    EXPECT_EQ(show.GetFixtureByAddress({4, 1}), fixture);
}

TEST_F(CORVShowTest, fixturesNeedFreeChannels)
{
    // Four channels from 510 end at 513, one behind the only universe.
    EXPECT_FALSE(patchFixture(show, wash, {510, 1}));
    EXPECT_FALSE(show.IsAddressFree({510, 1}, 4));
    show.SetNbUnivers(2);
    EXPECT_TRUE(show.IsAddressFree({510, 1}, 4));
    // Takes channels 4 to 7 of universe 2. A fixture at 510 needs just channel 1 there, but
    // IsAddressFree tries channels 1 to 4 of that universe and meets the 4, while patching looks
    // at the channels themselves.
    patchFixture(show, wash, {4, 2});
    EXPECT_FALSE(show.IsAddressFree({510, 1}, 4)) << "tested from the start of the next universe";
    EXPECT_TRUE(patchFixture(show, wash, {510, 1})) << "its own channels are free";
    // Channel 1 of universe 2 now belongs to the fixture that begins at 510.
    EXPECT_FALSE(patchFixture(show, wash, {1, 2}));
}

TEST_F(CORVShowTest, movingFixturesKeepTheirNeighboursPatched)
{
    CORVFixture* first = patchFixture(show, wash, {1, 1});
    CORVFixture* second = patchFixture(show, wash, {5, 1});
    // Both fixtures are on channels 5 to 8 for a moment. When the second one leaves, it must not
    // clear channels that belong to the first by then.
    show.ChangeAddress(first, {5, 1});
    show.ChangeAddress(second, {9, 1});
    EXPECT_EQ(show.GetFixtureByAddress({8, 1}), first);
    EXPECT_EQ(show.GetFixtureByAddress({12, 1}), second);
    EXPECT_EQ(show.GetFixtureByAddress({4, 1}), nullptr);
    // 513 is no channel of a universe, so the fixture stays at 5.
    show.ChangeAddress(first, {513, 1});
    EXPECT_EQ(first->GetAddress(), CDmxAddr(5, 1));
    show.ChangeAddress(second, {1, 1});
    EXPECT_EQ(show.GetFixtureByIndex(0), second) << "in the order of the addresses";
}

TEST_F(CORVShowTest, aUniverseReturnsWithEverythingOnIt)
{
    show.SetNbUnivers(3);
    // Has two channels in universe 1 and two in universe 2, so it has to go when universe 2 does.
    CORVFixture* reaching = patchFixture(show, wash, {511, 1});
    CORVFixture* inside = patchFixture(show, wash, {100, 2});
    CORVFixture* behind = patchFixture(show, wash, {100, 3});
    CORVStep* step = addStep(show.InsertScene(), 0, 1);
    // Channel 200 has no fixture. Its colour, levels and step value are all set to the number of
    // its universe, so four equal numbers show later that everything has moved together.
    for (const int universe : {2, 3}) {
        const CDmxAddr address(200, static_cast<uchar>(universe));
        CPatchChannel* channel = show.GetPatchChannel(address);
        channel->color = static_cast<uchar>(universe);
        channel->outMode = CPatchChannel::FixedLevel;
        show.AddOutModeChannel(channel);
        show.SetOutModeValue(address, universe);
        show.SetDmxValue(address, static_cast<uchar>(universe));
        step->SetDmxValue(address, static_cast<uchar>(universe), nullptr);
    }
    const auto levelsAt = [&](const CDmxAddr& address) {
        return QVector<int>{show.GetPatchChannel(address)->color, show.GetLevels().GetValue(address),
                            show.GetOutModeLevels().GetValue(address), step->GetDmxValue(address)};
    };
    const QVector<int> ofSecond(4, 2);
    const QVector<int> ofThird(4, 3);

    // The index counts from 0, so this takes out universe 2. Universe 3 gets its number, and the
    // addresses on it change from {100, 3} to {100, 2}.
    const std::shared_ptr<CORVShow::RemovedUniverse> removed = show.DeleteUnivers(1);
    EXPECT_EQ(show.GetNbUnivers(), 2);
    EXPECT_EQ(show.GetFixtures(), QList<CORVFixture*>{behind});
    EXPECT_EQ(show.GetFixtureByAddress({100, 2}), behind);
    EXPECT_EQ(behind->GetPatchChannel(0)->address, CDmxAddr(100, 2));
    EXPECT_EQ(levelsAt({200, 2}), ofThird);
    EXPECT_EQ(show.GetOutModeChannels().size(), 1);
    // Plays a frame with one universe less, which must not disturb what is restored afterwards.
    show.Process();

    show.RestoreUnivers(removed);
    EXPECT_EQ(show.GetNbUnivers(), 3);
    EXPECT_EQ(show.GetFixtureByAddress({100, 3}), behind);
    EXPECT_EQ(show.GetFixtureByAddress({100, 2}), inside);
    EXPECT_EQ(show.GetFixtureByAddress({2, 2}), reaching);
    EXPECT_EQ(levelsAt({200, 2}), ofSecond);
    EXPECT_EQ(levelsAt({200, 3}), ofThird);
    EXPECT_EQ(show.GetPatchChannel(CDmxAddr(200, 3))->address, CDmxAddr(200, 3));
    EXPECT_EQ(show.GetOutModeChannels().size(), 2);
}

TEST_F(CORVShowTest, theLastSceneStaysAndTheNextOneFollows)
{
    CORVScene* scenes[4];
    for (CORVScene*& scene : scenes)
        scene = show.InsertScene();
    // A deleted current scene is followed by the one behind it, or by the one before if it was the
    // last. Deleting another scene leaves the current one alone.
    show.SetCurrentScene(scenes[2]);
    EXPECT_TRUE(show.DeleteScene(scenes[2]));
    EXPECT_EQ(show.GetCurrentScene(), scenes[3]);
    EXPECT_TRUE(show.DeleteScene(scenes[0]));
    EXPECT_EQ(show.GetCurrentScene(), scenes[3]);
    EXPECT_TRUE(show.DeleteScene(scenes[3]));
    EXPECT_EQ(show.GetCurrentScene(), scenes[1]);
    // A show keeps at least one scene, so this is refused.
    EXPECT_FALSE(show.DeleteScene(scenes[1]));
    EXPECT_FALSE(show.DeleteScene(scenes[0]));
    show.InsertScene(scenes[1], 0);
    EXPECT_EQ(show.GetNumberofScene(), 1) << "a scene is in the show only once";
}

TEST_F(CORVShowTest, liveBeginsNoSceneThatIsSwitchedOff)
{
    CORVScene* scenes[4];
    for (CORVScene*& scene : scenes)
        scene = show.InsertScene();
    scenes[0]->SetEnable(false);
    scenes[2]->SetEnable(false);
    // Scene 0 is current but switched off, so entering Live has to move on to scene 1.
    show.SetCurrentScene(scenes[0]);
    show.EnterMode(CORVShow::Live);
    EXPECT_EQ(show.GetCurrentScene(), scenes[1]);
    // Undo can take out the scene that plays, and switch off the next.
    show.DeleteScene(scenes[1]);
    // Scene 2 is passed over because it is switched off.
    EXPECT_EQ(show.GetCurrentScene(), scenes[3]);
    scenes[3]->SetEnable(false);
    show.EnterMode(CORVShow::Live);
    EXPECT_EQ(show.GetCurrentScene(), scenes[3]) << "what is on stage goes on";
    // Scenes 0 and 2 are left, both switched off. One of them has to become current all the same.
    show.DeleteScene(scenes[3]);
    EXPECT_EQ(show.GetCurrentScene(), scenes[2]) << "there is no other";
}

TEST_F(CORVShowTest, keysSelectWhatHasLearnedThem)
{
    CORVFixture* head = patchFixture(show, show.Keep(library({channel(CZFLChannel::Pan)})), {1, 1});
    // Either letter stands for the fixture by itself. Selecting accepts "B" for the small b, but
    // unselecting finds nothing under "B" and needs a letter as it is written here.
    head->SetShortcut("ab");
    head->GetPatchChannel(0)->keyShortcut.setKeyboard('x');
    show.GetPatchChannel(CDmxAddr(2, 1))->keyShortcut.setKeyboard('x');
    EXPECT_EQ(show.SelectFixturesByShortcut("b"), head);
    EXPECT_EQ(show.SelectFixturesByShortcut("B"), head) << "still selected";
    EXPECT_EQ(show.UnselectFixturesByShortcut("B"), nullptr);
    EXPECT_EQ(show.UnselectFixturesByShortcut("a"), head);
    // Selects both channels that have the key, the head's and the free one, and returns the free
    // one.
    EXPECT_EQ(show.SelectChannelsByShortcut("x"), show.GetPatchChannel(CDmxAddr(2, 1)));
    EXPECT_EQ(show.GetSelectedChannels().size(), 2);
    // With nothing more to select the result is null, unlike the call for fixtures, which returns
    // the head again.
    EXPECT_EQ(show.SelectChannelsByShortcut("x"), nullptr);
    show.DeleteFixture(head);
    EXPECT_EQ(show.GetSelectedChannels().size(), 1) << "its channel goes with the fixture";
    show.UnselectChannelsByShortcut("x");
    EXPECT_TRUE(show.GetSelectedChannels().isEmpty());
}

TEST_F(CORVShowTest, countsWhatAStandAloneMemoryMustHold)
{
    EXPECT_EQ(show.GetNbUsedChannel(), 0);
    for (int i = 0; i < 3; ++i)
        addStep(show.InsertScene(), 0, 1);
    show.GetScene(2)->SetEnable(false);
    // No memory, or too little for a single step, gives 0 and not a negative number.
    EXPECT_EQ(show.GetNbStepCapacity(0, 16), 0);
    EXPECT_EQ(show.GetNbStepCapacity(1000, 16), 45);
    EXPECT_EQ(show.GetNbStepCapacity(50, 16), 0);
    EXPECT_EQ(show.GetNumberofEnabledStep(), 2);

    patchFixture(show, wash, {101, 1});
    // Counts up to the highest channel in use, with the gaps: a fixture of four channels at 101
    // ends at 104.
    EXPECT_EQ(show.GetNbUsedChannel(), 104);
    // Scene 2 is switched off, yet its step still counts towards the channels.
    show.GetScene(2)->GetStep(0)->SetDmxValue({300, 1}, 1, nullptr);
    EXPECT_EQ(show.GetNbUsedChannel(), 300);
    show.SetNbUnivers(2);
    patchFixture(show, wash, {1, 2});
    // Universe 2 adds to the 512 before it: 512 + 4 for the fixture, and 512 + 9 once a step
    // lights channel 9.
    EXPECT_EQ(show.GetNbUsedChannel(), 516);
    show.GetScene(0)->GetStep(0)->SetDmxValue({9, 2}, 1, nullptr);
    EXPECT_EQ(show.GetNbUsedChannel(), 521);

    for (int i = 0; i < 3; ++i) {
        show.GetScene(i)->SetPort(1);
        show.GetScene(i)->SetTimeTriggerOn(true);
    }
    EXPECT_EQ(show.GetNumberofPortScene(), 2) << "what is switched off isn't written";
    EXPECT_EQ(show.GetNumberofTimeTriggerScene(), 2);
}
