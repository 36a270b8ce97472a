/*
 * Tests the Kavel7A through a simulated interface, and the settings file that it shares with the
 * Kavel7B. The first tests cover live work: frames, directions, ports, clock and mode. The next
 * ones cover the parameter block, which takes effect through a restart of the hardware, and the
 * last ones cover settings kept in a file. Edits gather in the device until commitSettings writes
 * them, while reloadSettings makes it take up what the hardware holds. Timing follows the
 * library's clock, which some tests stop so that several calls fall into one moment.
 */
#include "KorDevices/KorUsb/kavel7/VAK_Kavel7A.h"

#include "devices/dmx/VAK_DmxTuning.h"
#include "tests/KorDevices/KavelBench.h"

#include <future>

using testing::ElementsAre;

namespace {

using Kavel7ATest = KavelBench;
using RestartingKavel7ATest = FastKavelBench;

// Each packet of 64 bytes starts with its number and carries 57 levels in bytes 1 to 57. Channel
// 58 is therefore the first of packet 1, at 64 + 1 = 65, and channel 512 is the 56th of packet 8,
// at 512 + 56 = 568. The chosen channels lie on both sides of packet borders.
TEST_F(Kavel7ATest, FrameCarriesTheLevelsInNinePackets)
{
    VAK_DmxUniverse* universe = device->getUniverse(0);
    ASSERT_TRUE(universe->setMode(VAK_DmxUniverse::Output));
    VAK_DmxSecurisedBuffer levels(512);
    for (const auto& [channel, level] : {std::pair{10, 127}, {57, 1}, {58, 2}, {456, 3}, {457, 4}, {500, 5}, {512, 6}})
        levels.setValue(channel - 1, level);
    // Without this pause the frame could count as too close and be dropped.
    VAK_Thread::sleep(30);
    ASSERT_TRUE(universe->sendDmx(levels));
    ASSERT_TRUE(waitUntil([this] { return hardware->frameCount(0) == 1; }));

    std::vector<std::uint8_t> expected(576);
    for (int packet = 0; packet < 9; ++packet)
        expected[64 * packet] = packet;
    expected[10] = 127;
    expected[57] = 1;
    expected[65] = 2;
    expected[505] = 3;
    expected[513] = 4;
    expected[556] = 5;
    expected[568] = 6;
    // The very last byte of the frame is 0xFF and not a level.
    expected[575] = 0xFF;
    EXPECT_EQ(hardware->lastFrame(0), expected);
}

TEST_F(Kavel7ATest, DropsAFrameThatFollowsTooClosely)
{
    VAK_DmxUniverse* universe = device->getUniverse(0);
    ASSERT_TRUE(universe->setMode(VAK_DmxUniverse::Output));
    VAK_Thread::sleep(30);
    // With the clock stopped, both frames fall into the same moment. The second is dropped, though
    // sendDmx returns true, and counts as skipped instead of sent.
    setClockSpeed(0);
    EXPECT_TRUE(universe->sendDmx(VAK_DmxSecurisedBuffer(512)));
    EXPECT_TRUE(universe->sendDmx(VAK_DmxSecurisedBuffer(512)));
    EXPECT_EQ(lastError(), VAK_TryAgain);
    EXPECT_EQ(universe->getSkippedFrameCount(), 1u);
    EXPECT_TRUE(waitUntil([this] { return hardware->frameCount(0) == 1; }));
    setClockSpeed(1);
    VAK_Thread::sleep(30);
    EXPECT_TRUE(universe->sendDmx(VAK_DmxSecurisedBuffer(512)));
    EXPECT_TRUE(waitUntil([this] { return hardware->frameCount(0) == 2; }));
    EXPECT_EQ(universe->getFrameCount(), 2u);
}

TEST_F(Kavel7ATest, TellsTheHardwareWhichWayALineGoes)
{
    for (unsigned line = 0; line < device->getUniverseCount(); ++line) {
        VAK_DmxUniverse* universe = device->getUniverse(line);
        EXPECT_TRUE(universe->setMode(VAK_DmxUniverse::Output));
        EXPECT_TRUE(universe->setMode(VAK_DmxUniverse::Output));
        EXPECT_TRUE(universe->setMode(VAK_DmxUniverse::Input));
        EXPECT_FALSE(universe->setMode(VAK_DmxUniverse::InputEvents));
        EXPECT_EQ(lastError(), VAK_NotSupported);
        // After the pause a refusal cannot be a matter of pace: it comes from the line being an
        // input.
        VAK_Thread::sleep(30);
        EXPECT_FALSE(universe->sendDmx(VAK_DmxSecurisedBuffer(512)));
        EXPECT_EQ(lastError(), VAK_UsageError);
    }
    EXPECT_THAT(takeRequests(), ElementsAre("17(1)", "17(2)", "17(3)", "17(4)", "17(5)", "17(6)"));
}

TEST_F(RestartingKavel7ATest, ReceivesWhatComesIn)
{
    VAK_DmxUniverse* universe = device->getUniverse(1);
    VAK_DmxSecurisedBuffer frame;
    std::vector<std::uint8_t> sent(512);
    // Only the last channel is set, so a frame that is cut short cannot pass.
    sent[511] = 200;
    hardware->receiveDmx(1, sent);
    ASSERT_TRUE(universe->getDmxIn(frame));
    EXPECT_EQ(frame.size(), 512u);
    EXPECT_EQ(frame.getValue(511), 200);

    // No desk at the socket: nothing is wrong with the interface.
    EXPECT_FALSE(universe->getDmxIn(frame));
    EXPECT_TRUE(device->isOpen());
}

TEST_F(Kavel7ATest, ReadsPortsAndButtonsAtMostEveryTenMilliseconds)
{
    int ports = -1;
    ASSERT_TRUE(device->getInputPorts(ports));
    EXPECT_EQ(ports, 0);

    hardware->ports = {0xFA, 0xFD};
    // Lets the first reading grow older than ten milliseconds. After that the clock stands, so the
    // three buttons and the ports must all be served by one request.
    VAK_Thread::sleep(11);
    setClockSpeed(0);
    hardware->takeTransfers();
    std::vector<bool> buttons;
    for (int button = 0; button < device->getButtonCount(); ++button) {
        bool pressed = false;
        EXPECT_TRUE(device->getButtonState(button, pressed));
        buttons.push_back(pressed);
    }
    ASSERT_TRUE(device->getInputPorts(ports));
    // Active inputs read as cleared bits: 0xFA inverted is 0x05, and 0xFD has only bit 1 clear,
    // which is the button Previous.
    EXPECT_EQ(ports, 0x05);
    EXPECT_THAT(buttons, ElementsAre(false, true, false));
    EXPECT_EQ(device->getButtonName(1), "Previous");
    EXPECT_THAT(takeRequests(), ElementsAre("<8(0)"));
    setClockSpeed(1);

    // A failed reading must not pass for a fresh one.
    VAK_Thread::sleep(11);
    hardware->stalledRequests = {SimulatedInterface::Ports};
    EXPECT_FALSE(device->getInputPorts(ports));
    EXPECT_FALSE(device->getInputPorts(ports));
}

TEST_F(Kavel7ATest, SetsAndReadsTheClock)
{
    VAK_RtcDateTime evening(31, 12, 2014, 23, 59, 58);
    evening.dayOfWeek = 3;
    ASSERT_TRUE(device->setDateTime(evening));
    // The order is second, minute, hour, day, day of the week, month, years since 2000, and a last
    // byte written as 0.
    EXPECT_THAT(hardware->clock, ElementsAre(58, 59, 23, 31, 3, 12, 14, 0));

    // Year 0 is 2000, and the 99 in the last byte must not matter.
    hardware->clock = {1, 2, 3, 4, 5, 6, 0, 99};
    VAK_RtcDateTime read;
    ASSERT_TRUE(device->getDateTime(read));
    EXPECT_EQ(read, VAK_RtcDateTime(4, 6, 2000, 3, 2, 1));
    EXPECT_EQ(read.dayOfWeek, 5);
}

TEST_F(Kavel7ATest, PlaysItsOwnShowWhenItIsLetGo)
{
    EXPECT_EQ(hardware->mode, VAK_KorUsbDevice::LiveDmx);
    device->close();
    EXPECT_EQ(hardware->mode, VAK_KorUsbDevice::StandAlone);
}

TEST_F(RestartingKavel7ATest, CommitWritesTheBlockAndRestartsTheHardware)
{
    // Set behind the device's back and then reloaded, so that writing the whole block has to carry
    // it along.
    hardware->parameters[90] = 77; // not ours
    ASSERT_TRUE(device->reloadSettings());
    hardware->takeTransfers();
    device->getSettingItemByName("Name")->setValue("HALL", true);
    device->getSettingItemByName("Time Zone")->setValue(60, true);
    EXPECT_EQ(device->getSettingItemByName("Name")->getValue().toString(), "HALL");

    // The playback must not stand still while the hardware is away.
    hardware->restartTime = 4000;
    // The commit runs on another thread, so that this one can watch the device in the middle of
    // the restart.
    auto commit = std::async(std::launch::async, [this] { return device->commitSettings(); });
    EXPECT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Restarting; }));
    // Getting the lock proves something only while the restart goes on, so the state is checked
    // again afterwards. A busy lock just means another try.
    EXPECT_TRUE(waitUntil([this] {
        if (!device->tryLock()) return false;
        device->unlock();
        return device->getState() == VAK_Device::Restarting;
    }));
    EXPECT_TRUE(commit.get());
    EXPECT_TRUE(device->isOpen());

    std::vector<std::string> requests = takeRequests();
    // Checked first, because resize would fill a shorter list with empty strings. What follows the
    // fifth request is cut off; the four writes of 64 bytes make up the block of 256, and 50(0)
    // restarts the hardware.
    ASSERT_GE(requests.size(), 5u);
    requests.resize(5);
    EXPECT_THAT(requests, ElementsAre("2(0)", "2(64)", "2(128)", "2(192)", "50(0)"));
    EXPECT_STREQ(reinterpret_cast<const char*>(hardware->parameters.data() + 12), "HALL");
    EXPECT_EQ(hardware->parameters[48], 60);
    EXPECT_EQ(hardware->parameters[90], 77);
    // Nothing has been edited since, so this commit succeeds without another restart.
    EXPECT_TRUE(device->commitSettings());
    EXPECT_EQ(hardware->restarts, 1);
}

