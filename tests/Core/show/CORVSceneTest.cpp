/*
 * Drives scenes tick by tick and checks the levels, texts and merged steps that come out.
 * GetLiveDmxData plays one tick on each call and writes into levels that the caller keeps, so a
 * result depends on how often it was called and on what was there before. A step fades first and
 * waits afterwards; addStep takes both lengths in this order, in ticks.
 */
#include "Core/show/CORVScene.h"
#include "tests/Core/ShowBuilder.h"

#include <gtest/gtest.h>

using namespace ShowBuilder;

namespace {

// Two steps of one tick each, with the levels 1 and 2 on the first channel.
class TwoStepScene : public testing::Test
{
protected:
    TwoStepScene()
    {
        for (const uchar level : {1, 2})
            addStep(&scene, 0, 1)->SetDmxValue({1, 1}, level, nullptr);
        scene.SetCurrentStep(scene.GetStep(0));
    }

    int tick()
    {
        // The levels are kept from tick to tick, so a tick that writes nothing shows the level
        // before it.
        scene.GetLiveDmxData(show, levels);
        return levels.GetValue({1, 1});
    }

    const CORVShow show;
    CORVScene scene;
    CDmxUniverses levels;
};

} // namespace

TEST_F(TwoStepScene, holdsItsLastStepAfterTheLastPass)
{
    scene.SetNbLoop(2);
    for (const int expected : {1, 2, 1, 2, 2, 2})
        EXPECT_EQ(tick(), expected);
    // Two passes of two ticks are the counts 0 to 3; the count stands still while the last level
    // is held.
    EXPECT_EQ(scene.GetCurrentTicks(), 3);
}

TEST_F(TwoStepScene, goesOnWhenItsStepsAreTakenAway)
{
    tick();
    CORVStep* first = scene.GetStep(0);
    scene.DeleteStep(scene.GetStep(1));
    EXPECT_EQ(tick(), 1);
    // Keeps the step alive while the scene doesn't have it, so that the plain pointer can be
    // inserted again.
    const std::shared_ptr<CORVStep> held = scene.DeleteStep(first);
    EXPECT_EQ(tick(), 1) << "without steps the last levels stay";
    scene.InsertStep(first, 0);
    EXPECT_EQ(tick(), 1);
}

TEST_F(TwoStepScene, playsStepsAndPassesLongerThanATimeCanHold)
{
    // Fade and wait are each as long as a time can be, so their sum needs a wider count than
    // ORVTime has.
    scene.GetStep(0)->SetFadeTime(ORVTime(ORVTime::kMaxTicks));
    scene.GetStep(0)->SetWaitTime(ORVTime(ORVTime::kMaxTicks));
    scene.SetParamBit2(true);
    scene.SetNbLoop(1);
    int ticks = 0;
    // The bound ends the loop if the second step never comes.
    while (tick() != 2 && ticks < 3 * ORVTime::kMaxTicks)
        ++ticks;
    EXPECT_EQ(ticks, 2 * ORVTime::kMaxTicks);
    EXPECT_TRUE(scene.IsLastPassDone());
    // 65535 + 65535 + 1 = 131071 ticks of 0.04 s make 5242.84 s.
    EXPECT_EQ(scene.GetTotalTime().toString(), "1h27m22s84");
}

TEST(CORVSceneTest, theFirstFadeIsPlayedOnDemand)
{
    const CORVShow show;
    for (const bool firstFade : {false, true}) {
        CORVScene scene;
        addStep(&scene, 25, 25);
        addStep(&scene, 0, 1)->SetDmxValue({1, 1}, 2, nullptr);
        scene.SetParamBit2(firstFade);
        scene.SetCurrentStep(scene.GetStep(0));
        CDmxUniverses levels;
        // Starting from -1 leaves out the frame that shows the second step: 25 ticks of waiting,
        // and 25 more if the fade is played.
        int ticks = -1;
        do {
            scene.GetLiveDmxData(show, levels);
            ++ticks;
        } while (levels.GetValue({1, 1}) == 0 && ticks < 100);
        EXPECT_EQ(ticks, firstFade ? 50 : 25);
    }
}

