#include "devices/VAK_VakLibrary.h"

#include "runtime/threads/VAK_Thread.h"
#include "simulators/SimulatedBus.h"

#include <functional>
#include <gtest/gtest.h>
#include <map>
#include <thread>

namespace {

constexpr VAK_SoftwareCode kSoftware{4};

struct EnumerateLog : VAK_VakLibrary::CallBackEnumerate
{
    void onBusEnumerated(int busType, int error) override { results[busType] = error; }
    void onDeviceFound(int, int, const std::string& description, const std::string&) override
    {
        found.push_back(description);
    }
    void onEnumerationFinished(int error) override { finishedWith = error; }
    std::map<int, int> results;
    std::vector<std::string> found;
    int finishedWith = -1;
};

struct HotPlugLog : VAK_Bus::CallBackHotPlug
{
    bool onDevicePlugged(VAK_Device* device, unsigned, int busType, const std::string&, const std::string&) override
    {
        events.push_back("+" + device->getUniqueId() + "@" + std::to_string(busType));
        return false;
    }
    bool onDeviceUnplugged(VAK_Device* device, int) override
    {
        events.push_back("-" + device->getUniqueId());
        return false;
    }
    void onDeviceListChanged() override {}
    std::vector<std::string> events;
};

struct VAK_VakLibraryTest : testing::Test
{
    VAK_VakLibraryTest()
    {
        for (const int type : {VAK_UsbBus, VAK_SecondaryUsbBus, VAK_EthernetBus, VAK_ArtNetBusType})
            SimulatedBus::install(type);
    }
    ~VAK_VakLibraryTest() override { VAK_VakLibrary::deleteInstance(); }

    void setSoftware() { library.setSoftware(kSoftware, std::make_unique<VAK_StandardSoftwareProfile>()); }
    void attach(int busType, const std::string& id)
    {
        SimulatedBus::made(busType).attach(std::make_unique<SimulatedDevice>(id, 1, busType));
    }

    VAK_VakLibrary& library = *VAK_VakLibrary::instance();
};

} // namespace

TEST_F(VAK_VakLibraryTest, MakesTheBusesOfItsProfileOnce)
{
    EXPECT_FALSE(library.enumerate(VAK_KeptFirmware::all()));
    EXPECT_EQ(lastError(), VAK_UsageError);

    setSoftware();
    for (const int type : {0, 1, 2, 3})
        EXPECT_EQ(library.hasBus(type), type == 0 || type == 2) << type;
    EXPECT_EQ(library.getLastEnumerateResult(0), -1);

    const SimulatedBus* first = &SimulatedBus::made(VAK_UsbBus);
    library.setSoftware(VAK_SoftwareCode(5), std::make_unique<VAK_StandardSoftwareProfile>());
    EXPECT_TRUE(library.createBus(VAK_UsbBus));
    EXPECT_FALSE(library.createBus(17));
    EXPECT_EQ(library.getSoftwareCode(), kSoftware);
    EXPECT_EQ(&SimulatedBus::made(VAK_UsbBus), first);
    EXPECT_TRUE(library.enumerate(VAK_KeptFirmware::all()));
    EXPECT_EQ(library.getDeviceCount(), 0u);
}

TEST_F(VAK_VakLibraryTest, LeavesTheHostItsOwnProfile)
{
    VAK_StandardSoftwareProfile profile;
    library.setSoftware(kSoftware, profile);
    setSoftware();
    EXPECT_EQ(library.getSoftwareProfile(), &profile);
    EXPECT_TRUE(library.hasBus(VAK_UsbBus));
    VAK_VakLibrary::deleteInstance();
    EXPECT_TRUE(profile.isBusEnabled(VAK_UsbBus));
}

TEST_F(VAK_VakLibraryTest, ListsTheDevicesOfAllBuses)
{
    EnumerateLog log;
    library.addEnumerateListener(&log);
    setSoftware();
    for (const char* id : {"usb0", "usb1"})
        attach(VAK_UsbBus, id);
    for (const char* id : {"net0", "net1", "net2"})
        attach(VAK_EthernetBus, id);
    EXPECT_TRUE(library.enumerate(VAK_KeptFirmware::all()));
    EXPECT_EQ(log.finishedWith, 0);
    EXPECT_EQ(log.found.size(), 5u);

    ASSERT_EQ(library.getDeviceCount(), 5u);
    EXPECT_EQ(library.getDevice(1)->getUniqueId(), "usb1");
    EXPECT_EQ(library.getDevice(2)->getUniqueId(), "net0");
    EXPECT_EQ(library.getDevice(5), nullptr);
    EXPECT_EQ(library.getDeviceById("net1"), library.getDevice(3));
    EXPECT_EQ(library.getDeviceByIdOnBus("net1", VAK_UsbBus), nullptr);
    EXPECT_TRUE(library.containsDevice(library.getDevice(4)));
}

