#include "KorDevices/KorUsb/transport/VAK_KorUsbBus.h"

#include "KorDevices/KorUsb/UsbRegistration.h"
#include "KorDevices/KorUsb/transport/VAK_UsbTransfert.h"
#include "KorDevices/KorUsb/transport/VAK_WinUsbBus.h"
#include "devices/dmx/VAK_DmxIoInterface.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_Thread.h"
#include "simulators/FastClock.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedModels.h"
#include "simulators/SimulatedUsb.h"
#include "simulators/WaitUntil.h"

#include <functional>
#include <future>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <random>

using testing::ElementsAre;

namespace {

constexpr std::int32_t kMaker = SimulatedInterface::kVendorId;

std::shared_ptr<SimulatedInterface> hardware(std::uint32_t serialNumber, std::uint16_t productId = 0x0411,
                                             std::uint16_t vendorId = kMaker)
{
    auto made = std::make_shared<SimulatedInterface>(productId, serialNumber);
    made->vendorId = vendorId;
    return made;
}

// A host program: notes what the bus tells, and takes devices that come and go or leaves them.
class Host : public VAK_Bus::CallBackOnDeviceFound, public VAK_Bus::CallBackHotPlug
{
public:
    std::atomic<bool> takesPlugged{true};
    std::atomic<bool> takesUnplugged{false};
    std::atomic<int> plugged{0};
    std::atomic<int> unplugged{0};
    std::atomic<int> listChanges{0};
    std::vector<std::string> found;

    void onDeviceFound(int, int reason, const std::string& name, const std::string& place) override
    {
        found.push_back(std::to_string(reason) + " " + name + " " + place);
    }
    bool onDevicePlugged(VAK_Device*, unsigned, int, const std::string&, const std::string&) override
    {
        ++plugged;
        return takesPlugged;
    }
    bool onDeviceUnplugged(VAK_Device*, int) override
    {
        ++unplugged;
        return takesUnplugged;
    }
    void onDeviceListChanged() override { ++listChanges; }
};

class UsbBusTest : public testing::Test
{
protected:
    UsbBusTest()
    {
        registerUsbModels();
        bus = std::make_unique<VAK_WinUsbBus>(usb);
        bus->addDeviceFoundListener(&host);
        bus->addHotPlugListener(&host);
    }

    VAK_Device* openFirst()
    {
        EXPECT_TRUE(bus->enumerate(VAK_KeptFirmware::all()));
        VAK_Device* device = bus->getDevice(0);
        EXPECT_TRUE(device && device->open(true));
        return device;
    }

    // Opens the interface. The other one was plugged in beside it, and has left its socket empty.
    VAK_Device* openBesideEmptySocket(const std::shared_ptr<SimulatedInterface>& interface,
                                      const std::shared_ptr<SimulatedInterface>& other)
    {
        usb.plug(interface);
        usb.plug(other);
        EXPECT_TRUE(waitUntil([this] { return host.listChanges == 2; }));
        usb.unplug(other);
        EXPECT_TRUE(waitUntil([this] { return host.unplugged == 1; }));
        VAK_Device* device = bus->getDevice(0);
        EXPECT_TRUE(device->open(true));
        return device;
    }

    // What the playback does every 40 ms.
    static bool tick(VAK_Device& device)
    {
        const int state = device.getState();
        if ((state == VAK_Device::Disconnected || state == VAK_Device::Error) && !device.open(true)) return false;
        auto* dmx = device.findInterface<VAK_DmxIoInterface>();
        return dmx && dmx->getUniverse(0)->sendDmx(VAK_DmxSecurisedBuffer(512));
    }

    FastClock clock;
    SimulatedUsb usb;
    Host host;
    std::unique_ptr<VAK_WinUsbBus> bus;
};

} // namespace

TEST_F(UsbBusTest, ListsWhatItCanDriveAndTellsOfTheRest)
{
    usb.plug(hardware(1, 0x0411));
    usb.plug(hardware(2, 0x0700));
    usb.plug(hardware(3, 0x2001, 0x0962));
    usb.plug(hardware(4, 0x0001, 0x1234));
    ASSERT_TRUE(waitUntil([this] { return host.plugged == 1; }));
    bus->removeAllDevices();

    EXPECT_TRUE(bus->enumerate(VAK_KeptFirmware::all()));
    EXPECT_EQ(bus->getDeviceCount(), 1u);
    EXPECT_EQ(bus->getDeviceById("KOR:KAVEL7A:1"), bus->getDevice(0));
    EXPECT_THAT(host.found, ElementsAre("0 KAVEL7A Usb Device: USB#VID_6244&PID_0411#1-1",
                                        "8 DMX Interface Usb Device: USB#VID_6244&PID_0700#1-2",
                                        "6 DMX Interface Usb Device: USB#VID_0962&PID_2001#1-3"));
    usb.listResult = UsbFailure;
    EXPECT_FALSE(bus->enumerate(VAK_KeptFirmware::all()));
}

