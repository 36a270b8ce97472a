/*
 * Tests how computed shows play and how they become the memory image of an interface and are read
 * back. Playing is checked against fixed frames and against the slower way of asking channel by
 * channel. The image is checked byte by byte, at the limits of its size, and with damaged input,
 * which must give an error or a show that can be played. Most tests build their shows with
 * SampleShows and take the image from imageOf().
 */
#include "StandAlone/transfer/VAK_CRC.h"
#include "runtime/VAK_Error.h"
#include "tests/StandAlone/SampleShows.h"

#include <gtest/gtest.h>

#include <random>

using namespace SampleShows;

namespace {

VAK_ByteArray imageOf(VAK_CsaShow& show, int byteOrder = HighByteFirst)
{
    VAK_ByteArray image;
    EXPECT_TRUE(show.exportToByteArray(image, byteOrder));
    return image;
}

int exportError(VAK_CsaShow& show)
{
    VAK_ByteArray image;
    return show.exportToByteArray(image, HighByteFirst) ? VAK_NoError : lastError();
}

} // namespace

// Time 0 is the end of the first fade. The wait of 10 ticks lasts until 400 ms and the second step
// until 600; then the first step fades in again until 1000. At 800, halfway, channel 0 is at 7F,
// but channel 1, which lacks the flag, has been at FF since 600.
TEST(VAK_CsaScene, BeginsAfterItsFirstFadeAndWrapsAround)
{
    VAK_CsaShow show(4, 1);
    for (const unsigned channel : {0, 2, 3})
        show.channelSetting(channel).setFlag7(true);
    show.setChannelPatch(2, 3);
    VAK_CsaScene& scene = addScene(show, 1);
    addStep(scene, 10, 10, bytes("FF FF FF 00"));
    addStep(scene, 0, 5, bytes("00 00 00 00"));

    const std::pair<unsigned, const char*> frames[] = {
        {0, "FF FF FF 00"},   {399, "FF FF FF 00"}, {400, "00 00 00 00"},
        {600, "00 FF 00 00"}, {800, "7F FF 7F 80"}, {1000, "FF FF FF 00"},
    };
    for (const auto& [time, levels] : frames) {
        VAK_ByteArray frame(4);
        EXPECT_EQ(scene.getValuesAt(frame.data(), time), 4u);
        EXPECT_EQ(frame, bytes(levels)) << time;
    }
    // Without a loop count this is one whole round: 10 + 10 + 0 + 5 ticks.
    EXPECT_EQ(scene.playLength(), 25u);
    scene.setLoopCount(2);
    // Two rounds are 50 ticks, less the first fade of 10.
    EXPECT_EQ(scene.playLength(), 40u);
}

TEST(VAK_CsaScene, WholeFramesAreTheLevelsOfTheirChannels)
{
    constexpr unsigned kChannels = 40;
    // A fixed seed, so that a failure can be repeated.
    std::mt19937 random(14);
    VAK_CsaShow show(kChannels, 1);
    for (unsigned channel = 0; channel < kChannels; ++channel) {
        show.channelSetting(channel).setFlag7(random() % 4 != 0);
        if (random() % 3 == 0) show.setChannelPatch(channel, random() % kChannels);
    }
    VAK_CsaScene& scene = addScene(show, 1);
    for (int step = 0; step < 12; ++step) {
        VAK_ByteArray levels(kChannels);
        for (std::uint8_t& level : levels)
            level = random() % 2 ? 77 : random();
        // Fades of 0 to 19 ticks and waits of 0 to 2, so that some steps can have no length at
        // all.
        addStep(scene, random() % 20, random() % 3, levels);
    }
    // Then with steps that are shorter than the show thinks, as a sampled show can leave them.
    for (const unsigned levelsInStep : {kChannels, kChannels / 2}) {
        scene.setChannelCount(levelsInStep);
        for (std::uint64_t time = 0; time < scene.duration(); time += 40) {
            // Filled with 1, so that a channel which getValuesAt() leaves out doesn't look like a
            // dark one.
            VAK_ByteArray frame(kChannels, 1);
            scene.getValuesAt(frame.data(), time);
            for (unsigned channel = 0; channel < kChannels; ++channel)
                ASSERT_EQ(frame[channel], scene.getValueAt(channel, time)) << channel << " at " << time;
        }
    }
}

