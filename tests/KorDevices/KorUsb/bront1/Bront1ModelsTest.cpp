/*
 * Checks what is particular to the Bront1 models, after the shared `EveryUsbModel` suite has run
 * on the table below. Most settings are bytes of a file on the device, the password lies in the
 * parameter block, and `commitSettings` carries both there. The tests change settings by id or
 * name, commit, and compare the bytes that the simulated hardware holds. The others cover how the
 * model is chosen by its serial number, and what the hardware can't do.
 */
#include "devices/dmx/VAK_DmxTuning.h"
#include "devices/interfaces/VAK_IoPortInterface.h"
#include "tests/KorDevices/EveryUsbModel.h"

#include <algorithm>

namespace {

// The ids 1000 and 999 lie on either side of the border between the full model and the small one.
const UsbModelCase kModels[] = {
    {"Bront1A", "KOR:BRONT1:1000", {1, 4, 5, 6, 8, 15, 16}, 2, 512, 46, UsbModelCase::ChangesOnly, 113972},
    {"Bront1A1K", "KOR:BRONT1:999", {1, 4, 5, 6, 8, 15, 16}, 1, 512, 0, UsbModelCase::ChangesWithoutRestart, 0},
    {"Bront1B", "KOR:BRONT1B:20123", {1, 4, 5, 6, 8, 15, 16}, 2, 512, 45, UsbModelCase::ChangesOnly, 86032},
};
INSTANTIATE_TEST_SUITE_P(Bront1, EveryUsbModel, testing::ValuesIn(kModels), testing::PrintToStringParamName());

using Bront1Test = UsbBench;
using Bytes = std::vector<std::uint8_t>;
using Requests = std::vector<std::string>;

constexpr char kFile[] = "Show1\\conf.ini";

TEST_F(Bront1Test, SerialNumberTellsTheSmallModelFromTheFullOne)
{
    // The text is read as a hexadecimal number up to the first character that doesn't fit. 03E8 is
    // 1000 and 03E7 is 999; 0999 is 2457 and so belongs to the full model, though read as decimal
    // it would be the small one. Without a leading number the device doesn't open, and the class
    // name stays empty.
    const std::pair<const char*, const char*> cases[] = {{"03E8", "VAK_Bront1AUsb"},
                                                         {"03E7", "VAK_Bront1A1KUsb"},
                                                         {"3E8Z", "VAK_Bront1AUsb"},
                                                         {"0999", "VAK_Bront1AUsb"},
                                                         {"", ""},
                                                         {"Z3E8", ""}};
    for (const auto& [text, className] : cases) {
        const auto interface = makeSimulatedInterface("Bront1A");
        interface->serialNumber = text;
        EXPECT_EQ(plugAndOpen(interface) ? device->getClassName() : "", className) << text;
    }
}

TEST_F(Bront1Test, PutsEachSettingInItsPlace)
{
    // Each switch is turned away from its default.
    const std::pair<int, int> switches[] = {{13, 0},  {16, 30}, {17, 26}, {18, 13}, {20, 15}, {21, 27},
                                            {22, 28}, {23, 16}, {24, 17}, {25, 31}, {26, 24}, {30, 4},
                                            {32, 6},  {34, 8},  {36, 9},  {39, 10}, {40, 25}, {41, 11},
                                            {42, 12}, {43, 18}, {44, 19}, {45, 32}, {46, 33}, {14, 1}};
    ASSERT_TRUE(plugAndOpen("Bront1A"));
    // The whole file as the defaults give it. Numbers of two bytes have the low byte first, such
    // as the 0x1FE2 at offset 22.
    Bytes expected = {0, 0, 1, 5, 1, 20,   1,    5, 1, 1, 1, 1, 1, 1, 0, 1, 1,
                      1, 1, 1, 0, 0, 0xE2, 0x1F, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0};
    for (const auto& [id, byte] : switches) {
        VAK_SettingItem& setting = *device->getSettingItemById(id);
        setting.setValue(!setting.getValue().toBool(), true);
        // The changes add up from one turn to the next, so each comparison also shows that no
        // other byte has moved.
        expected[byte] ^= 1;
        ASSERT_TRUE(device->commitSettings());
        ASSERT_EQ(hardware->files[kFile], expected) << id;
    }

    // The assignment inside the call puts the same number into the setting and into the expected
    // file.
    item("Scene Pause Delay").setValue(expected[3] = 11, true);
    item("Scene Stop Delay").setValue(expected[5] = 12, true);
    item("Scene Reset Delay").setValue(expected[7] = 13, true);
    item("Pages Priority").setValue(expected[29] = 1, true);
    item("Lock Code").setValue(0xFE01, true);
    item("Force Scene fade Time duration").setValue(40, true);
    // The fade time of 40 is stored as 1000, which is 232 + 3 * 256, and the lock code 0xFE01
    // follows with its low byte first.
    std::copy_n(Bytes{232, 3, 0x01, 0xFE}.data(), 4, &expected[20]);
    ASSERT_TRUE(device->commitSettings());
    EXPECT_EQ(hardware->files[kFile], expected);
    // The highest bit is set, so a reading as a signed 16-bit number would come out negative.
    EXPECT_EQ(item("Lock Code").getValue().toInt(), 0xFE01);
}

TEST_F(Bront1Test, BlackOutKeyHasItsOwnByteAndTakesTheBlackOutAtStartWithIt)
{
    ASSERT_TRUE(plugAndOpen("Bront1A"));
    // Replaces the file after the device was opened. Bytes that still hold 1 after the commit were
    // left alone, even where the setting's own value is a different one, and so were those beyond
    // the 34 that the settings use.
    hardware->files[kFile] = Bytes(40, 1);
    device->getSettingItemById(29)->setValue(false, true);
    EXPECT_FALSE(device->getSettingItemById(13)->isEnabled());
    EXPECT_TRUE(item("Scene Stop").getValue().toBool());
    item("Scene Stop").setValue(false, true);
    EXPECT_FALSE(item("Scene Stop Delay").isEnabled());
    ASSERT_TRUE(device->commitSettings());

    Bytes expected(40, 1);
    // Byte 0 belongs to setting 13, which falls together with setting 29. The two others are those
    // of setting 29 and of Scene Stop.
    expected[0] = expected[2] = expected[6] = 0;
    EXPECT_EQ(hardware->files[kFile], expected);
}

TEST_F(Bront1Test, PasswordGoesIntoTheParameterBlock)
{
    ASSERT_TRUE(plugAndOpen("Bront1A"));
    // Twelve characters are cut to the ten that fit into bytes 22 to 31 of the parameter block.
    item("Password").setValue("0123456789AB", true);
    EXPECT_EQ(item("Password").getValue().toString(), "0123456789");
    ASSERT_TRUE(device->commitSettings());
    EXPECT_EQ(std::string(&hardware->parameters[22], &hardware->parameters[32]), "0123456789");
    // A change in the block alone must not create the settings file.
    EXPECT_TRUE(hardware->files.empty());
}

TEST_F(Bront1Test, Bront1BWritesOnlyWhatChangedAndRestartsThroughItsBootloader)
{
    ASSERT_TRUE(plugAndOpen("Bront1B"));
    EXPECT_EQ(device->getSettingItemByName("Last Scene"), nullptr);
    item("Scene Fade").setValue(false, true);
    // Drops the requests made while opening, so that the list begins with the commit.
    takeRequests();
    ASSERT_TRUE(device->commitSettings());
    Requests requests = takeRequests();
    // Only the beginning is compared: writing the file, reading it back, and the start of the
    // restart, where request 36 asks for the serial number between the two requests 1.
    requests.resize(10);
    EXPECT_EQ(requests, (Requests{"3(0)", "3(1)", "3(65535)", "4(0)", "<4(1)", "4(0)", "<4(1)", // reads it again
                                  "1(0)", "<36(0)", "1(0)"}));

    const Bytes block(104, 7);
    EXPECT_TRUE(device->writeParameterBlock(block.data(), block.size()));
    // The block of 104 bytes is sent as a transfer of 256.
    EXPECT_EQ(hardware->takeTransfers().at(0).data.size(), 256u);
}

TEST_F(Bront1Test, Bront1BHasAFixedTimeBetweenFrames)
{
    ASSERT_TRUE(plugAndOpen("Bront1B"));
    VAK_DmxTuning& tuning = *device->getUniverse(1)->getDmxTuning();
    // The spacing can't be set, yet a preset still works: it leaves out timing 0x100 and writes
    // only what this model accepts.
    EXPECT_FALSE(tuning.setFrameSpacing(1));
    ASSERT_TRUE(tuning.applyPreset(1));
    EXPECT_EQ(hardware->timings.count(0x100), 0u);
    EXPECT_EQ(hardware->timings[0x101], 4224);
    EXPECT_NEAR(tuning.getFrameRate(), 27.2, 0.05);
}

TEST_F(Bront1Test, HasOnlyOutputsAndNoButtons)
{
    ASSERT_TRUE(plugAndOpen("Bront1A"));
    EXPECT_FALSE(device->getUniverse(0)->setMode(VAK_DmxUniverse::Input));
    EXPECT_EQ(device->getUniverse(0)->getMode(), VAK_DmxUniverse::Output);
    VAK_IoPortInterface& ports = *device->findInterface<VAK_IoPortInterface>();
    bool pressed = false;
    EXPECT_EQ(ports.getButtonCount(), 0);
    EXPECT_FALSE(ports.getButtonState(0, pressed));
    EXPECT_EQ(lastError(), VAK_NotSupported);
    // The refusals come from what the object knows about its model, without asking the hardware.
    EXPECT_TRUE(takeRequests().empty());
}

} // namespace