// The user may have no right to it, or another program has it.
TEST_F(UsbBusTest, TellsOfHardwareThatItMayNotOpen)
{
    usb.plug(makeSimulatedInterface("Kavel7A"));
    usb.plug(makeSimulatedInterface("Bront1A")); // its serial number tells the model
    const auto nameless = makeSimulatedInterface("Bront1A");
    nameless->serialNumber = nameless->productName = {};
    usb.plug(nameless);
    ASSERT_TRUE(waitUntil([this] { return host.listChanges == 2; }));
    bus->removeAllDevices();
    std::unique_ptr<UsbConnection> others[2];
    ASSERT_EQ(usb.open("USB#VID_6244&PID_0411#1-1", others[0]), UsbSuccess);
    ASSERT_EQ(usb.open("USB#VID_6244&PID_0401#1-2", others[1]), UsbSuccess);

    EXPECT_TRUE(bus->enumerate(VAK_KeptFirmware::all()));
    EXPECT_EQ(bus->getDeviceCount(), 0u);
    EXPECT_THAT(host.found,
                ElementsAre("9 KAVEL7A Usb Device: USB#VID_6244&PID_0411#1-1",
                            "9  Usb Device: USB#VID_6244&PID_0401#1-2", "8  Usb Device: USB#VID_6244&PID_0401#1-3"));
}

TEST_F(UsbBusTest, RefreshKeepsDevicesInUse)
{
    host.takesPlugged = false;
    for (std::uint32_t number : {1, 2, 3})
        usb.plug(hardware(number));
    ASSERT_TRUE(waitUntil([this] { return host.plugged == 3; }));
    EXPECT_EQ(bus->getDeviceCount(), 0u);

    VAK_Device* used = openFirst();
    bus->getDevice(1)->setReopenBlocked();
    VAK_Device* held = bus->getDevice(1);
    VAK_Device* unused = bus->getDevice(2);
    EXPECT_TRUE(bus->enumerate(VAK_KeptFirmware::all()));
    EXPECT_EQ(bus->getDeviceCount(), 3u);
    EXPECT_EQ(bus->getDevice(0), used);
    EXPECT_EQ(bus->getDevice(1), held);
    EXPECT_FALSE(bus->containsDevice(unused));
    EXPECT_EQ(unused->getState(), VAK_Device::Destroyed);
    EXPECT_EQ(bus->getDevice(2)->getUniqueId(), "KOR:KAVEL7A:3");
}

TEST_F(UsbBusTest, PlayingInterfaceGoesOnAfterItWasPulled)
{
    const auto interface = hardware(1);
    usb.plug(interface);
    ASSERT_TRUE(waitUntil([this] { return host.listChanges == 1; }));
    VAK_Device* device = bus->getDevice(0);
    ASSERT_TRUE(device->open(true));
    ASSERT_TRUE(device->findInterface<VAK_DmxIoInterface>()->getUniverse(0)->setMode(VAK_DmxUniverse::Output));
    ASSERT_TRUE(tick(*device));

    usb.unplug(interface);
    ASSERT_TRUE(waitUntil([&] { return host.unplugged == 1; }));
    EXPECT_EQ(device->getState(), VAK_Device::Disconnected);
    EXPECT_FALSE(tick(*device));

    const unsigned framesBefore = interface->frameCount(0);
    usb.plug(interface);
    EXPECT_TRUE(waitUntil([&] { return tick(*device) && interface->frameCount(0) > framesBefore; }));
    EXPECT_EQ(bus->getDeviceCount(), 1u);
    EXPECT_EQ(bus->getDevice(0), device);
}

TEST_F(UsbBusTest, PlayingInterfaceGoesOnInAnotherSocketWhenItWasPulledWhileItWasFound)
{
    const auto interface = hardware(1);
    const auto other = hardware(2);
    VAK_Device* device = openBesideEmptySocket(interface, other);

    device->close(VAK_Device::Disconnected);
    usb.onNextClose = [&] { // of the look at its serial number
        usb.unplug(interface);
        usb.plug(other); // once the bus has told of it, it knows of the unplugging, too
        ASSERT_TRUE(waitUntil([this] { return host.plugged == 3; }));
        usb.unplug(other);
        ASSERT_TRUE(waitUntil([this] { return host.unplugged == 2; }));
    };
    EXPECT_FALSE(device->open(true));
    usb.exchangeSockets(interface, other);
    usb.plug(interface);
    EXPECT_TRUE(waitUntil([&] { return device->open(true); }));
    EXPECT_EQ(bus->getDeviceCount(), 2u);
}