TEST_F(RestartingKavel7ATest, KnowsItsPlaceAfterARestart)
{
    ASSERT_TRUE(device->setSunriseSunsetParam(-300, 45.5, -73.6));
    ASSERT_TRUE(device->setDaylightSavingDates(8, 3, 1, 11));
    // Each of the two setters commits and restarts by itself.
    EXPECT_EQ(hardware->restarts, 2);
    int timeZone = 0;
    double latitude = 0;
    double longitude = 0;
    ASSERT_TRUE(device->getSunriseSunsetParam(timeZone, latitude, longitude));
    EXPECT_EQ(timeZone, -300);
    EXPECT_EQ(latitude, 45.5);
    // This value has no exact binary form, so the comparison would fail if it had passed through a
    // float on the way.
    EXPECT_EQ(longitude, -73.6);
    EXPECT_EQ(std::vector<std::uint8_t>(hardware->parameters.begin() + 40, hardware->parameters.begin() + 44),
              (std::vector<std::uint8_t>{8, 3, 1, 11}));

    // Sixteen bytes of 0xFF read as two doubles would be NaN; an erased place must come back as 0
    // and 0.
    std::fill_n(hardware->parameters.begin() + 56, 16, 0xFF); // the place was erased
    ASSERT_TRUE(device->reloadSettings());
    ASSERT_TRUE(device->getSunriseSunsetParam(timeZone, latitude, longitude));
    EXPECT_EQ(latitude, 0);
    EXPECT_EQ(longitude, 0);
}

