/*
 * Runs the shared USB model tests for the Bront3A and adds tests for what depends on its firmware
 * version. The fixture plugs in a simulated interface with a chosen revision; the tests then work
 * through the device and compare the simulator's files, parameter block and recorded transfers
 * with what they expect. Versions 0x0100 to 0x0103 differ in buttons, wheel, length of the
 * parameter block and the pictures that go with a show. What is set on the simulator has to be in
 * place before the device call that reads it.
 */
#include "StandAlone/transfer/VAK_DmxSampledStandAloneInterface.h"
#include "devices/interfaces/VAK_IoPortInterface.h"
#include "runtime/VAK_ByteOrder.h"
#include "tests/KorDevices/EveryUsbModel.h"
#include "tests/KorDevices/SmallShow.h"

#include <algorithm>

namespace {

const UsbModelCase kModels[] = {
    {"Bront3A", "KOR:BRONT3:650123", {1, 4, 5, 6, 8, 15, 16}, 2, 512, 12, UsbModelCase::ChangesOnly, 470152},
};
INSTANTIATE_TEST_SUITE_P(Bront3, EveryUsbModel, testing::ValuesIn(kModels), testing::PrintToStringParamName());

using Bytes = std::vector<std::uint8_t>;

constexpr char kFile[] = "Show1\\conf.ini";

class Bront3ATest : public UsbBench
{
protected:
    // The revision is set before the interface is plugged in, so that opening already sees it.
    testing::AssertionResult openWithFirmware(std::uint16_t version)
    {
        const auto interface = makeSimulatedInterface("Bront3A");
        interface->revision = version;
        return plugAndOpen(interface);
    }
    // The result of readItemValue is dropped, so a failed read shows only in the value.
    VAK_Variant read(int id)
    {
        VAK_Variant value;
        device->readItemValue(id, &value);
        return value;
    }
    bool writeShow(unsigned sceneCount)
    {
        return device->findInterface<VAK_DmxComputedStandAloneInterface>()->writeShow(*makeSmallShow(sceneCount),
                                                                                      "Show1", true);
    }
    std::size_t labelCount()
    {
        // Searching backwards from position 0 can match only at the very start, which makes rfind
        // a test for the prefix.
        return std::count_if(hardware->files.begin(), hardware->files.end(),
                             [](const auto& file) { return file.first.rfind("Language\\", 0) == 0; });
    }
};

TEST_F(Bront3ATest, ReadsItsButtonsAndItsWheel)
{
    ASSERT_TRUE(openWithFirmware(0x0101));
    hardware->ports = {0x00, 0xFF, 0xF9, 0x80};
    VAK_IoPortInterface& panel = *device->findInterface<VAK_IoPortInterface>();
    // The names are strung together, so a second pressed button would spoil the comparison too.
    std::string pressedButtons;
    bool pressed = false;
    for (int button = 0; button < panel.getButtonCount(); ++button)
        if (panel.getButtonState(button, pressed) && pressed) pressedButtons += panel.getButtonName(button);
    EXPECT_EQ(pressedButtons, "Color");

    int position = 0;
    // Cleared again, so that a true afterwards can come only from readWheel. The position 128 is
    // 0x80, the last of the port bytes.
    pressed = false;
    EXPECT_TRUE(panel.hasWheel());
    EXPECT_TRUE(panel.readWheel(0, pressed, position));
    EXPECT_TRUE(pressed);
    EXPECT_EQ(position, 128);
    EXPECT_FALSE(panel.readWheel(1, pressed, position));
    EXPECT_EQ(lastError(), VAK_OutOfBounds);
}

TEST_F(Bront3ATest, FirstFirmwareCanDoLess)
{
    ASSERT_TRUE(openWithFirmware(0x0100));
    VAK_IoPortInterface& panel = *device->findInterface<VAK_IoPortInterface>();
    EXPECT_EQ(panel.getButtonCount(), 8);
    EXPECT_FALSE(panel.hasWheel());
    EXPECT_EQ(dynamic_cast<VAK_SsaSpecification&>(*device).getFileSetVersion(), 2);
    EXPECT_FALSE(device->commitSettings());
    EXPECT_EQ(lastError(), VAK_NotSupported);

    device->clearParametersRead();
    ASSERT_TRUE(device->updateParameters(true));
    // The block of this firmware has 132 bytes, so the last transfer carries just the 4 bytes from
    // offset 128 on.
    EXPECT_EQ(hardware->takeTransfers().back().data.size(), 132u - 128);
}

TEST_F(Bront3ATest, EditThatWaitedForNewFirmwareKeepsTheLongerBlockWhole)
{
    ASSERT_TRUE(openWithFirmware(0x0100));
    item("Time Zone").setValue(60, true);
    EXPECT_FALSE(device->commitSettings());

    hardware->revision = 0x0103;
    // Bytes 132 to 139 lie beyond the 132-byte block that the device knew when the edit was made.
    // A commit from that old copy would lose the 0x5A; only byte 64, the time zone, may change.
    std::fill(&hardware->parameters[132], &hardware->parameters[140], 0x5A);
    Bytes expected = hardware->parameters;
    expected[64] = 60;
    ASSERT_TRUE(device->updateFirmware(VAK_FirmwareChannel::Stable));
    ASSERT_TRUE(device->commitSettings());
    EXPECT_EQ(hardware->parameters, expected);
}

TEST_F(Bront3ATest, FirmwareFeatureGoesByBuildTimeAndProtocolQueryByVersion)
{
    ASSERT_TRUE(openWithFirmware(0x0103));
    // The feature needs a build time later than this one: the same second is refused, one more is
    // enough. The version stays at 0x0103 throughout, and the query of protocols is allowed even
    // before that.
    hardware->buildTime = 1384942220;
    EXPECT_FALSE(device->hasFirmwareFeature());
    EXPECT_TRUE(device->canQueryProtocolSupport());
    ++hardware->buildTime;
    EXPECT_TRUE(device->hasFirmwareFeature());
}

TEST_F(Bront3ATest, ShortConfigurationKeepsItsValuesAndGrows)
{
    ASSERT_TRUE(openWithFirmware(0x0103));
    // Forty bytes end well before bytes 104 and 109, where the two edited values belong, so the
    // language reads as English until it is written.
    Bytes expected(40, 1);
    hardware->files[kFile] = expected;
    EXPECT_EQ(read(17).toNamedVariant().getName(), "From_show");
    EXPECT_EQ(read(66).toNamedVariant().getName(), "English");

    device->writeItemValue(66, VAK_NamedVariant("Chinese", 7));
    device->writeItemValue(64, 0x01020304);
    EXPECT_EQ(read(66).toNamedVariant().getName(), "Chinese");
    EXPECT_EQ(read(64), VAK_Variant(0x01020304u));
    // Drops the requests recorded so far, so that front() is the first one of the commit.
    takeRequests();
    ASSERT_TRUE(device->commitSettings());
    EXPECT_EQ(takeRequests().front(), "3(0)"); // no parameter block before the file

    // The file grows to 116 bytes. The first 40 keep their ones, the gap is filled with zeros, and
    // 0x01020304 is stored as 4, 3, 2, 1.
    expected.resize(116);
    expected[109] = 7;
    writeLowByteFirst(&expected[104], 4, 0x01020304);
    EXPECT_EQ(hardware->files[kFile], expected);
}

TEST_F(Bront3ATest, TakesOnlyAWholeMacAddress)
{
    ASSERT_TRUE(openWithFirmware(0x0103));
    const Bytes mac = {1, 2, 3, 4, 5, 6};
    item("Mac").setValue(mac, false);
    // Seven bytes of value 9 are one too many for an address; the six set before must survive.
    item("Mac").setValue(Bytes(7, 9), false);
    ASSERT_TRUE(device->commitSettings());
    EXPECT_EQ(Bytes(&hardware->parameters[118], &hardware->parameters[124]), mac);
}

TEST_F(Bront3ATest, ShowComesWithPicturesOfItsNames)
{
    ASSERT_TRUE(openWithFirmware(0x0101));
    ASSERT_TRUE(writeShow(3));
    const Bytes& picture = hardware->files.at("Show1\\SceneName_105x20.bmp");
    // In a BMP header the width is at byte 18, the height at 22 and the bits per pixel at 28. A
    // row must fill a multiple of 4 bytes: 105 pixels take 210, so the picture is 106 wide and
    // takes 212. Three scenes of 20 lines give the height 60.
    EXPECT_EQ(readLowByteFirst(&picture.at(18), 4), 106u);
    EXPECT_EQ(readLowByteFirst(&picture.at(22), 4), 60u);
    EXPECT_EQ(picture.at(28), 16);
    // Mostly white, with writing in each row.
    constexpr std::ptrdiff_t rowSize = 106 * 2 * 20;
    for (int row = 1; row <= 3; ++row) {
        // Counting back from the end makes the size of the header irrelevant.
        const auto begin = picture.end() - row * rowSize;
        EXPECT_GT(std::count(begin, begin + rowSize, 0xFF), rowSize / 2) << row;
        EXPECT_GT(std::count(begin, begin + rowSize, 0), 20) << row;
    }
    EXPECT_EQ(hardware->files.count("Show1\\ZoneName_105x20.bmp"), 1u);
    EXPECT_EQ(labelCount(), 0u);

    ASSERT_TRUE(openWithFirmware(0x0102));
    ASSERT_TRUE(writeShow(1));
    EXPECT_EQ(labelCount(), 12u);
    EXPECT_EQ(hardware->files.at("Language\\SpeedRussian.bmp").size(), 3738u);
}

TEST_F(Bront3ATest, OldShowStaysWhenTheFontIsMissing)
{
    ASSERT_TRUE(openWithFirmware(0x0103));
    ASSERT_TRUE(writeShow(1));
    // This is a copy, taken after the good write. The second write has to notice that it has no
    // font before it changes any file.
    const auto before = hardware->files;
    VAK_Tables::setFontPath("/nowhere/font.ttc");
    EXPECT_FALSE(writeShow(2));
    EXPECT_EQ(lastError(), VAK_MissingFont);
    EXPECT_EQ(hardware->files, before);
}

} // namespace
