/*
 * Checks the parts a show is made of: channel options, time triggers, scene numbering and channel
 * pairs. The trigger tests go round trip: a record is parsed, described, written back and compared
 * with the bytes it came from. Refusals show as an empty or false result, for an oversized scene
 * number also as a code in lastError.
 */
#include "StandAlone/show/VAK_SceneIndex.h"
#include "runtime/VAK_Error.h"
#include "tests/StandAlone/SampleShows.h"

#include <gtest/gtest.h>

using namespace SampleShows;

TEST(VAK_ChannelSetting, OptionByteAndRecord)
{
    VAK_ChannelSetting setting;
    setting.setOptionByte(0xA4);
    EXPECT_EQ(setting.channelType(), VAK_ChannelSetting::Red);
    EXPECT_EQ(setting.toOptionByte(), 0xA4);

    // The type set here survives the loading of 0x80, so that byte alone does not decide what
    // channelType returns.
    setting.setChannelType(VAK_ChannelSetting::WhiteOrAmber);
    setting.setOptionByte(0x80);
    EXPECT_EQ(setting.channelType(), VAK_ChannelSetting::WhiteOrAmber);
    EXPECT_EQ(setting.toOptionByte(), 0x80);

    setting.setOptionByte(0x4C);
    setting.setColorIndex(5);
    EXPECT_EQ(setting.toRecord(), 0x51B40u);
}

TEST(VAK_TimeTrigger, EveryKindIsReadWrittenAndDescribed)
{
    const struct
    {
        // Clock times are minutes, high byte first: 01 E5 is 485, or 8 * 60 + 5, hence 8:5. A
        // range may run past midnight: 06 18 is 1560, or 26:0.
        const char* record;
        // How the scene number ends the record: 0 leaves it out, 1 takes one byte, 2 takes two, as
        // in 01 2C for 300.
        int mode;
        const char* text;
    } cases[] = {
        {"42 01 E5 03", 1, "Scene 3 EveryDay at 8:5"},
        {"44 0A 85 03", 1, "Scene 3 EveryDay at Sunrise - 1:15"},
        {"24 02 79 12 EE", 0, "Scene 0 Every June Monday at Sunset + 0:30"},
        {"12 02 59 03 3F 04 B0 01 2C", 2, "Scene 300 From June Day1 To August Day31 at 20:0"},
        {"41 04 B0 06 18 00 0A 03", 1, "Scene 3Every day Between 20:0 And 26:0 every 0:10"},
        {"21 00 00 04 B0 08 70 00 3C", 0, "Scene 0EachEveryMonth Between 20:0 And 36:0 every 1:0"},
        {"11 FF FF 00 26 00 00 00 01 00 02", 0,
         "Scene 0FromMonth655 WednesdayToEveryMonth SaturdayBetwwen 0:0 And 0:1 every 0:2"},
    };
    for (const auto& [text, mode, description] : cases) {
        const VAK_ByteArray record = bytes(text);
        std::size_t position = 0;
        const auto trigger = VAK_TimeTrigger::createFromByteArray(record, position, mode);
        ASSERT_TRUE(trigger) << text;
        EXPECT_EQ(position, record.size());
        EXPECT_EQ(trigger->byteSize(mode), record.size());
        EXPECT_EQ(trigger->toString(), description);
        VAK_ByteArray written;
        EXPECT_TRUE(trigger->exportToByteArray(written, mode));
        EXPECT_EQ(written, record);

        // The first reading moved the position to the end. Without its last byte the record must
        // be refused.
        position = 0;
        EXPECT_FALSE(VAK_TimeTrigger::createFromByteArray(slice(record, 0, record.size() - 1), position, mode));
    }
}

TEST(VAK_TimeTrigger, RefusesForeignRecordsAndSceneNumbersThatDoNotFit)
{
    std::size_t position = 0;
    EXPECT_FALSE(VAK_TimeTrigger::createFromByteArray(bytes("43 00 00"), position, 0));
    // Complete for mode 0, but of the kind with two dates, so it is not refused for missing bytes.
    EXPECT_FALSE(VAK_TtSpecificDaySpecificHour().loadFromByteArray(bytes("12 02 59 03 3F 04 B0"), position, 0));
    EXPECT_EQ(position, 0u);

    VAK_TtEveryDaySpecificHour trigger(18, 30);
    trigger.setSceneIndex(256);
    VAK_ByteArray record;
    EXPECT_FALSE(trigger.exportToByteArray(record, VAK_TimeTrigger::OneByteSceneNumber));
    EXPECT_EQ(lastError(), VAK_OutOfBounds);
}

TEST(VAK_SceneIndex, NumbersAndNamesScenes)
{
    VAK_SimpleSceneIndex simple(2);
    EXPECT_EQ(simple.next(), 1);
    EXPECT_EQ(simple.currentName(), L" Scene 2");
    EXPECT_EQ(simple.next(), 2);
    EXPECT_FALSE(simple.hasNext());
    EXPECT_EQ(simple.next(), -1);
    EXPECT_EQ(simple.sceneNumberIn(1, 0), -1);

    VAK_PageSceneIndex paged(200, 8, 99);
    EXPECT_EQ(paged.sceneNumberAt(7), 8);
    EXPECT_TRUE(paged.nextPage());
    EXPECT_EQ(paged.current(), 100);
    EXPECT_EQ(paged.currentName(), L"Page B1 Scene 1");
    // Page 5 is A2 because the letters A to E are used up before the digit rises.
    EXPECT_EQ(paged.sceneName(5 * 99 + 3), L"Page A2 Scene 3");
    EXPECT_EQ(paged.sceneNumberIn(1, 3), 103);
    // 200 scenes at 8 a page fill 25 pages, whose numbers start 99 apart: 24 * 99 + 8 = 2384.
    EXPECT_EQ(paged.last(), 2384);
}

TEST(VAK_Show, FewerChannelsDropThePairsThatReachBeyondThem)
{
    VAK_CsaShow show(6, 1);
    show.setChannelPatch(0, 1);
    show.setChannelPatch(2, 5);
    show.setChannelPatch(4, 3);
    show.setChannelPatch(3, 6);
    // Channels 0 to 3 remain. A pair goes as soon as one side lies beyond them, be it the second
    // (2, 5) or the first (4, 3).
    show.setChannelCount(4);
    EXPECT_EQ(show.fineChannels(), (VAK_Show::ChannelMap{{0, 1}}));
    EXPECT_EQ(show.coarseChannels(), (VAK_Show::ChannelMap{{1, 0}}));
}