TEST_F(RestartingKavel7ATest, KeepsTheTimingOfItsLines)
{
    VAK_DmxTuning* tuning = device->getUniverse(2)->getDmxTuning();
    ASSERT_TRUE(tuning->applyPreset(1)); // 1000, 176, 12 and 4 microseconds
    // The first time is given in milliseconds, the others in twelfths of a microsecond after a
    // fixed deduction: 176 - 5 = 171, 12 - 4 = 8, and 4 as it is.
    EXPECT_EQ(hardware->timings[0x200], 1);
    EXPECT_EQ(hardware->timings[0x201], 171 * 12);
    EXPECT_EQ(hardware->timings[0x202], 8 * 12);
    EXPECT_EQ(hardware->timings[0x203], 4 * 12);

    ASSERT_TRUE(device->applyDmxTimings());
    const auto stored = hardware->parameters.begin() + 72 + 2 * 8;
    EXPECT_EQ(std::vector<std::uint8_t>(stored, stored + 8),
              (std::vector<std::uint8_t>{1, 0, 2052 & 0xFF, 2052 >> 8, 96, 0, 48, 0}));
}

// The settings that the Kavel7A and the Kavel7B keep in a file.
class Kavel7SettingsTest : public UsbBench, public testing::WithParamInterface<const char*>
{
protected:
    void SetUp() override { ASSERT_TRUE(plugAndOpen(GetParam())); }