TEST(CORVSceneTest, fadesPairsAsOneValueAndJumpsWithTheRest)
{
    CORVShow show;
    CZFLFixture* head = show.Keep(library({coarse(CZFLChannel::Pan, 1), fine(CZFLChannel::Pan, 0),
                                           channel(CZFLChannel::GoboWheel), channel(CZFLChannel::Zoom)}));
    CORVFixture* fixture = patchFixture(show, head, {1, 1});
    CORVFixture* forgotten = patchFixture(show, head, {11, 1});
    CORVScene* scene = show.InsertScene();
    // Each step has values for one of the two lamps, so one fades away while the other fades in.
    setLevels(addStep(scene, 0, 1), forgotten, {0xFF, 0xFF, 255, 255});
    setLevels(addStep(scene, 2, 1), fixture, {0xFF, 0xFF, 255, 255});
    scene->SetCurrentStep(scene->GetStep(0));

    CDmxUniverses levels;
    // The first tick holds step one, the second begins the fade, and the third is halfway through
    // its two ticks.
    for (int i = 0; i < 3; ++i)
        scene->GetLiveDmxData(show, levels);
    const auto at = [&levels](int first) {
        return QVector<int>{levels.GetValue(CDmxAddr(first)), levels.GetValue(CDmxAddr(first + 1)),
                            levels.GetValue(CDmxAddr(first + 2)), levels.GetValue(CDmxAddr(first + 3))};
    };
    // Half of 0xFFFF is 0x7FFF; bytes faded one by one would give 0x7F twice. The gobo wheel has
    // already jumped, and zoom is at 255 / 2, cut to 127.
    EXPECT_EQ(at(1), (QVector<int>{0x7F, 0xFF, 255, 127}));
    EXPECT_EQ(at(11), (QVector<int>{0x7F, 0xFF, 0, 127})) << "a fixture without values fades to nothing";
}

TEST(CORVSceneTest, fadesToTheDimmedLevels)
{
    CORVShow show;
    CORVFixture* fixture = patchFixture(show, show.Keep(dimmedRgb()), {1, 1});
    CORVScene* scene = show.InsertScene();
    CORVStep* step = addStep(scene, 5, 2);
    setLevels(step, fixture, {255, 255, 0, 0});
    // 50 percent of 255 is 127, reached in fifths: 25, 50, 76, 101. The dimmer channel takes it
    // all, and red stays at 255.
    step->SetDimmer(50);
    scene->SetParamBit2(true);
    show.SetCurrentScene(scene);

    CDmxUniverses levels;
    QVector<int> dimmer;
    for (int i = 0; i < 7; ++i) {
        scene->GetLiveDmxData(show, levels);
        dimmer.append(levels.GetValue({1, 1}));
    }
    EXPECT_EQ(dimmer, (QVector<int>{0, 25, 50, 76, 101, 127, 127}));
    EXPECT_EQ(levels.GetValue({2, 1}), 255);
    EXPECT_EQ(scene->GetStatusText(), "001 / 001 -  Hold time 00m00s08 / 00m00s08");
}

TEST(CORVSceneTest, aFadeIsOverForGood)
{
    CORVShow show;
    CORVFixture* fixture = patchFixture(show, show.Keep(dimmedRgb()), {1, 1});
    CORVScene* scene = show.InsertScene();
    CORVStep* step = addStep(scene, 3, 0);
    setLevels(step, fixture, {90, 0, 0, 0});
    scene->SetParamBit2(true);
    scene->SetNbLoop(1);

    CDmxUniverses levels;
    const auto tick = [&] {
        scene->GetLiveDmxData(show, levels);
        return levels.GetValue({1, 1});
    };
    // Two thirds of 90 would be 60 on the third tick, but no wait follows, so the fade has to
    // arrive there.
    for (const int expected : {0, 30, 90})
        EXPECT_EQ(tick(), expected);
    // The step now goes on after its fade, which must not take the level back to 60.
    step->SetWaitTime(ORVTime(50));
    EXPECT_EQ(tick(), 90) << "also when its step is made longer";
}

