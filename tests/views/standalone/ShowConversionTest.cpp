/*
 * Checks that a show keeps its content when it is converted to the form that the interface stores
 * and back, and that the stored form plays like the live show. The fixture class is itself the
 * specification passed to the converter. The plain tests build a show, convert it and look at
 * single values. The random test records a scene, converts it, sends it through the byte image,
 * and at each stage compares the sampled frames with the live output tick by tick.
 */
#include "views/standalone/ShowConversion.h"

#include "StandAlone/computed/VAK_CsaShow.h"
#include "StandAlone/sampled/VAK_BufferStreamAbstractSsaScene.h"
#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/show/VAK_SceneIndex.h"
#include "StandAlone/transfer/VAK_CsaSpecification.h"
#include "tests/Core/ShowBuilder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <random>

namespace {

using namespace ShowBuilder;

class ShowConversionTest : public testing::Test, public VAK_CsaSpecification
{
protected:
    // Returns the member itself, so a test that assigns `limits` before it calls `convert` gets a
    // conversion under the new limits.
    const StandAloneLimits& getStandAloneLimits() const override { return limits; }
    std::unique_ptr<VAK_CsaShow> convert(int channels) { return ShowConversion::toComputedShow(show, channels, *this); }

    // `next` is the name of a scene, not a number, so it may name a scene that is inserted later
    // or not at all. Each scene gets one step and an enabled time trigger, which is more triggers
    // than the limits allow once a second scene is added.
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
    // The disabled scene takes no number, so a, b and c become 1, 2 and 100: with two scenes on a
    // page, the third begins the next page. "beyond" is the fourth enabled scene and no longer
    // fits, so the link from c to it becomes 0, as does the link from b to the disabled scene.
    addScene("a", "c");
    addScene("off")->SetEnable(false);
    addScene("b", "off");
    addScene("c", "beyond");
    addScene("beyond");
    const auto computed = convert(4);
    ASSERT_EQ(computed->sceneCount(), 3u);
    EXPECT_EQ(computed->scene(1)->nextScene(), 100);
    EXPECT_TRUE(computed->scene(1)->flag0());
    EXPECT_EQ(computed->scene(2)->nextScene(), 0);
    EXPECT_FALSE(computed->scene(2)->flag0());
    EXPECT_EQ(computed->scene(100)->name(), L"c");
    EXPECT_EQ(computed->scene(100)->nextScene(), 0);
    EXPECT_EQ(computed->collectTimeTriggers().size(), 1u);