    std::string textOf(const char* name) { return item(name).getValue().toString(); }
    // Asking for the file creates an empty one if the simulator has none.
    std::vector<unsigned char>& file() { return hardware->files["Show1\\conf.ini"]; }
};
INSTANTIATE_TEST_SUITE_P(Kavel7, Kavel7SettingsTest, testing::Values("Kavel7A", "Kavel7B"));

TEST_P(Kavel7SettingsTest, ShowsDefaultsUntilTheDeviceHasAFile)
{
    // Twelve bytes do not count as a settings file, while 13 do in a later test. The defaults are
    // only shown: a commit without edits must not write them.
    file().assign(12, 0xFF); // too short
    EXPECT_EQ(textOf("Scene"), "true");
    EXPECT_EQ(textOf("Scene Number"), "1");
    EXPECT_EQ(textOf("Dimmer"), "true");
    EXPECT_EQ(item("IR").getValue().toNamedVariant().getName(), "Disabled");
    EXPECT_FALSE(item("Force Scene fade Time duration").isEnabled());
    EXPECT_TRUE(device->commitSettings());
    EXPECT_EQ(file().size(), 12u);

    // Bytes 6 and 7 hold the duration times 25, low byte first: 232 + 3 * 256 = 1000, and 1000 /
    // 25 = 40. A duration other than 0 is also what makes the fade count as forced.
    file() = {7, 0, 0, 0, 0, 0, 232, 3, 0, 0, 0, 1, 0, 99};
    ASSERT_TRUE(device->reloadSettings());
    EXPECT_EQ(textOf("Scene Number"), "7");
    EXPECT_EQ(textOf("Force Scene fade Time"), "true");
    EXPECT_EQ(textOf("Force Scene fade Time duration"), "40");
    EXPECT_TRUE(item("Force Scene fade Time duration").isEnabled());
    EXPECT_EQ(item("Pages Priority").getValue().toNamedVariant().getName(), "Alphabetic (A > B)");
}

