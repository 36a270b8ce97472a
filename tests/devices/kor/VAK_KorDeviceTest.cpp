/*
 * Drives a simulated KOR device through opening against a firmware version, editing and committing
 * parameters, and exporting the firmware. The tests steer the simulator through its public fields,
 * then compare return values, device state, lastError() and counters such as writes and
 * protocolQueries. Edits gather in block and reach stored only through commitSettings(), so a test
 * can tell a pending change from a written one.
 */
#include "tests/devices/kor/SimulatedKorDevice.h"

#include "runtime/VAK_Error.h"

#include <gtest/gtest.h>

#include <sstream>

namespace {

TEST(VAK_KorDevice, OpensOnlyWithFirmwareThatSuitsTheProgram)
{
    struct Case
    {
        std::uint16_t version;
        bool acceptsProtocol;
        int state;
        int error;
    };
    // 0x0110 and 0x0130 open even when the protocol is not accepted, 0x0131 depends on that
    // answer, and 0x010F is refused although the protocol is accepted.
    const Case cases[] = {
        {0x0110, false, VAK_Device::Open, 0},
        {0x0130, false, VAK_Device::Open, 0},
        {0x0131, true, VAK_Device::Open, 0},
        {0x0131, false, VAK_Device::NeedsDowngrade, VAK_FirmwareTooRecent},
        {0x010F, true, VAK_Device::NeedsUpgrade, VAK_FirmwareTooOld},
        {0x0199, false, VAK_Device::Open, 0}, // what the program carries
    };
    for (const Case& c : cases) {
        SimulatedKorDevice device;
        device.embeddedVersion = 0x0199;
        device.acceptsProtocol = c.acceptsProtocol;
        device.setFirmwareVersion(c.version);
        EXPECT_EQ(device.open(true), c.error == 0) << std::hex << c.version;
        EXPECT_EQ(device.getState(), c.state) << std::hex << c.version;
        if (c.error != 0) {
            EXPECT_EQ(lastError(), c.error);
        }
    }
}

TEST(VAK_KorDevice, AsksForTheProtocolOnceUntilForced)
{
    SimulatedKorDevice device;
    ASSERT_TRUE(device.open(true));
    device.close();
    ASSERT_TRUE(device.open(true));
    // The second open reuses the first answer: closing the device does not discard it.
    EXPECT_EQ(device.protocolQueries, 1);
    device.compareFirmwareVersion(true);
    EXPECT_EQ(device.protocolQueries, 2);
}

TEST(VAK_KorDevice, IsKnownByTypeAndSerialNumber)
{
    SimulatedKorDevice device;
    EXPECT_FALSE(device.hasInterface(VAK_KorSettingsInterfaceId));
    ASSERT_TRUE(device.open(true));
    EXPECT_TRUE(device.hasInterface(VAK_KorSettingsInterfaceId));
    EXPECT_EQ(device.getUniqueId(), "KOR:KAVEL9D:100123");
    EXPECT_EQ(device.getDeviceName(), VAK_WString("HALL"));

    SimulatedKorDevice foreign;
    // One below the serial number 100123 that the simulator reports above, so this device is out
    // of range.
    foreign.greatestSerialNumber = 100122;
    EXPECT_FALSE(foreign.open(true));
    EXPECT_EQ(lastError(), VAK_InvalidSerialNumber);
}

TEST(VAK_KorDevice, NameIsCutToTenCharacters)
{
    SimulatedKorDevice device;
    // The explicit std::pair fixes the element type, which lets the other entries be plain braces.
    // "Auditorium 2" has 12 characters and loses the last two.
    for (const auto& [name, kept] : {std::pair{"Auditorium 2", "Auditorium"}, {"Bar", "Bar"}, {"", ""}}) {
        device.setNameParameter(name);
        EXPECT_EQ(device.getNameParameter(), kept);
    }
}

// Reading in between lost edits, and going live made the next commit write and restart an untouched device.
TEST(VAK_KorDevice, WritesEditsAndNothingElse)
{
    SimulatedKorDevice device;
    ASSERT_TRUE(device.open(true));
    device.setMode(2);
    EXPECT_TRUE(device.commitSettings());
    EXPECT_EQ(device.writes, 0);

    device.setNameParameter("STAGE");
    device.block[36] = 60;
    device.setMode(3);
    // Comes between edit and commit on purpose: the name and the byte set directly in block must
    // both outlive the update.
    ASSERT_TRUE(device.updateParameters(true));
    EXPECT_EQ(device.getNameParameter(), "STAGE");
    EXPECT_TRUE(device.commitSettings());
    EXPECT_EQ(device.writes, 1);
    EXPECT_EQ(device.stored[36], 60);
    EXPECT_STREQ(reinterpret_cast<const char*>(device.stored.data() + 12), "STAGE");

    device.setNameParameter("FOYER");
    // Reloading drops the pending "FOYER" along with its changed mark, so the commit below
    // succeeds without a second write.
    EXPECT_TRUE(device.reloadSettings());
    EXPECT_EQ(device.getNameParameter(), "STAGE");
    EXPECT_TRUE(device.commitSettings());
    EXPECT_EQ(device.writes, 1);
}

TEST(VAK_KorDevice, RefusesToWriteAnotherDevicesBlock)
{
    SimulatedKorDevice device;
    ASSERT_TRUE(device.open(true));
    device.block[0] ^= 1;
    // Writing to block directly bypasses the setters, and a commit with nothing marked as changed
    // could succeed without reaching the refusal.
    device.setParametersChanged();
    EXPECT_FALSE(device.commitSettings());
    EXPECT_EQ(lastError(), VAK_OperationNotPermitted);
    EXPECT_EQ(device.writes, 0);
}

TEST(VAK_KorDevice, FirmwareFileIsWholeOrAFailure)
{
    SimulatedKorDevice device;
    std::ostringstream file;
    ASSERT_TRUE(device.writeFirmwareFile(VAK_FirmwareChannel::Stable, file));
    // The file is two parts, each behind a little-endian 32-bit length: 4 + 128 (0x80) + 4 + 1000
    // (0x03E8) = 1136 bytes. The second length therefore sits at offset 132.
    EXPECT_EQ(file.str().size(), 1136u);
    EXPECT_EQ(file.str().substr(0, 4), std::string("\x80\0\0\0", 4));
    EXPECT_EQ(file.str().substr(132, 4), std::string("\xE8\x03\0\0", 4));

    std::ostringstream full;
    // A stream with badbit set takes no output, which must surface as a failed export.
    full.setstate(std::ios::badbit);
    EXPECT_FALSE(device.writeFirmwareFile(VAK_FirmwareChannel::Stable, full));
    device.image.clear();
    EXPECT_FALSE(device.writeFirmwareFile(VAK_FirmwareChannel::Stable, file));
}

} // namespace
