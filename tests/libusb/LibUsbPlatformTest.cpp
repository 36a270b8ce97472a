// The program's own USB back end, on the real libusb and a mocked kernel.
#include "host/usb/LibUsbPlatform.h"

#include "KorDevices/KorUsb/UsbRegistration.h"
#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"
#include "KorDevices/KorUsb/transport/VAK_WinUsbBus.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/WaitUntil.h"
#include "tests/libusb/MockedKernel.h"

#include <gtest/gtest.h>

namespace {

using Request = UsbConnection::Request;

// Both are endpoint 2; the top bit, 0x80, marks the direction towards the host.
constexpr std::uint8_t kOut = 0x02;
constexpr std::uint8_t kIn = 0x82;
// Must differ from every code with which a transfer can end, or waitForEnd() would miss that end.
constexpr std::int32_t kNothingYet = -1;

class LibUsbPlatformTest : public testing::Test
{
protected:
    LibUsbPlatformTest() { kernel.plug(hardware); }

    // Opens what is plugged in.
    std::int32_t open()
    {
        std::vector<UsbDeviceInfo> devices;
        platform.list(devices);
        // Any number of devices but one counts as not found, so a test can call this repeatedly
        // until a new plug shows up in the list.
        return devices.size() == 1 ? platform.open(devices[0].path, connection) : UsbNotFound;
    }
    std::int32_t readClock(std::uint32_t timeout = 10000)
    {
        return connection->control({true, SimulatedInterface::Clock, 0, 0}, data, 8, moved, timeout);
    }
    std::int32_t startReading()
    {
        // Has to come before submit(): the callback may run on another thread at once, and a later
        // reset would wipe out its result.
        result = kNothingYet;
        return connection->submit(kIn, data, 64, 0, [this](std::int32_t ended, std::uint32_t) { result = ended; });
    }
    std::int32_t waitForEnd()
    {
        waitUntil([this] { return result != kNothingYet; });
        return result;
    }