TEST(VAK_CsaShow, ImageIsWhatTheInterfacesExpect)
{
    const auto show = introAndHold();
    const VAK_ByteArray image = imageOf(*show);
    EXPECT_EQ(image.size(), 574u);
    // The checksum covers the whole image, the slice only its header. The slice helps to find the
    // place when both differ.
    EXPECT_EQ(VAK_CRC::compute(image), 0x9DED);
    EXPECT_EQ(slice(image, 0, 12), bytes("02 05 00 01 01 00 00 02 FF 02 00 08"));

    const VAK_ByteArray little = imageOf(*show, LowByteFirst);
    // The words at 6 and 10 are swapped, the two bytes at 8 are not. The last word, 8, is the size
    // of the triggers: two records of three bytes, each with one byte for its scene.
    EXPECT_EQ(slice(little, 6, 6), bytes("02 00 FF 02 08 00"));
    EXPECT_EQ(slice(little, 522, 8), bytes("42 04 56 01 44 12 B2 02")) << "triggers keep their byte order";
}

TEST(VAK_CsaShow, ImageReadBackIsWrittenTheSame)
{
    for (const int order : {HighByteFirst, LowByteFirst}) {
        const VAK_ByteArray image = imageOf(*introAndHold(), order);
        VAK_ByteArray memory = image;
        // The image begins at byte 3 and has unrelated bytes before and behind it, so the reader
        // must respect the offset and find the end by itself.
        memory.insert(memory.begin(), 3, 0xEE);
        memory.resize(2048, 0xFF);
        // Begins with other channels and scenes than the image, so that anything left over from
        // before would show in the export.
        const auto show = plain(512, 7);
        ASSERT_TRUE(show->loadFromByteArray(memory, order, 3));
        EXPECT_EQ(imageOf(*show, order), image);
    }
}

TEST(VAK_CsaShow, OddChannelCountAndOffsetZero)
{
    VAK_CsaShow show(7, 0);
    addStep(addScene(show, 1), 0, 0);
    const VAK_ByteArray image = imageOf(show);
    // Offset 0 is written as FF, where a show with offset 1 has 00.
    EXPECT_EQ(slice(image, 2, 2), bytes("FF 03"));
    // Eight bytes follow the ten that are compared: the seven levels are filled up to an even
    // count.
    EXPECT_EQ(slice(image, image.size() - 18, 10), bytes("00 01 00 00 FF FF 00 00 00 01"));
}

TEST(VAK_CsaShow, RefusesWhatTheImageCannotHold)
{
    // 530 bytes, and 10 for each step.
    EXPECT_EQ(exportError(*plain(2, 1, 26161)), VAK_NoError);
    // 530 + 10 * 26161 is 262140 bytes; one more step makes 262150, which is past 2^18 = 262144.
    EXPECT_EQ(exportError(*plain(2, 1, 26162)), VAK_ShowTooBig);
    // The second scene begins at byte 131076, or 516 bytes earlier.
    EXPECT_EQ(exportError(*plain(512, 2, 251)), VAK_NoError);
    EXPECT_EQ(exportError(*plain(512, 2, 252)), VAK_ShowTooBig);

    // A trigger's scene number takes one byte in the image, and 256 doesn't fit into it.
    const auto show = plain(2, 256);
    addTrigger(*show->scene(256), "42 00 00");
    EXPECT_EQ(exportError(*show), VAK_OutOfBounds);
    for (int i = 0; i < 255; ++i)
        addTrigger(*show->scene(1), "42 00 00");
    // There are now 256 triggers, and scene 256 still has one. The count is reported before the
    // scene number.
    EXPECT_EQ(exportError(*show), VAK_TooManyTimeTriggers);
}