TEST_F(UsbBusTest, InterfaceIsTheSameObjectInAnotherSocketWhenTheBusIsToldLate)
{
    const auto interface = hardware(1);
    const auto other = hardware(2);
    VAK_Device* device = openBesideEmptySocket(interface, other);
    {
        VAK_MutexLocker locker(*bus); // as long as the bus is busy, its thread can't take notices
        usb.unplug(interface);
        usb.exchangeSockets(interface, other);
        usb.plug(interface);
        EXPECT_TRUE(bus->enumerate(VAK_KeptFirmware::all()));
    }
    EXPECT_TRUE(waitUntil([&] { return host.unplugged == 2 && device->open(true); }));
    EXPECT_EQ(bus->getDevice(0), device);
    EXPECT_EQ(bus->getDeviceCount(), 1u);
}

TEST_F(UsbBusTest, DeviceGoesWhenTheHostLetsItGo)
{
    host.takesUnplugged = true;
    const auto interface = hardware(1);
    usb.plug(interface);
    VAK_Device* device = openFirst();
    usb.unplug(interface);
    ASSERT_TRUE(waitUntil([this] { return host.listChanges > 0 && bus->getDeviceCount() == 0; }));
    EXPECT_EQ(device->getState(), VAK_Device::Destroyed);
}

TEST_F(UsbBusTest, RestartedDeviceIsTheSameObject)
{
    const auto interface = hardware(1);
    usb.plug(interface);
    VAK_Device* device = openFirst();
    EXPECT_TRUE(device->restart(false, true));
    EXPECT_TRUE(device->isOpen());
    EXPECT_EQ(interface->restarts, 1);
    EXPECT_EQ(host.unplugged, 0);
    EXPECT_EQ(bus->getDeviceCount(), 1u);

    // From now on an unplugging is one again.
    usb.unplug(interface);
    EXPECT_TRUE(waitUntil([this] { return host.unplugged == 1; }));
}

TEST_F(UsbBusTest, RestartedDeviceStaysOpenWhenTheBusIsToldLate)
{
    usb.plug(hardware(1));
    VAK_Device* device = openFirst();
    {
        VAK_MutexLocker locker(*bus); // as long as the bus is busy, its thread can't take notices
        EXPECT_TRUE(device->restart(false, true));
    }
    usb.plug(hardware(2));
    EXPECT_TRUE(waitUntil([this] { return bus->getDeviceCount() == 2; }));
    EXPECT_TRUE(device->isOpen());
    EXPECT_EQ(host.unplugged, 0);
}

TEST_F(UsbBusTest, RestartIsNotTakenForAnEarlierUnplugging)
{
    const auto interface = hardware(1);
    usb.plug(interface);
    VAK_Device* device = openFirst();
    {
        VAK_MutexLocker locker(*device); // the bus waits for it with the notice of the unplugging
        usb.unplug(interface);
        usb.plug(interface);
        VAK_Thread::sleep(1000); // until the bus has got that notice
        device->close(VAK_Device::Disconnected);
        ASSERT_TRUE(device->open(true));
        EXPECT_TRUE(device->restart(false, false));
    }
    EXPECT_TRUE(waitUntil([&] { return device->getState() == VAK_Device::Disconnected && device->open(true); }));
    EXPECT_EQ(host.unplugged, 0);
}

TEST_F(UsbBusTest, RestartedDeviceLeavesAnotherInterfaceInItsSocketAlone)
{
    const auto interface = hardware(1);
    const auto other = hardware(2);
    VAK_Device* device = openBesideEmptySocket(interface, other);
    interface->restartTime = 600000;
    auto restart = std::async(std::launch::async, [&] { return device->restart(false, true); });
    ASSERT_TRUE(waitUntil([&] { return device->getState() == VAK_Device::Restarting; }));
    usb.unplug(interface);
    usb.exchangeSockets(interface, other);
    const int looksBefore = usb.listCount;
    ASSERT_TRUE(waitUntil([&] { return usb.listCount > looksBefore; })); // it searches
    usb.plug(other);
    EXPECT_FALSE(restart.get());
    EXPECT_TRUE(bus->getDeviceById("KOR:KAVEL7A:2")->open(true));

    usb.plug(interface);
    EXPECT_TRUE(waitUntil([&] { return device->open(true); }));
    EXPECT_EQ(bus->getDeviceCount(), 2u);
}