TEST_P(Kavel7SettingsTest, PutsEachSettingInItsPlace)
{
    struct Case
    {
        const char* name;
        VAK_Variant value;
        int byte;
        int stored;
    };
    const Case cases[] = {
        {"Scene Number", 12, 0, 12},
        {"Scene Fade", false, 1, 0},
        {"Dimmer", false, 2, 0},
        {"Time/Calendar", false, 3, 0},
        {"IR", VAK_TobrinSettings::getIrModeChoice(VAK_TobrinSettings::IrCustom), 4, 1},
        {"Ports", false, 5, 0},
        {"Force Scene fade Time duration", 24000, 7, 2621 * 25 / 256}, // as long as fits
        {"Ports Replay", true, 8, 1},
        {"Ports Binary", false, 10, 0},
        {"Pages Priority", VAK_TobrinSettings::getPagesPriorityChoice(1), 11, 1},
        {"Last Scene", true, 12, 1},
    };
    // Each value differs from the one its case will store, so a setting that is not written cannot
    // pass. The 9 and the 99 belong to none of the cases and have to survive.
    file() = {1, 1, 1, 1, 0, 1, 0, 0, 0, 9, 1, 0, 0, 99};
    for (const Case& c : cases)
        item(c.name).setValue(c.value, true);
    EXPECT_EQ(textOf("Simulate the last date/time trigger"), "true"); // shares the byte of "Ports Replay"
    ASSERT_TRUE(device->commitSettings());
    ASSERT_EQ(file().size(), 14u);
    for (const Case& c : cases)
        EXPECT_EQ(file()[c.byte], c.stored) << c.name;
    EXPECT_EQ(file()[9], 9);
    EXPECT_EQ(file()[13], 99);
}

TEST_P(Kavel7SettingsTest, InfraredCodesStayWhenTheUserThinksBetterOfIt)
{
    hardware->files["ir.ini"] = {1, 2, 3};
    const auto choose = [this](int mode) { item("IR").setValue(VAK_TobrinSettings::getIrModeChoice(mode), true); };
    // Choosing alone must not touch the codes: the first choice is taken back before the commit,
    // the second is dropped by reloadSettings.
    choose(VAK_TobrinSettings::IrDefault);
    choose(VAK_TobrinSettings::IrDisabled);
    EXPECT_TRUE(device->commitSettings());
    choose(VAK_TobrinSettings::IrDefault);
    EXPECT_TRUE(device->reloadSettings());
    EXPECT_TRUE(device->commitSettings());
    EXPECT_THAT(hardware->files["ir.ini"], ElementsAre(1, 2, 3));
}

TEST_P(Kavel7SettingsTest, DeviceTakesUpWhatAFailedCommitHasWritten)
{
    item("Name").setValue("HALL", true);
    item("Dimmer").setValue(false, true);
    // The name goes into the parameter block and the dimmer into the file. With the file refused,
    // the block is already written but the hardware has not restarted to use it.
    hardware->stalledRequests = {SimulatedInterface::FileToWrite};
    EXPECT_FALSE(device->commitSettings());
    EXPECT_EQ(hardware->restarts, 0);
    ASSERT_TRUE(device->open(true));
    ASSERT_TRUE(device->reloadSettings());
    // After the reload there are no edits left, yet this commit must still restart the hardware,
    // because the restart owed by the failed one is outstanding.
    EXPECT_TRUE(device->commitSettings());
    EXPECT_EQ(hardware->restarts, 1);
}

TEST_P(Kavel7SettingsTest, FileThatCannotBeReadIsNotReplacedByDefaults)
{
    const std::vector<unsigned char> stored(13, 7);
    file() = stored;
    device->close();
    // The edit is made while the device is closed, so the rest of the file is unknown. Writing it
    // later on top of defaults would wipe the stored sevens, so the commit has to refuse.
    device->writeItemValue(26, false);
    ASSERT_TRUE(device->open(true));
    EXPECT_FALSE(device->commitSettings());
    EXPECT_EQ(file(), stored);
    EXPECT_EQ(textOf("Scene Number"), "7");
}

TEST_P(Kavel7SettingsTest, ForcedFadeHasADuration)
{
    VAK_SettingItem& duration = item("Force Scene fade Time duration");
    // Switching the fade on gives the shortest duration, 1, because 0 in the file means that no
    // fade is forced. Switching it off brings back the 0.
    item("Force Scene fade Time").setValue(true, true);
    EXPECT_EQ(duration.getValue().toInt(), 1);
    EXPECT_TRUE(duration.isEnabled());
    item("Force Scene fade Time").setValue(false, true);
    EXPECT_EQ(duration.getValue().toInt(), 0);
    EXPECT_FALSE(duration.isEnabled());
}

} // namespace