    // The order of these members matters. The kernel exists before the platform that uses it, and
    // in the reverse order of destruction the connection goes first, then the platform, then the
    // kernel.
    std::shared_ptr<SimulatedInterface> hardware = makeSimulatedInterface("Kavel7A");
    MockedKernel kernel;
    LibUsbPlatform platform;
    std::uint8_t data[64] = {};
    std::uint32_t moved = 0;
    std::atomic<std::int32_t> result{kNothingYet};
    std::unique_ptr<UsbConnection> connection;
};

TEST_F(LibUsbPlatformTest, MovesDataBothWays)
{
    std::vector<UsbDeviceInfo> devices;
    ASSERT_EQ(platform.list(devices), UsbSuccess);
    ASSERT_EQ(devices.size(), 1u);
    EXPECT_EQ(devices[0].path, "USB#VID_6244&PID_0411#1-1");
    EXPECT_EQ(devices[0].revision, hardware->revision);
    ASSERT_EQ(open(), UsbSuccess);

    std::u16string text;
    // The descriptor has to come within a tenth of a second, which a busy machine may miss.
    EXPECT_TRUE(waitUntil([&] { return connection->readSerialNumber(text) == UsbSuccess; }));
    EXPECT_EQ(std::string(text.begin(), text.end()), hardware->serialNumber);
    EXPECT_TRUE(connection->hasBulkEndpoint(kIn));
    // The mocked descriptors list only 0x02, 0x82, 0x05 and 0x85.
    EXPECT_FALSE(connection->hasBulkEndpoint(0x08));

    {
        // Transfers are answered on the mocked kernel's thread, not on this one.
        const std::lock_guard<std::recursive_mutex> lock(hardware->mutex);
        hardware->clock = {1, 2, 3, 4, 5, 6, 7, 8};
    }
    EXPECT_EQ(readClock(), UsbSuccess);
    EXPECT_EQ(moved, 8u);
    EXPECT_EQ(data[7], 8);
    // 576 bytes are nine full packets of 64, the packet size in the mocked descriptors.
    std::uint8_t frame[576] = {0, 200};
    EXPECT_EQ(connection->bulk(kOut, frame, sizeof frame, moved, 10000), UsbSuccess);
    EXPECT_EQ(hardware->lastFrame(0), std::vector<std::uint8_t>(frame, frame + sizeof frame));
    hardware->receiveDmx(0, {9, 8, 7});
    EXPECT_EQ(startReading(), UsbPending);
    EXPECT_EQ(waitForEnd(), UsbSuccess);
    EXPECT_EQ(data[2], 7);
}

TEST_F(LibUsbPlatformTest, TellsHowATransferFailed)
{
    ASSERT_EQ(open(), UsbSuccess);
    for (const std::int32_t failure : {UsbStalled, UsbFailure}) {
        // The mock turns these into -EPIPE and -EPROTO, and the platform has to turn them back
        // into the same two codes.
        hardware->failure = failure;
        EXPECT_EQ(readClock(), failure);
        EXPECT_EQ(connection->bulk(kOut, data, sizeof data, moved, 10000), failure);
    }
    hardware->failure = UsbSuccess;
    // The transfer now stays pending in the mock, so only the short timeout can end it. The read
    // after that shows that the connection is still usable.
    hardware->hangs = true;
    EXPECT_EQ(readClock(20), UsbTimedOut);
    hardware->hangs = false;
    EXPECT_EQ(readClock(), UsbSuccess);

    ASSERT_EQ(startReading(), UsbPending);
    EXPECT_EQ(connection->abort(kIn), UsbSuccess);
    EXPECT_EQ(waitForEnd(), UsbCancelled);
    ASSERT_EQ(startReading(), UsbPending);
    connection->close();
    // Read without waitForEnd(): the callback must have run by the time close() returns.
    EXPECT_EQ(result, UsbCancelled) << "no transfer outlives its connection";
}

TEST_F(LibUsbPlatformTest, EndsATransferWhenThePlugIsPulled)
{
    ASSERT_EQ(open(), UsbSuccess);
    ASSERT_EQ(startReading(), UsbPending);
    kernel.unplug();
    EXPECT_EQ(waitForEnd(), UsbDisconnected);
    // This is a new request, not one that was under way during the unplugging.
    EXPECT_EQ(readClock(), UsbDisconnected);
    connection.reset();
    kernel.plug(hardware);
    // The new plug has another node and device number, and word of it may take a while to arrive,
    // hence the repeated attempts.
    EXPECT_TRUE(waitUntil([this] { return open() == UsbSuccess; }));
    EXPECT_EQ(readClock(), UsbSuccess);
}

TEST_F(LibUsbPlatformTest, AnInterfaceComesBackToLightAfterTheNextPlug)
{
    registerUsbModels();
    VAK_WinUsbBus bus(platform);
    ASSERT_TRUE(bus.enumerate(VAK_KeptFirmware::all()));
    auto* device = dynamic_cast<VAK_KorUsbDevice*>(bus.getDevice(0));
    ASSERT_TRUE(device && device->open(true) && device->getUniverse(0)->setMode(VAK_DmxUniverse::Output));
    const auto lights = [&](std::uint8_t level) {
        VAK_DmxSecurisedBuffer frame(512);
        frame[0] = level;
        // Sends the frame again at each look, until the simulated device holds the level. Before
        // its first frame there may be no levels at all.
        return waitUntil([&] {
            device->getUniverse(0)->sendDmx(frame);
            const std::vector<std::uint8_t> levels = hardware->levels(0);
            return !levels.empty() && levels[0] == level;
        });
    };
    EXPECT_TRUE(lights(100));
    kernel.unplug();
    // Wait for the loss to be noticed, so that open() below can't meet a device that still
    // believes itself connected.
    EXPECT_TRUE(waitUntil([&] { return device->getState() == VAK_Device::Disconnected; }));
    kernel.plug(hardware);
    EXPECT_TRUE(waitUntil([&] { return device->open(true); }));
    // The mode is not set again: the device has to return to output by itself. The level differs
    // from the first one because the same simulated hardware may still hold 100.
    EXPECT_TRUE(lights(200));
}

} // namespace