TEST_F(UsbBusTest, LeavesHardwareToWhoSearchedForIt)
{
    EXPECT_EQ(bus->findUsbTransfert(kMaker, 0x0411, {}, 50), nullptr);
    EXPECT_EQ(lastError(), VAK_TimeOut);

    usb.plug(hardware(1));
    ASSERT_TRUE(waitUntil([this] { return host.listChanges == 1; }));
    const int looksBefore = usb.listCount;
    auto search = std::async(std::launch::async,
                             [this] { return bus->findUsbTransfert(kMaker, 0x0411, "000000000002", 600000); });
    ASSERT_TRUE(waitUntil([&] { return usb.listCount > looksBefore; }));
    usb.plug(hardware(2));
    std::shared_ptr<VAK_UsbTransfert> found = search.get();
    ASSERT_TRUE(found);
    EXPECT_EQ(found->getPath(), "USB#VID_6244&PID_0411#1-2");

    EXPECT_TRUE(bus->enumerate(VAK_KeptFirmware::all()));
    EXPECT_EQ(bus->getDeviceCount(), 1u);
    found.reset();
    EXPECT_TRUE(waitUntil([this] { return bus->enumerate(VAK_KeptFirmware::all()) && bus->getDeviceCount() == 2; }));
}

// A night of loose plugs: interfaces come and go while the program plays, looks for devices and restarts them.
TEST_F(UsbBusTest, BearsLoosePlugs)
{
    constexpr int kSteps = 1000;
    constexpr int kInterfaces = 3;
    std::vector<std::shared_ptr<SimulatedInterface>> interfaces;
    for (int i = 0; i < kInterfaces; ++i) {
        interfaces.push_back(hardware(i + 1));
        interfaces.back()->restartTime = 20;
        usb.plug(interfaces.back());
    }
    ASSERT_TRUE(waitUntil([this] { return host.listChanges == kInterfaces; }));
    std::vector<VAK_Device*> devices; // the host lets none go, so they stay
    for (int i = 0; i < kInterfaces; ++i) {
        devices.push_back(bus->getDevice(i));
        devices.back()->setReopenBlocked();
        ASSERT_TRUE(devices.back()->open(true));
        devices.back()->findInterface<VAK_DmxIoInterface>()->getUniverse(0)->setMode(VAK_DmxUniverse::Output);
    }

    std::atomic<bool> ended{false};
    std::vector<std::thread> program;
    const auto repeat = [&](int pause, std::function<void()> task) {
        program.emplace_back([&ended, pause, task = std::move(task)] {
            while (!ended) {
                task();
                VAK_Thread::sleep(pause);
            }
        });
    };
    repeat(40, [&] {
        for (VAK_Device* device : devices)
            tick(*device);
    });
    repeat(300, [this] { bus->enumerate(VAK_KeptFirmware::all()); });
    repeat(200, [&] { devices[0]->restart(false, true); });

    std::mt19937 random(7);
    const auto roll = [&random](int sides) { return int(random() % sides); };
    for (int step = 0; step < kSteps; ++step) {
        const int chosen = roll(kInterfaces);
        VAK_Thread::sleep(roll(20));
        switch (roll(5)) {
        case 0:
            usb.unplug(interfaces[chosen]);
            break;
        case 1:
        case 2:
            usb.plug(interfaces[chosen]);
            break;
        case 3:
            devices[chosen]->close(VAK_Device::Disconnected);
            break;
        case 4: // two get mixed up
            for (const int pulled : {0, chosen})
                usb.unplug(interfaces[pulled]);
            usb.exchangeSockets(interfaces[0], interfaces[chosen]);
            break;
        }
    }
    for (const auto& interface : interfaces)
        usb.plug(interface);
    for (int i = 0; i < kInterfaces; ++i) {
        const unsigned framesBefore = interfaces[i]->frameCount(0);
        EXPECT_TRUE(waitUntil([&] { return interfaces[i]->frameCount(0) > framesBefore + 1; })) << i;
    }
    ended = true;
    for (std::thread& thread : program)
        thread.join();
    EXPECT_EQ(bus->getDeviceCount(), unsigned(kInterfaces));
    EXPECT_GT(interfaces[0]->restarts, 0);
}