TEST(CORVSceneTest, deletingTheCurrentStepChoosesItsNeighbour)
{
    CORVScene scene;
    for (int i = 0; i < 3; ++i)
        scene.InsertStep(false);
    scene.DeleteStep(scene.GetStep(2));
    EXPECT_EQ(scene.GetCurrentStep(), scene.GetStep(1));
    scene.DeleteStep(scene.GetStep(1));
    // One step is left but not chosen: a scene can have steps and no current one.
    EXPECT_EQ(scene.GetCurrentStep(), nullptr);
}

TEST(CORVSceneTest, describesItsTriggers)
{
    // Each text comes from a new scene, so no trigger is left over from the case before.
    const auto textOf = [](auto change) {
        CORVScene scene;
        change(scene);
        return scene.GetTriggerText().toStdString();
    };
    const auto at = [&textOf](int kind, int hours, int minutes) {
        return textOf([&](CORVScene& scene) {
            scene.SetTimeTriggerOn(true);
            scene.GetTimeTrigger().SetKinds(kind, CTimeTrigger::EveryDay);
            scene.GetTimeTrigger().SetTime1(hours, minutes);
        });
    };
    EXPECT_EQ(textOf([](CORVScene&) {}), "");
    // 16 has one bit set, the fifth, and so names port 5; 3 has two bits set and is given as an
    // address alone.
    EXPECT_EQ(textOf([](CORVScene& scene) { scene.SetPort(16); }), "Port: 5 (Address: 16)");
    EXPECT_EQ(textOf([](CORVScene& scene) { scene.SetPort(3); }), "Address: 3");
    EXPECT_EQ(textOf([](CORVScene& scene) {
                  CControlMessage key;
                  // A percent sign also begins the placeholders of QString::arg, and has to come
                  // through unchanged.
                  key.setKeyboard('%');
                  scene.SetParamBit1(true);
                  scene.SetKeyShortcut(key);
              }),
              "Jump - Key: %");
    EXPECT_EQ(at(CTimeTrigger::AppointedTime, 8, 5), "Time 08:05");
    EXPECT_EQ(at(CTimeTrigger::RepeatedSlot, 8, 5), "Time From 08:05 To 23:59 Each 00:10");
    // The time of a sun event is a shift around 12:00, so 10:45 means 1:15 before sunrise.
    EXPECT_EQ(at(CTimeTrigger::SunEvent, 10, 45), "Sunrise -01:15");
}

TEST(mergeSimilarStepsTest, equalStepsProlongTheWaitAndSimilarOnesTheFade)
{
    // A new step has no fade and waits 25 ticks; the lengths below are made up of these.
    const auto merged = [](std::initializer_list<uchar> levels, uchar tolerance) {
        CORVStepList steps;
        for (const uchar level : levels) {
            steps.push_back(std::make_unique<CORVStep>(nullptr));
            steps.back()->SetDmxValue({1, 1}, level, nullptr);
        }
        QString text;
        for (const auto& step : mergeSimilarSteps(std::move(steps), tolerance))
            text += QString("%1:%2+%3 ")
                        .arg(step->GetDmxValue({1, 1}))
                        .arg(step->GetFadeTime().toTicks())
                        .arg(step->GetWaitTime().toTicks());
        return text.toStdString();
    };
    EXPECT_EQ(merged({100, 100, 100, 200}, 0), "100:0+75 200:0+25 ");
    // 103 is within 5 of 100, so its 25 ticks become a fade, and the merged step keeps the level
    // 100.
    EXPECT_EQ(merged({100, 103, 200}, 5), "100:25+25 200:0+25 ");
    // 108 is measured against the kept 100, not against the 104 before it, so a slow climb isn't
    // swallowed bit by bit.
    EXPECT_EQ(merged({100, 104, 108, 108}, 5), "100:25+25 108:0+50 ");
    EXPECT_EQ(merged({100}, 255), "100:0+25 ");
    EXPECT_EQ(merged({}, 255), "");
}
