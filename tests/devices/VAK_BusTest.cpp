#include "simulators/SimulatedBus.h"

#include <gtest/gtest.h>
#include <thread>

namespace {

std::unique_ptr<SimulatedDevice> device(const std::string& id)
{
    return std::make_unique<SimulatedDevice>(id);
}

} // namespace

TEST(VAK_Bus, FindsDevicesByIdWhileTheListChanges)
{
    SimulatedBus bus;
    for (const char* id : {"A", "B", "C"})
        ASSERT_TRUE(bus.plug(device(id)));
    ASSERT_TRUE(bus.unplug("A"));
    EXPECT_EQ(bus.getDeviceById("A"), nullptr);
    for (const char* id : {"B", "C"})
        EXPECT_EQ(bus.getDeviceById(id)->getUniqueId(), id);
    EXPECT_EQ(bus.getDevice(2), nullptr);
}

TEST(VAK_Bus, UnpluggedDeviceStaysReadableAndRefuses)
{
    SimulatedBus bus;
    bus.plug(device("A"));
    VAK_Device* gone = bus.getDevice(0);
    bus.unplug("A");
    EXPECT_FALSE(bus.containsDevice(gone));
    EXPECT_EQ(gone->getState(), VAK_Device::Destroyed);
    EXPECT_FALSE(gone->open(true));
    EXPECT_EQ(lastError(), VAK_DeviceDisconnected);
}

TEST(VAK_Bus, LocksAllDevicesOrNone)
{
    SimulatedBus bus;
    for (const char* id : {"A", "B", "C"})
        bus.plug(device(id));
    const auto lockedElsewhere = [](VAK_Mutex& mutex) {
        bool taken = false;
        std::thread([&] {
            taken = mutex.tryLock();
            if (taken) mutex.unlock();
        }).join();
        return !taken;
    };
    VAK_Device* busy = bus.getDevice(1);
    busy->lock();
    std::thread([&] { EXPECT_FALSE(bus.tryLockAllDevices()); }).join();
    busy->unlock();
    EXPECT_FALSE(lockedElsewhere(bus));
    EXPECT_FALSE(lockedElsewhere(*bus.getDevice(0)));

    EXPECT_TRUE(bus.tryLockAllDevices());
    EXPECT_TRUE(lockedElsewhere(*bus.getDevice(2)));
    bus.unlockAllDevices();
    EXPECT_FALSE(lockedElsewhere(*bus.getDevice(2)));
    EXPECT_FALSE(lockedElsewhere(bus));
}

TEST(VAK_KorBus, DecidesWhatToList)
{
    const struct
    {
        int error;
        unsigned reason;
        bool withNone;
        bool withTooOld;
        bool withTooRecent;
    } cases[] = {
        {VAK_NoError, VAK_KorBus::Usable, true, true, true},
        {VAK_FirmwareTooOld, VAK_KorBus::FirmwareTooOld, false, true, false},
        {VAK_FirmwareTooRecent, VAK_KorBus::FirmwareTooRecent, false, false, true},
        {VAK_DeviceUsedByOtherProgram, VAK_KorBus::UsedByOtherProgram, false, false, false},
        {VAK_PermissionDenied, VAK_KorBus::PermissionDenied, false, false, false},
        {VAK_UsbPipeError, VAK_KorBus::OtherError, false, false, false},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.error);
        SimulatedDevice device("A");
        device.initialiseError = test.error;
        unsigned reason = 99;
        EXPECT_EQ(VAK_KorBus::probeDevice(&device, reason, VAK_KeptFirmware::none()), test.withNone);
        EXPECT_EQ(reason, test.reason);
        EXPECT_EQ(VAK_KorBus::probeDevice(&device, reason, {true, false}), test.withTooOld);
        EXPECT_EQ(VAK_KorBus::probeDevice(&device, reason, {false, true}), test.withTooRecent);
        EXPECT_EQ(device.getState(), VAK_Device::Closed);
    }
}
