/*
 * Exports sampled shows in the file set versions 0 to 3 and compares names, order and contents of
 * the files. The fixture is itself the writer that the export calls, so the files land in its map
 * instead of in a device. Versions 0 and 1 use records with fixed places, versions 2 and 3 records
 * that grow with their content. The tests change the prepared show, call write() and look at what
 * has arrived.
 */
#include "StandAlone/sampled/VAK_SsaShow.h"

#include "StandAlone/sampled/ShowParameterImage.h"
#include "StandAlone/sampled/VAK_Writer.h"
#include "StandAlone/show/VAK_SceneIndex.h"
#include "StandAlone/transfer/VAK_CRC.h"
#include "runtime/VAK_Error.h"
#include "tests/StandAlone/SampleShows.h"

#include <gtest/gtest.h>

#include <iterator>

using namespace SampleShows;

namespace {

// write() passes the fixture to exportFiles(), which calls back setProgress() and writeFile().
// These collect everything for the test to compare.
class VAK_SsaShowTest : public testing::Test, public VAK_Writer
{
protected:
    void setProgress(std::uint32_t done, std::uint32_t total, const VAK_WString& text) override
    {
        reports.push_back(std::to_string(done) + "/" + std::to_string(total) + " " + text.toStdString());
    }
    bool writeFile(const std::string& name, std::istream& data, std::uint64_t) override
    {
        // Stands for running out of memory in the middle of an export. `failingFile` is empty
        // unless a test sets it.
        if (name == failingFile) throw std::bad_alloc();
        order += name + " ";
        files[name].assign(std::istreambuf_iterator<char>(data), {});
        return true;
    }

    bool write(VAK_SsaShow& show, int version)
    {
        // Starts from nothing, so that files of an earlier version can't be taken for results of
        // this one.
        files.clear();
        order.clear();
        reports.clear();
        return show.exportFiles(*this, version);
    }

    // What is left of a record behind its first bytes.
    VAK_ByteArray from(const std::string& file, std::size_t position)
    {
        return slice(files[file], position, files[file].size() - position);
    }