TEST_F(VAK_VakLibraryTest, OneFailingBusLeavesTheOthers)
{
    EnumerateLog log;
    library.addEnumerateListener(&log);
    setSoftware();
    attach(VAK_EthernetBus, "net0");
    SimulatedBus::made(VAK_UsbBus).enumerateError = VAK_InternalUsbError;
    EXPECT_FALSE(library.enumerate(VAK_KeptFirmware::all()));
    EXPECT_EQ(lastError(), VAK_BusEnumerationFailed);
    EXPECT_EQ(log.finishedWith, VAK_BusEnumerationFailed);
    EXPECT_EQ(log.results, (std::map<int, int>{{0, VAK_InternalUsbError}, {2, 0}}));
    EXPECT_EQ(library.getLastEnumerateResult(VAK_UsbBus), VAK_InternalUsbError);
    EXPECT_EQ(library.getDeviceCount(), 1u);
}

TEST_F(VAK_VakLibraryTest, WaitsForADevice)
{
    setSoftware();
    HotPlugLog log;
    library.addHotPlugListener(&log);
    EXPECT_EQ(library.waitForDevice("A", 5, true, true), nullptr);

    const auto plugWhileWaiting = [this](const std::string& id, bool relay) {
        SimulatedBus& bus = SimulatedBus::made(VAK_EthernetBus);
        std::thread host([&, lookUpsBefore = bus.lookUps.load()] {
            while (bus.lookUps == lookUpsBefore)
                VAK_Thread::sleep(1);
            bus.plug(std::make_unique<SimulatedDevice>(id));
        });
        VAK_Device* device = library.waitForDevice(id, 30000, relay, true);
        host.join();
        ASSERT_NE(device, nullptr);
        EXPECT_EQ(device->getUniqueId(), id);
        std::thread([device] { EXPECT_FALSE(device->tryLock()); }).join();
        device->unlock();
    };
    plugWhileWaiting("A", true);
    plugWhileWaiting("B", false);
    EXPECT_EQ(library.waitForDevice("B", 0, true, false), library.getDeviceById("B"));
    SimulatedBus::made(VAK_EthernetBus).unplug("B");
    EXPECT_EQ(log.events, (std::vector<std::string>{"+A@2", "-B"}));
    library.removeHotPlugListener(&log);
}

// Everything that a host and the wires may do at the same time. Says little here and much under the thread sanitizer.
TEST_F(VAK_VakLibraryTest, BearsManyThreads)
{
    setSoftware();
    constexpr int kRounds = 60;
    std::vector<std::thread> threads;
    const auto repeatedly = [&](std::function<void(int)> body) {
        threads.emplace_back([body = std::move(body)] {
            for (int round = 0; round < kRounds; ++round)
                body(round);
        });
    };
    const auto idOf = [](int round) { return "device" + std::to_string(round % 3); };
    for (const int type : {VAK_UsbBus, VAK_EthernetBus})
        repeatedly([type, idOf](int round) {
            const std::string id = idOf(round) + "@" + std::to_string(type);
            if (!SimulatedBus::made(type).unplug(id))
                SimulatedBus::made(type).plug(std::make_unique<SimulatedDevice>(id, 2, type));
        });
    repeatedly([this](int) { EXPECT_TRUE(library.enumerate(VAK_KeptFirmware::all())); });
    for (const bool opening : {true, false})
        repeatedly([this, opening, idOf](int round) {
            VAK_Device* device = library.lockDeviceById(idOf(round) + "@0");
            if (!device) return;
            if (opening && device->open(true)) {
                auto* universe = device->findInterface<VAK_DmxIoInterface>()->getUniverse(1);
                EXPECT_TRUE(universe->setMode(VAK_DmxUniverse::Output));
                EXPECT_TRUE(universe->sendDmx(VAK_DmxSecurisedBuffer::emptyUniverse()));
            } else {
                device->close();
            }
            device->unlock();
        });
    repeatedly([this, idOf](int round) {
        if (VAK_Device* device = library.waitForDevice(idOf(round) + "@2", 1, round % 2, true)) device->unlock();
        if (library.tryLockAllDevices()) library.unlockAllDevices();
    });
    for (std::thread& thread : threads)
        thread.join();
    library.removeAllDevices();
    EXPECT_EQ(library.getDeviceCount(), 0u);
}
