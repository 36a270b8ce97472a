#include "views/standalone/ShowConversion.h"

#include "StandAlone/computed/VAK_CsaShow.h"
#include "StandAlone/sampled/VAK_BufferStreamAbstractSsaScene.h"
#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/show/VAK_SceneIndex.h"
#include "StandAlone/transfer/VAK_CsaSpecification.h"
#include "tests/Core/ShowBuilder.h"

#include <gtest/gtest.h>

#include <iterator>

namespace {

using namespace ShowBuilder;

class ShowConversionTest : public testing::Test, public VAK_CsaSpecification
{
protected:
    const StandAloneLimits& getStandAloneLimits() const override { return limits; }
    std::unique_ptr<VAK_CsaShow> convert(int channels) { return ShowConversion::toComputedShow(show, channels, *this); }

    CORVScene* addScene(const char* name, const char* next = "")
    {
        CORVScene* scene = show.InsertScene();
        scene->SetName(name);
        scene->SetNbLoop(1);
        scene->SetNextScene(next);
        scene->SetTimeTriggerOn(true);
        addStep(scene, 0, 1);
        return scene;
    }

    // Three scenes, two on a page; one time trigger.
    StandAloneLimits limits = StandAloneLimits::files(3, 1, 1024, {2, 5, 5, 1, {25}, false, 99});
    CORVShow show;
};

TEST_F(ShowConversionTest, ScenesAreChainedByTheirNumbersOnTheDevice)
{
    addScene("a", "c");
    addScene("off")->SetEnable(false);
    addScene("b", "off");
    addScene("c", "beyond");
    addScene("beyond");
    const auto computed = convert(4);
    ASSERT_EQ(computed->sceneCount(), 3u);
    EXPECT_EQ(computed->scene(1)->nextScene(), 100);
    EXPECT_EQ(computed->scene(2)->nextScene(), 0);
    EXPECT_EQ(computed->scene(100)->name(), L"c");
    EXPECT_EQ(computed->scene(100)->nextScene(), 0);
    EXPECT_EQ(computed->collectTimeTriggers().size(), 1u);

    show.GetScene(0)->SetNbLoop(0);
    EXPECT_EQ(convert(4)->scene(1)->nextScene(), 0);
}

TEST_F(ShowConversionTest, ChannelSettingsFollowTheFixturesIntoTheSecondUniverse)
{
    show.SetNbUnivers(2);
    patchFixture(show, show.Keep(sixteenChannels()), CDmxAddr(521));
    const QString colors = R"(ZFLCHANNELCOLORMIN="255" ZFLCHANNELCOLORMAX="16711680")";
    patchFixture(show, show.Keep(library({channel(CZFLChannel::MixColor, colors)})), CDmxAddr(1));
    const auto computed = convert(1024);
    EXPECT_EQ(computed->fineChannels(), (VAK_Show::ChannelMap{{520, 521}, {522, 523}}));
    EXPECT_EQ(computed->channelSetting(526).channelType(), VAK_ChannelSetting::Red);
    EXPECT_EQ(computed->channelSetting(0).colorMin(), 0x0000FFu);
    EXPECT_EQ(computed->channelSetting(0).colorMax(), 0xFF0000u);
    EXPECT_EQ(computed->channelSetting(530).channelType(), VAK_ChannelSetting::NoColor);
}

TEST_F(ShowConversionTest, ImageKeepsStepsLoopsAndTriggers)
{
    CORVScene* scene = addScene("a");
    scene->SetNbLoop(7);
    scene->SetParamBit1(true);
    scene->SetPort(9);
    scene->GetTimeTrigger().SetTime1(18, 30);
    addStep(scene, 65535, 0)->SetDmxValue(CDmxAddr(3), 99, nullptr);
    show.GetPatchChannel(2)->intensity = true;

    const auto back = ShowConversion::fromComputedShow(*convert(4));
    const CORVScene& read = *back->GetCurrentScene();
    EXPECT_EQ(read.GetNbLoop(), 7);
    EXPECT_TRUE(read.GetParamBit1() && read.IsTimeTriggerOn());
    EXPECT_EQ(read.GetPort(), 9);
    EXPECT_EQ(read.GetTimeTrigger().ToString(), scene->GetTimeTrigger().ToString());
    EXPECT_EQ(read.GetStep(1)->GetFadeTime().toTicks(), 65535);
    EXPECT_EQ(read.GetStep(1)->GetDmxValue(CDmxAddr(3)), 99);
    EXPECT_TRUE(back->GetPatchChannel(2)->IsIntensity());
}

TEST_F(ShowConversionTest, EmptyImageGivesAShowThatCanBeEdited)
{
    VAK_CsaShow computed(2, 1);
    EXPECT_EQ(ShowConversion::fromComputedShow(computed)->GetNumberofEnabledStep(), 1);
    computed.setScene(1, std::make_unique<VAK_CsaScene>(computed));
    EXPECT_EQ(ShowConversion::fromComputedShow(computed)->GetNumberofEnabledStep(), 1);
}

// The interfaces round the two shares of a fade down one by one, so a level may lie one below the live one.
TEST_F(ShowConversionTest, SampledFramesAreTheLiveOnes)
{
    constexpr int kChannels = 24;
    constexpr int kStart = 4;
    CORVFixture* head = patchFixture(show, show.Keep(sixteenChannels()), CDmxAddr(kStart + 1));
    CORVScene* scene = show.InsertScene();
    scene->SetNbLoop(2);
    setLevels(addStep(scene, 7, 3), head, {10, 200, 255, 255, 255, 30, 255, 0, 90, 17, 64, 32});
    setLevels(addStep(scene, 25, 1), head, {11, 3, 0, 1, 200, 60, 0, 255, 90, 255, 128, 0});
    scene->GetCurrentStep()->SetDimmer(40);
    addStep(scene, 0, 4)->SetDmxValue(CDmxAddr(1), 77, nullptr);
    show.SetCurrentScene(scene);

    const auto computed = convert(kChannels);
    const VAK_SsaShow sampled(*computed, *createSceneIndex(), 25);
    VAK_BufferStreamAbstractSsaScene stream(*sampled.scene(1), true);
    const VAK_ByteArray file(std::istreambuf_iterator<char>(&stream), {});

    int frames = 0;
    for (std::size_t block = 0; block < file.size(); block += 2 + kChannels) {
        for (int repeat = wordAt(file, block, LowByteFirst); repeat > 0; --repeat, ++frames) {
            CDmxUniverses live;
            scene->GetLiveDmxData(show.GetFixtures(), live);
            for (int channel = 0; channel < kChannels; ++channel) {
                int expected = live.GetUniverse(0)[channel];
                int stored = file[block + 2 + channel];
                if (channel == kStart || channel == kStart + 2) {
                    ++channel;
                    expected = expected << 8 | live.GetUniverse(0)[channel];
                    stored = stored << 8 | file[block + 2 + channel];
                }
                ASSERT_NEAR(stored, expected, 1) << "channel " << channel << " of frame " << frames;
            }
        }
    }
    EXPECT_EQ(frames, 2 * 40 - 7);
}

} // namespace