TEST(VAK_CsaShow, StepCapacityIsTheLastCountThatFits)
{
    // Limited by the memory (twice), by the header's size byte (twice), by the reach of the offset table.
    const struct
    {
        unsigned channels;
        unsigned scenes;
        std::uint64_t memorySize;
    } cases[] = {{4, 1, 4096}, {59, 20, 3072}, {4, 1, 1 << 20}, {512, 1, 1 << 20}, {512, 3, 1 << 18}};
    for (const auto& [channels, scenes, memorySize] : cases) {
        const auto show = plain(channels, scenes);
        // Five bytes, and one for the scene number: the 6 that stepCapacity() is given below.
        addTrigger(*show->scene(1), "22 00 65 00 00");
        const std::size_t capacity = VAK_CsaShow::stepCapacity({channels, scenes, 6, 1}, memorySize);
        // plain() has already given each scene one step, so the count begins at `scenes`.
        for (std::size_t steps = scenes; steps < capacity; ++steps)
            addStep(*show->scene(1), 0, 1);
        EXPECT_LE(imageOf(*show).size(), memorySize) << channels;

        addStep(*show->scene(1), 0, 1);
        EXPECT_TRUE(exportError(*show) == VAK_ShowTooBig || imageOf(*show).size() > memorySize) << channels;
    }
    EXPECT_EQ(VAK_CsaShow::stepCapacity({4, 1, 0, 1}, 0), 0u);
}

TEST(VAK_CsaShow, DamagedImagesGiveAShowOrAnError)
{
    const VAK_ByteArray image = imageOf(*introAndHold());
    VAK_CsaShow show(512, 1);
    // The image has no spare bytes at its end, so every shorter piece must be refused.
    for (std::size_t length = 0; length < image.size(); ++length) {
        ASSERT_FALSE(show.loadFromByteArray(slice(image, 0, length), HighByteFirst));
        ASSERT_EQ(lastError(), VAK_ShowLoadFailed) << length;
    }
    // An offset this near the end of the range would wrap around if the size of the image were
    // simply added to it.
    EXPECT_FALSE(show.loadFromByteArray(image, HighByteFirst, SIZE_MAX - 4));
    EXPECT_FALSE(show.loadFromByteArray(VAK_ByteArray(2048, 0xFF), HighByteFirst));
    EXPECT_EQ(lastError(), VAK_WrongShowVersion);

    std::mt19937 random(14);
    for (int round = 0; round < 2000; ++round) {
        VAK_ByteArray damaged = image;
        // Changes one of the bytes 1 to 11 in the header, and below one of the bytes 522 to 573,
        // where the triggers, the offset table and the scenes are.
        damaged[1 + random() % 11] = random() % 4;
        damaged[522 + random() % 52] = random();
        if (!show.loadFromByteArray(damaged, HighByteFirst)) continue;
        // The channel count comes from the damaged header, so the frame is sized by what the show
        // now says. Playing must stay inside it at whatever time is asked.
        VAK_ByteArray frame(show.channelCount());
        for (const auto& [number, scene] : show.scenes())
            scene->getValuesAt(frame.data(), random());
    }
}

TEST(VAK_CsaShow, ScenesThatShareTheirRecordAreRefused)
{
    const auto show = plain(2, 50);
    for (int i = 0; i < 200; ++i)
        addStep(*show->scene(1), 0, 1);
    // The image holds 250 steps, 201 in scene 1 and one in each of the other 49.
    VAK_ByteArray image = imageOf(*show);
    constexpr std::size_t kTable = 524;
    // Points the scenes 2 to 50 to the record of scene 1. If that were accepted, the 250 steps
    // would grow to 50 * 201 = 10050 when read.
    for (std::size_t entry = 1; entry < 50; ++entry)
        setWord(image, kTable + 2 * entry, wordAt(image, kTable, HighByteFirst), HighByteFirst);
    EXPECT_FALSE(show->loadFromByteArray(image, HighByteFirst));
    EXPECT_EQ(lastError(), VAK_ShowLoadFailed);
}