    // A scene with loop count 0 repeats without end and never reaches its successor, so the link
    // to c is dropped although c is still there.
    show.GetScene(0)->SetNbLoop(0);
    EXPECT_EQ(convert(4)->scene(1)->nextScene(), 0);
}

TEST_F(ShowConversionTest, ChannelSettingsFollowTheFixturesIntoTheSecondUniverse)
{
    // Addresses count from 1 and converted channels from 0, so address 521 becomes channel 520,
    // the ninth of the second universe. The fixture's seventh channel is therefore 526 and its
    // eleventh 530.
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
    // 65535 is the largest value that 16 bits hold, so this step shows that a long fade is not cut
    // short on the way.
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

TEST_F(ShowConversionTest, AnImageThatWasReadIsWrittenAgainAsItWas)
{
    limits = StandAloneLimits::image(255, 40, 512, 255, 65536);
    addScene("a", "b")->SetParamBit2(true);
    addStep(addScene("b", "a"), 5, 5)->SetDmxValue(CDmxAddr(8), 255, nullptr);
    show.GetPatchChannel(7)->fade = true;
    // Expectations inside are EXPECT and not ASSERT, because a fatal assertion can only be used in
    // a function that returns void.
    const auto imageOf = [this](const CORVShow& written) {
        VAK_ByteArray image;
        EXPECT_TRUE(ShowConversion::toComputedShow(written, 8, *this)->exportToByteArray(image, HighByteFirst));
        return image;
    };
    // Comparing the two images covers everything the image holds, without naming the fields one by
    // one. Both are written with 8 channels, though the show in between is created with 512.
    const VAK_ByteArray image = imageOf(show);
    VAK_CsaShow read(512, 1);
    ASSERT_TRUE(read.loadFromByteArray(image, HighByteFirst));
    const auto back = ShowConversion::fromComputedShow(read);
    EXPECT_EQ(imageOf(*back), image);
    EXPECT_TRUE(back->IsPlayCycle()) << "the interface goes on to the next scene";
}

TEST_F(ShowConversionTest, EmptyImageGivesAShowThatCanBeEdited)
{
    VAK_CsaShow computed(2, 1);
    EXPECT_EQ(ShowConversion::fromComputedShow(computed)->GetNumberofEnabledStep(), 1);
    // A scene without steps is a different case from no scene at all; both must still give one
    // enabled step.
    computed.setScene(1, std::make_unique<VAK_CsaScene>(computed));
    EXPECT_EQ(ShowConversion::fromComputedShow(computed)->GetNumberofEnabledStep(), 1);
}

// What the interface plays of a scene by itself, as its file holds it.
std::vector<VAK_ByteArray> framesOf(const VAK_SsaShow& show, unsigned scene)
{
    VAK_BufferStreamAbstractSsaScene stream(*show.scene(scene), true);
    const VAK_ByteArray file(std::istreambuf_iterator<char>(&stream), {});
    const std::ptrdiff_t levels = show.channelCount();
    std::vector<VAK_ByteArray> frames;
    for (auto block = file.begin(); block != file.end(); block += 2 + levels)
        frames.insert(frames.end(), block[0] | block[1] << 8, {block + 2, block + 2 + levels});
    return frames;
}

class PlayedAloneTest : public ShowConversionTest
{
protected:
    static constexpr int kChannels = 24;

    // A value that is listed twice is drawn twice as often: {0, 1, 1} gives 1 in about two of
    // three draws. The list must not be empty, because its size is the divisor.
    int oneOf(std::initializer_list<int> values) { return values.begin()[random() % values.size()]; }

    void recordAnything(CORVScene& scene)
    {
        // Only a show that was read back has free channels that fade.
        for (int channel = 0; channel < kChannels; ++channel)
            show.GetPatchChannel(channel)->fade = oneOf({0, 1, 1});
        scene.DeleteAllStep();
        scene.SetNbLoop(oneOf({0, 1, 2, 3}));
        scene.SetParamBit2(oneOf({0, 1}));
        for (int steps = oneOf({1, 1, 2, 3, 6}); steps > 0; --steps) {
            const int fade = oneOf({0, 1, 1, 2, 7, 25});
            // A step without a fade gets a second time of at least 1, so no step has both times
            // zero.
            CORVStep* step = addStep(&scene, fade, fade == 0 ? oneOf({1, 3}) : oneOf({0, 0, 1, 4}));
            uchar levels[16];
            // Two of the three choices are the ends of the range, so full swings and flat
            // stretches turn up far more often than with evenly spread levels.
            std::generate(std::begin(levels), std::end(levels), [&] { return oneOf({0, 255, int(random() % 256)}); });
            if (oneOf({0, 1, 1})) step->SetFixtureValues(head, levels, std::size(levels));
            // These are the addresses beside the head, which fills 5 to 20. Modulo 16 they pick
            // the different entries 1 to 8 of `levels`.
            for (const int channel : {1, 2, 3, 4, 21, 22, 23, 24})
                step->SetDmxValue(CDmxAddr(channel), levels[channel % 16], nullptr);
        }
    }

    static VAK_ByteArray playTick(CORVShow& live)
    {
        // The tick comes before the reading, so the frame holds the output after this tick and not
        // the one before it.
        live.Process();
        VAK_ByteArray frame(kChannels);
        for (int channel = 0; channel < kChannels; ++channel)
            frame[channel] = live.GetOutputValue(CDmxAddr(channel + 1));
        return frame;
    }

    // Plays the first scene in the Live tab, beside the interface. The fine bytes of the pairs count with their coarse
    // ones, or not at all: an image has no pairs, so a moving head is less smooth there.
    void expectPlayedAsLive(const VAK_CsaShow& stored, CORVShow& live, const VAK_CsaShow& pairs)
    {
        const VAK_SsaShow sampled(stored, *createSceneIndex(), 25);
        const std::vector<VAK_ByteArray> frames = framesOf(sampled, 1);
        ASSERT_FALSE(frames.empty());
        live.SetMode(CORVShow::Live);
        live.Play();
        live.SetCurrentScene(live.GetScene(0));
        // The interface plays the entry fade from whatever it has put out.
        for (int tick = sampled.scene(1)->entryFadeTime() / 40; tick > 0; --tick)
            live.Process();
        const auto expectLive = [&](const VAK_ByteArray& frame) {
            const VAK_ByteArray liveFrame = playTick(live);
            for (int channel = 0; channel < kChannels; ++channel) {
                // A fine byte alone may jump from 255 to 0 while the pair moves by a single unit,
                // so it is not compared by itself. Where `stored` knows the pair, both bytes form
                // one number: 10 and 200 give 10 * 256 + 200 = 2760. The tolerance of 2 then
                // applies to that number, otherwise to the 8-bit level.
                if (pairs.coarseChannelOf(channel)) continue;
                const auto fine = stored.fineChannelOf(channel);
                const auto levelIn = [&](const VAK_ByteArray& levels) {
                    return fine ? levels[channel] << 8 | levels[*fine] : levels[channel];
                };
                ASSERT_NEAR(levelIn(frame), levelIn(liveFrame), 2) << "channel " << channel;
            }
        };
        for (const VAK_ByteArray& frame : frames)
            ASSERT_NO_FATAL_FAILURE(expectLive(frame)) << "frame " << &frame - frames.data();
        // Then the file begins again, or the scene stays where it has ended.
        ASSERT_NO_FATAL_FAILURE(expectLive(stored.scene(1)->loopCount() == 0 ? frames.front() : frames.back()));
    }

    // The initializer uses `show`, which exists by then because base class members are constructed
    // first.
    CORVFixture* head = patchFixture(show, show.Keep(sixteenChannels()), CDmxAddr(5));
    // The seed is fixed, so a failing round, whose number the trace prints, comes back on the next
    // run.
    std::mt19937 random{32};
};

TEST_F(PlayedAloneTest, ShowsPlayAsInTheLiveTabAndStillDoWhenTheyAreReadBack)
{
    CORVScene* scene = show.InsertScene();
    for (int round = 0; round < 300; ++round) {
        SCOPED_TRACE(round);
        recordAnything(*scene);
        const auto computed = convert(kChannels);
        {
            SCOPED_TRACE("files");
            ASSERT_NO_FATAL_FAILURE(expectPlayedAsLive(*computed, show, *computed));
        }
        VAK_ByteArray image;
        VAK_CsaShow read(512, 1);
        ASSERT_TRUE(computed->exportToByteArray(image, HighByteFirst) && read.loadFromByteArray(image, HighByteFirst));
        {
            SCOPED_TRACE("image");
            ASSERT_NO_FATAL_FAILURE(expectPlayedAsLive(read, show, *computed));
        }
        SCOPED_TRACE("image, read back, saved and opened");
        QByteArray file;
        CORVShow opened;
        ASSERT_TRUE(ShowConversion::fromComputedShow(read)->SaveFile(file) && opened.LoadFile(file));
        // `read` also serves as the source of pairs here. The opened show was built from the
        // image, so both sides know the same pairs.
        ASSERT_NO_FATAL_FAILURE(expectPlayedAsLive(read, opened, read));
    }
}

} // namespace