    const VAK_PageSceneIndex index{200, 8, 99};
    // Must be declared before `sampled`, which is built from it. Later changes to the scenes of
    // `computed` still reach the export, and several tests rely on that.
    std::unique_ptr<VAK_CsaShow> computed = introAndHold();
    VAK_SsaShow sampled{*computed, index, 25};
    // Asking with [] for a file that wasn't written gives an empty one. Tests that must tell a
    // missing file from an empty one use count() or at().
    std::map<std::string, VAK_ByteArray> files;
    std::string order;
    std::vector<std::string> reports;
    std::string failingFile;
};

TEST_F(VAK_SsaShowTest, EachVersionHasItsFilesInOrder)
{
    const VAK_ByteArray copy = bytes("01 02");
    // An extra entry is written first and unchanged in all four versions.
    sampled.setEntry("show.kwm", &copy);
    const std::string fixed = "show.kwm Scene_1.sdv Scene_1.sdp Scene_2.sdv Scene_2.sdp ";
    const std::string growing = "show.kwm Scene_1.sdv Scene_1.sdp2 Scene_2.sdv Scene_2.sdp2 ";
    const std::string records = "page_0.sdp2 zone_0.sdp2 time.sdp2 area.ini show_map.xml timestamp.sdp2 Show.sdp2 ";
    const std::string expected[] = {fixed + "show_map.xml timestamp.sdp2 Show.sdp ",
                                    fixed + "area.ini show_map.xml timestamp.sdp2 Show.sdp ", growing + records,
                                    growing + "color.sdp2 " + records};
    for (int version = 0; version <= 3; ++version) {
        ASSERT_TRUE(write(sampled, version));
        EXPECT_EQ(order, expected[version]);
        EXPECT_EQ(files["show.kwm"], copy);
        // The last report but one. The total stays at 16, whatever number of files the version
        // has.
        EXPECT_EQ(reports.end()[-2], "15/16 Writing Show parameters") << version;
        EXPECT_EQ(reports.back(), "16/16 Done");
    }
    sampled.setSyncMode(2);
    ASSERT_TRUE(write(sampled, 1));
    EXPECT_EQ(files["Sync.ini"], bytes("01"));
    EXPECT_EQ(files["area.ini"], VAK_ByteArray(25, 0xFF));

    // Version 3 is the last one; 4 is refused with an error.
    EXPECT_FALSE(write(sampled, 4));
    EXPECT_EQ(lastError(), VAK_InvalidArgument);
}

TEST_F(VAK_SsaShowTest, ValuesHoldAllLoopsFromTheEndOfTheFirstFade)
{
    ASSERT_TRUE(write(sampled, 1));
    // A run is two bytes of length, low byte first, and four levels. The 40 frames are the first
    // step (10), the second (5), ten different frames of the fade back, and both steps again: 14
    // runs of 6 bytes.
    EXPECT_EQ(files["Scene_1.sdv"].size(), 84u);
    EXPECT_EQ(VAK_CRC::compute(files["Scene_1.sdv"]), 0xFA2A);
    EXPECT_EQ(slice(files["Scene_1.sdv"], 0, 6), bytes("0A 00 FF 00 80 0A"));
    // 25 ticks of 40 ms are 25 equal frames at 25 Hz, so one run of 0x19.
    EXPECT_EQ(files["Scene_2.sdv"], bytes("19 00 10 20 30 40"));

    sampled.setFrequency(40);
    sampled.setRunLength(false);
    ASSERT_TRUE(write(sampled, 1));
    // The same second has 40 frames at 40 Hz, and without run lengths each frame takes its own 6
    // bytes.
    EXPECT_EQ(files["Scene_2.sdv"].size(), 40u * 6);
}

TEST_F(VAK_SsaShowTest, LongRunsAreSplitAndShortScenesAreEmpty)
{
    VAK_CsaShow show(1, 1);
    addStep(addScene(show, 1), 5000, 65000, {7});
    addStep(addScene(show, 2), 0, 1);
    addScene(show, 3);
    VAK_SsaShow constant(show, index, 25);
    ASSERT_TRUE(write(constant, 2));
    // 5000 + 65000 ticks are 70000 equal frames, more than a length of two bytes can tell: 65535
    // (FF FF) and 4465 (71 11).
    EXPECT_EQ(files["Scene_1.sdv"], bytes("FF FF 07 71 11 07"));
    EXPECT_EQ(files["Scene_2.sdv"], bytes("01 00 00"));
    // A scene without steps gets no file.
    EXPECT_EQ(files.count("Scene_3.sdv"), 0u);

    constant.setFrequency(10);
    ASSERT_TRUE(write(constant, 2));
    // A frame now lasts 100 ms and the scene 40, so no frame fits. The file is written all the
    // same, with nothing in it.
    EXPECT_TRUE(files.at("Scene_2.sdv").empty());
}

TEST_F(VAK_SsaShowTest, SceneParameters)
{
    computed->scene(1)->setFlag2(true);
    computed->scene(2)->setName(L"A name of twenty \x20AC..");
    computed->scene(2)->setUserData(std::make_unique<std::istringstream>("BM"));
    sampled.zone(0)->setChannel(1, false);
    const std::string playback = "0E 00 00 00 01 01 01 00 0A 00 ";
    const std::string name = "49 6E 74 72 6F 00 ";
    const std::string padding = "00 00 00 00 00 00 00 00 00 00 00 00";

    ASSERT_TRUE(write(sampled, 0));
    // One byte for each channel, and channel 1, taken out of the zone above, is 0. This part has a
    // fixed size, 512 bytes in version 0 and 1024 in version 1, and the playback values follow it.
    EXPECT_EQ(slice(files["Scene_1.sdp"], 0, 5), bytes("01 00 01 01 00"));
    EXPECT_EQ(from("Scene_1.sdp", 512), bytes(playback + name + padding));
    // The name field begins at 522, so byte 535 is the 14th letter, the "n" of "twenty". The "t"
    // follows, then zeros: the name is cut after 15 letters.
    EXPECT_EQ(from("Scene_2.sdp", 535), bytes("6E 74 00 00 00"));
    ASSERT_TRUE(write(sampled, 1));
    EXPECT_EQ(from("Scene_1.sdp", 1024), bytes(playback + "00 00 00 00 " + name + padding));
    for (const int version : {2, 3}) {
        ASSERT_TRUE(write(sampled, version));
        // The growing record has no padding. The name has its length before it, 06 for the five
        // letters and the closing zero.
        EXPECT_EQ(files["Scene_1.sdp2"], bytes("12 00 01 00 " + playback + "04 00 06 00 00 00 " + name));
        // The picture is the stream that was set as user data, copied as it is.
        EXPECT_EQ(files["Scene_2.bmp"], bytes("42 4D"));
    }
}

TEST_F(VAK_SsaShowTest, ShowParametersOfTheFixedVersions)
{
    const auto show = [this](std::size_t position, std::size_t count) {
        return slice(files["Show.sdp"], position, count);
    };
    sampled.addZone(std::make_unique<VAK_SsaZone>(sampled, false));
    sampled.page(0)->setZone(sampled.zone(1));

    ASSERT_TRUE(write(sampled, 0));
    EXPECT_EQ(show(0, 23), bytes("01 00 01 02 01 00 00 00 00 00 02 00 07 00 42 04 56 01 44 12 B2 02 00"));
    EXPECT_EQ(show(574 + 8, 2), bytes("01 00"));
    // One byte for each channel: the flags 6 and 7 give C0, flag 7 and the type Red A0, channel 2
    // has nothing set, and channel 3 has flag 7.
    EXPECT_EQ(show(1084, 5), bytes("C0 A0 00 80 00"));
    EXPECT_EQ(from("Show.sdp", 2876), bytes("01 00 00 00 00 00"));

    sampled.setFrequency(30);
    ASSERT_TRUE(write(sampled, 1));
    EXPECT_EQ(files["Show.sdp"].size(), 3416u);
    // A trigger's scene number takes two bytes here, high byte first (00 01), where version 0 has
    // one.
    EXPECT_EQ(show(0, 26), bytes("13 00 00 00 04 00 02 01 00 00 00 00 00 02 09 00 42 04 56 00 01 44 12 B2 00 02"));
    EXPECT_EQ(show(576 + 8, 2), bytes("01 00"));
    EXPECT_EQ(show(1086, 4), bytes("C0 A0 00 80"));
    EXPECT_EQ(show(3390, 2), bytes("01 00"));

    EXPECT_FALSE(write(sampled, 0));
    EXPECT_EQ(lastError(), VAK_ShowFrequencyNotSupported);
    // The frequency is checked before the first file is written, so a refused export leaves
    // nothing half done.
    EXPECT_TRUE(files.empty());
}

TEST_F(VAK_SsaShowTest, FixedVersionsRefuseWhatHasNoRoom)
{
    const auto errorOf = [this](int version) {
        VAK_ByteArray image;
        return ShowParameterImage::exportToByteArray(sampled, version, image) ? VAK_NoError : lastError();
    };
    // With the two of the show these make 112 triggers, the most that fit in version 1: 16 + 112 *
    // 5 = 576, where the pages begin.
    for (int i = 2; i < 112; ++i)
        addTrigger(*computed->scene(1), "42 00 00");
    EXPECT_EQ(errorOf(1), VAK_NoError);
    sampled.setPage(6, nullptr);
    EXPECT_EQ(errorOf(0), VAK_TooManyPages);
    sampled.setPage(26, nullptr);
    EXPECT_EQ(errorOf(1), VAK_TooManyPages);
    // Removed so that the error below comes from the triggers and not from the pages.
    sampled.removePage(26);
    addTrigger(*computed->scene(1), "42 00 00");
    EXPECT_EQ(errorOf(1), VAK_TooManyTimeTriggers);

    // A page record names its zone, so a page without one can't be written.
    sampled.page(0)->setZone(nullptr);
    EXPECT_EQ(errorOf(2), VAK_OutOfBounds);
}

TEST_F(VAK_SsaShowTest, RecordsOfTheGrowingVersions)
{
    addStep(addScene(*computed, 199), 0, 1);
    sampled.addScene(199, *computed->scene(199), nullptr);
    // Sorts the scenes into pages again, now that 199 has been added. It comes to page 2, and page
    // 1 stays empty and gets no file.
    sampled.buildPagesAndZones(index);
    sampled.page(2)->setName("P");
    sampled.zone(0)->setName("Z");
    sampled.setChannelPatch(0, 3);
    for (const unsigned channel : {0, 2, 3}) {
        sampled.channelSetting(channel).setChannelType(VAK_ChannelSetting::WhiteOrAmber);
        sampled.channelSetting(channel).setColorMax(channel == 2 ? 0x00BFFF : 0xFFFFFF);
        sampled.channelSetting(channel).setName(std::string(40, 'A' + channel));
    }

    ASSERT_TRUE(write(sampled, 2));
    EXPECT_EQ(slice(files["Show.sdp2"], 0, 25),
              bytes("10 00 01 00 19 00 04 00 01 00 03 00 17 00 00 00 FF 00 C0 A0 00 80 00 00 00"));
    EXPECT_EQ(files["Show.sdp2"].size(), 25u + 510);
    EXPECT_EQ(files["page_0.sdp2"], bytes("0A 00 01 00 01 00 02 00 00 00 01 00 00"));
    // Three channels were given a color, but there are only two records of 40 bytes, those of the
    // channels 0 and 2.
    EXPECT_EQ(files["page_2.sdp2"], bytes("0A 00 01 00 C7 00 01 00 00 00 02 00 50 00"));
    EXPECT_EQ(files.count("page_1.sdp2"), 0u);
    EXPECT_EQ(files["zone_0.sdp2"], bytes("04 00 01 00 02 00 01 01 01 01 5A 00"));
    EXPECT_EQ(files["time.sdp2"], bytes("04 00 01 00 02 00 42 04 56 00 01 44 12 B2 00 02"));
    EXPECT_EQ(files["area.ini"], bytes("FF FF FF"));
    // The same two bytes are 00 00 in the record of scene 1, which is on page 0.
    EXPECT_EQ(slice(files["Scene_199.sdp2"], 18, 2), bytes("02 00"));

    ASSERT_TRUE(write(sampled, 3));
    EXPECT_EQ(slice(files["Show.sdp2"], 0, 20), bytes("12 00 02 00 19 00 04 00 01 00 03 00 19 00 00 00 FF 00 01 00"));
    EXPECT_EQ(slice(files["Show.sdp2"], 36, 20), bytes("00 1F 01 00 00 00 00 00 80 1F 00 00 00 00 00 00 00 00 03 00"));
    EXPECT_EQ(files["color.sdp2"].size(), 6u + 2 * 40);
    // Byte 45 ends the first record with an "A": the 40 letters are cut to 32, with no closing
    // zero. In the second record the color 0x00BFFF stands low byte first as FF BF 00 00, and then
    // the name begins with "C".
    EXPECT_EQ(slice(files["color.sdp2"], 45, 10), bytes("41 00 00 00 00 FF BF 00 00 43"));
}

TEST_F(VAK_SsaShowTest, MapNamesScenesPagesAndZones)
{
    // A letter outside ASCII, a control character and three characters that XML reserves. The
    // control character becomes a space in the map.
    computed->scene(2)->setName(L"<\xE9\x01&>");
    ASSERT_TRUE(write(sampled, 1));
    // The time differs at each export, so it is taken from the timestamp file. That also checks
    // that both files tell the same time.
    const std::string time = std::to_string(readLowByteFirst(files["timestamp.sdp2"].data(), 8));
    EXPECT_EQ(std::string(files["show_map.xml"].begin(), files["show_map.xml"].end()),
              R"(<?xml version="1.0" encoding="utf-8"?>
<root>
  <timestamp>)" + time +
                  R"(</timestamp>
  <Scenes count="2">
    <item index="1">
      <Scene name="Intro" affectedPage="0" hasPicture="no"/>
    </item>
    <item index="2">
      <Scene name="&lt;é &amp;&gt;" affectedPage="0" hasPicture="no"/>
    </item>
  </Scenes>
  <Pages count="1">
    <item index="0">
      <Page name="" affectedZone="0"/>
    </item>
  </Pages>
  <Zones count="1">
    <item index="0">
      <Zone name=""/>
    </item>
  </Zones>
</root>
)");
}

TEST_F(VAK_SsaShowTest, Version0MakesTheChannelCountEven)
{
    VAK_CsaShow show(3, 1);
    addStep(addScene(show, 1), 0, 1, {1, 2, 3});
    VAK_SsaShow odd(show, index, 25);
    ASSERT_TRUE(write(odd, 0));
    // A fourth level of 0 is added to the three, and the zone below has 00 for that channel.
    EXPECT_EQ(files["Scene_1.sdv"], bytes("01 00 01 02 03 00"));
    EXPECT_EQ(slice(files["Scene_1.sdp"], 0, 4), bytes("01 01 01 00"));
}

TEST_F(VAK_SsaShowTest, LackOfMemoryFailsTheExport)
{
    failingFile = "Scene_2.sdv";
    // The exception from writeFile() must not leave exportFiles(); it becomes a result and an
    // error code.
    EXPECT_FALSE(write(sampled, 1));
    EXPECT_EQ(lastError(), VAK_OutOfMemory);
}

} // namespace
