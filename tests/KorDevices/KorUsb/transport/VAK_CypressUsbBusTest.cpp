#include "KorDevices/KorUsb/transport/VAK_CypressUsbBus.h"

#include "KorDevices/KorUsb/UsbRegistration.h"
#include "KorDevices/KorUsb/transport/VAK_UsbTransfert.h"
#include "KorDevices/KorUsb/transport/VAK_WinUsbBus.h"
#include "devices/VAK_VakLibrary.h"
#include "runtime/VAK_Error.h"
#include "simulators/FastClock.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedUsb.h"

#include <gtest/gtest.h>

namespace {

constexpr std::int32_t kMaker = SimulatedInterface::kVendorId;

// A program that wants the oldest family apart. It has no bus of its own here.
class SeparateFamilies : public VAK_StandardSoftwareProfile
{
public:
    bool isBusEnabled(int busType) override { return busType == VAK_SecondaryUsbBus; }
};

class CypressUsbBusTest : public testing::Test
{
protected:
    CypressUsbBusTest()
    {
        VAK_VakLibrary::instance()->setSoftware(VAK_SoftwareCode(1), std::make_unique<SeparateFamilies>());
    }
    ~CypressUsbBusTest() override { VAK_VakLibrary::deleteInstance(); }

    FastClock clock;
    SimulatedUsb usb;
};

} // namespace

TEST_F(CypressUsbBusTest, TakesTheOldestFamilyForItself)
{
    const auto old = std::make_shared<SimulatedInterface>(0x0101, 1);
    usb.plug(old);
    usb.plug(std::make_shared<SimulatedInterface>(0x0411, 2));
    {
        VAK_WinUsbBus laterFamilies(usb);
        EXPECT_FALSE(laterFamilies.findUsbTransfert(kMaker, 0x0101, {}, 0));
        EXPECT_TRUE(laterFamilies.findUsbTransfert(kMaker, 0x0411, {}, 0));

        VAK_CypressUsbBus bus(usb);
        EXPECT_FALSE(bus.findUsbTransfert(kMaker, 0x0411, {}, 0));
        const auto transfert = bus.findUsbTransfert(kMaker, 0x0101, "1", 0);
        ASSERT_TRUE(transfert && transfert->open());
        std::uint8_t answer[64];
        std::uint32_t moved = 0;
        EXPECT_TRUE(transfert->readControlTransfert({SimulatedInterface::Clock, 0, 0, answer, sizeof answer, &moved}));
        EXPECT_EQ(moved, 8u);
        EXPECT_FALSE(transfert->asyncBulkTransfert({0x02, answer, sizeof answer}));
        EXPECT_EQ(lastError(), VAK_UsageError);
        usb.unplug(old);
        EXPECT_FALSE(transfert->readControlTransfert({SimulatedInterface::Clock, 0, 0, answer, sizeof answer}));
        EXPECT_EQ(lastError(), VAK_DeviceDisconnected);
    }
}

// This bus isn't told of it.
TEST_F(CypressUsbBusTest, OpensAnInterfaceThatWasPluggedInElsewhere)
{
    registerUsbModels();
    const auto interface = makeSimulatedInterface("Kavel6C");
    const auto other = makeSimulatedInterface("Kavel5C");
    usb.plug(interface);
    usb.plug(other);
    usb.unplug(other);
    VAK_CypressUsbBus bus(usb);
    ASSERT_TRUE(bus.enumerate(VAK_KeptFirmware::all()) && bus.getDeviceCount() == 1);

    usb.unplug(interface);
    usb.exchangeSockets(interface, other);
    usb.plug(interface);
    EXPECT_TRUE(bus.getDevice(0)->open(true) || bus.getDevice(0)->open(true));
}
