#include "KorDevices/KorUsb/transport/VAK_CypressUsbBus.h"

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

} // namespace

TEST(VAK_CypressUsbBus, TakesTheOldestFamilyForItself)
{
    FastClock clock;
    SimulatedUsb usb;
    const auto old = std::make_shared<SimulatedInterface>(0x0101, 1);
    usb.plug(old);
    usb.plug(std::make_shared<SimulatedInterface>(0x0411, 2));
    VAK_VakLibrary::instance()->setSoftware(VAK_SoftwareCode(1), std::make_unique<SeparateFamilies>());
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
    VAK_VakLibrary::deleteInstance();
}
