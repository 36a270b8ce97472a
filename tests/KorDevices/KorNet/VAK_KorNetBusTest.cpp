#include "tests/KorDevices/KorNet/NetBench.h"

#include "KorDevices/KorNet/KorNetModels.h"
#include "KorDevices/KorUsb/UsbRegistration.h"
#include "KorDevices/KorUsb/transport/VAK_WinUsbBus.h"
#include "devices/interfaces/VAK_FileManagerInterface.h"
#include "devices/interfaces/VAK_RemoteControlInterface.h"
#include "host/network/VAK_Network.h"
#include "host/network/VAK_TcpServer.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedUsb.h"

#include <algorithm>
#include <future>
#include <random>

namespace {

using VAK_KorNetBusTest = NetBench;
using PatientKorNetBusTest = FastNetBench;
using Texts = std::vector<std::string>;

TEST_F(VAK_KorNetBusTest, ListsWhatAnswersInTheOrderOfTheAddresses)
{
    acceptsDevices = false;
    add("Kavel7BNet");
    add("Lnk1");
    add("Kavel7CNet");
    add("Bront3ANet").state()->busy = true;
    add("Bront1ANet").state()->serialNumber = 1000;
    add("Bront1ANet").state()->serialNumber = 7001;
    add("Bront1BNet").state()->firmware = 118;
    ASSERT_TRUE(bus->enumerate(VAK_KeptFirmware::all()));

    Texts listed;
    for (unsigned index = 0; index < bus->getDeviceCount(); ++index)
        listed.push_back(bus->getDevice(index)->getUniqueId());
    EXPECT_EQ(listed, (Texts{"KOR:KAVEL7B:107123", "KOR:LNK1:3608000", "KOR:BRONT1B:20001"}));
    EXPECT_EQ(bus->getDeviceById("KOR:LNK1:3608000"), bus->getDevice(1));
    Texts heard = getEvents();
    std::sort(heard.begin(), heard.end());
    EXPECT_EQ(heard,
              (Texts{"found 0 KAVEL7B IP: 127.0.0.2", "found 0 LNK1 IP: 127.0.0.3", "found 2 BRONT1 IP: 127.0.0.7",
                     "found 3 BRONT1B IP: 127.0.0.8", "found 7 BRONT3 IP: 127.0.0.5"}));
}

TEST_F(VAK_KorNetBusTest, ANewSearchKeepsOnlyWhatIsInUse)
{
    ASSERT_TRUE(plug(add("Bront1ANet")));
    VAK_Device* idle = device;
    hardware->state()->silent = true;
    ASSERT_TRUE(plugAndOpen("Kavel7BNet"));

    // A search for one device doesn't take the answers of the other search.
    add("Bront3ANet");
    auto found = std::async(std::launch::async, [this] { return bus->findDevice(650123); });
    ASSERT_TRUE(bus->enumerate({}));
    EXPECT_TRUE(found.get());
    EXPECT_EQ(idle->getState(), VAK_Device::Destroyed);
    EXPECT_EQ(bus->getDeviceCount(), 2u);
    EXPECT_EQ(bus->getDevice(0), device);
    EXPECT_TRUE(playFrame());
}

TEST_F(VAK_KorNetBusTest, ExplainsAnInterfaceOnAnotherNetwork)
{
    // It hears the broadcast, but its address is outside the adapter's network.
    VAK_Network::setLocalNetWorks(std::vector<VAK_Network>{{"eth0", {127, 255, 255, 1}, {255, 255, 255, 0}}});
    add("Kavel7BNet");
    ASSERT_TRUE(bus->enumerate({}));
    EXPECT_EQ(bus->getDeviceCount(), 0u);
    EXPECT_EQ(getEvents(),
              Texts{"found 10 KAVEL7B (HALL) a KAVEL7B (HALL) with IP:127.0.0.2\nis not reacheable, because "
                    "this device is not properly configured to be reach by one of the following network "
                    "adapter(s):\neth0 127.255.255.1/255.255.255.0\n"});
}

TEST_F(PatientKorNetBusTest, OffersANewInterfaceUntilItIsRefused)
{
    acceptsDevices = false;
    SimulatedEthernet& refused = add("Kavel7CNet");
    ASSERT_TRUE(waitUntil([this] { return !getEvents().empty(); })); // the bus polls by itself
    acceptsDevices = true;
    refused.announce();
    ASSERT_TRUE(plug(add("Bront1BNet")));
    ASSERT_TRUE(waitUntil([this] { return getEvents().size() == 3; }));
    EXPECT_EQ(getEvents(), (Texts{"plugged 0 KAVEL7C Name: HALL\nIP: 127.0.0.2",
                                  "plugged 0 BRONT1B Name: HALL\nIP: 127.0.0.3", "changed"}));
}

TEST_F(PatientKorNetBusTest, RemovesASilentInterfaceWhenAListenerLetsItGo)
{
    ASSERT_TRUE(plugAndOpen("Bront3ANet"));
    letsDevicesGo = true;
    hardware->state()->silent = true;
    ASSERT_TRUE(waitUntil([this] { return getEvents().size() == 4; }));
    EXPECT_EQ(getEvents()[2], "unplugged KOR:BRONT3:650123");
    EXPECT_EQ(bus->getDeviceCount(), 0u);
    EXPECT_EQ(device->getState(), VAK_Device::Destroyed);
}

TEST_F(VAK_KorNetBusTest, KeepsAnInterfaceThatCameBackDuringASearch)
{
    ASSERT_TRUE(plugAndOpen("Bront3ANet"));
    letsDevicesGo = true;
    VAK_Device* lost = device;
    {
        const VAK_MutexLocker searching(*bus);
        hardware->state()->silent = true;
        ASSERT_TRUE(waitUntil([&] { return lost->getState() == VAK_Device::Disconnected; }));
        hardware->state()->silent = false;
        ASSERT_TRUE(waitUntil([&] { return lost->open(true); }));
    }
    ASSERT_TRUE(plug(add("Bront1BNet"))); // the bus offers removals first
    EXPECT_TRUE(lost->isOpen());
}

TEST_F(PatientKorNetBusTest, AUsbInterfaceFindsItselfOnTheNetwork)
{
    SimulatedUsb usb;
    usb.plug(makeSimulatedInterface("Kavel7B"));
    registerUsbModels();
    VAK_WinUsbBus usbBus(usb);
    ASSERT_TRUE(usbBus.enumerate({}));
    auto* twin = dynamic_cast<VAK_KorDmxDevice*>(usbBus.getDevice(0));
    ASSERT_TRUE(twin && twin->open(true) && twin->getUniverse(0)->setMode(VAK_DmxUniverse::Output));
    auto* port = twin->findInterface<VAK_EthernetInterface>();

    SimulatedEthernet& other = add("Kavel7BNet");
    other.state()->serialNumber = twin->getSerialNumber() + 1;
    EXPECT_FAILS(port->locateOnNetwork(), VAK_TimeOut);
    other.state()->serialNumber = twin->getSerialNumber();
    std::uint64_t microseconds = 0;
    EXPECT_TRUE(port->locateOnNetwork(&microseconds));
    EXPECT_GT(microseconds, 0u);
    EXPECT_EQ(twin->getUniverse(0)->getMode(), VAK_DmxUniverse::Output);
}

TEST_F(PatientKorNetBusTest, AUsbInterfaceIsLeftAsTheSearchFoundIt)
{
    registerUsbModels();
    for (const std::string model : {"Kavel7B", "Bront1B"}) {
        SCOPED_TRACE(model);
        SimulatedUsb usb;
        usb.plug(makeSimulatedInterface(model));
        VAK_WinUsbBus usbBus(usb);
        ASSERT_TRUE(usbBus.enumerate({}));
        auto* twin = dynamic_cast<VAK_KorDmxDevice*>(usbBus.getDevice(0));
        ASSERT_TRUE(twin && twin->open(true) && twin->getUniverse(0)->setMode(VAK_DmxUniverse::Output));
        auto* port = twin->findInterface<VAK_EthernetInterface>();

        // Its Ethernet port gives the right serial number only once the device is closed for the search.
        SimulatedEthernet& other = add(model + "Net");
        other.state()->serialNumber = twin->getSerialNumber() + 1;
        auto search =
            std::async(std::launch::async, [port] { return waitUntil([port] { return port->locateOnNetwork(); }); });
        EXPECT_TRUE(waitUntil([twin] { return !twin->isOpen(); }));
        other.state()->serialNumber = twin->getSerialNumber();
        EXPECT_TRUE(search.get());
        EXPECT_TRUE(twin->isOpen());
        EXPECT_TRUE(twin->getUniverse(0)->sendDmx(VAK_DmxSecurisedBuffer(512))) << lastError();

        twin->close();
        EXPECT_TRUE(waitUntil([port] { return port->locateOnNetwork(); }));
        EXPECT_EQ(twin->getState(), VAK_Device::Closed);
    }
}

TEST_F(VAK_KorNetBusTest, FollowsTheBusyByteAlsoWhileTheDeviceIsLocked)
{
    ASSERT_TRUE(plug(add("Kavel7BNet")));
    {
        const VAK_MutexLocker locker(*device);
        hardware->state()->busy = true;
        hardware->state()->name = "FOYER";
        ASSERT_TRUE(device->locateOnNetwork());
        EXPECT_EQ(device->getNameParameter(), "FOYER");
        EXPECT_FAILS(device->open(true), VAK_DeviceUsedByOtherProgram);
    }
    ASSERT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Busy; }));
    hardware->state()->busy = false;
    hardware->announce();
    ASSERT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Closed; }));
    EXPECT_TRUE(device->open(true));
}

TEST_F(VAK_KorNetBusTest, AnotherInterfaceWithTheSameNumberDoesNotTakeTheSession)
{
    ASSERT_TRUE(plugAndOpen("Kavel7BNet"));
    SimulatedEthernet& twin = add("Kavel7BNet");
    const int polls = hardware->state()->polls;
    twin.announce();
    ASSERT_TRUE(waitUntil(
        [&] { return hardware->state()->polls > polls && device->getIpAddress() == hardware->getAddress(); }));
    EXPECT_TRUE(playFrame());
    EXPECT_EQ(hardware->state()->sessions, 1);
    EXPECT_EQ(twin.state()->sessions, 0);
}

TEST_F(VAK_KorNetBusTest, ListensElsewhereWhenThePortIsTaken)
{
    VAK_TcpServer otherProgram;
    ASSERT_TRUE(otherProgram.listen(2430, 1));
    ASSERT_TRUE(plugAndOpen("Kavel7BNet"));
    EXPECT_EQ(bus->getLinkServer().getTcpPort(), 24300);

    const auto lnk1 = makeKorNetDevice(*bus, {{}, {127, 0, 0, 9}});
    EXPECT_FAILS(lnk1->open(true), VAK_NotSupported);
}

TEST_F(VAK_KorNetBusTest, AnInterfaceThatDoesNotConnectHoldsUpNobody)
{
    ASSERT_TRUE(plug(add("Bront1ANet")));
    VAK_Device* stubborn = device;
    SimulatedEthernet& stubbornHardware = *hardware;
    stubbornHardware.state()->connectsBack = false;
    auto error = std::async(std::launch::async, [&] { return stubborn->open(true) ? VAK_NoError : lastError(); });
    ASSERT_TRUE(waitUntil([&] { return !stubbornHardware.state()->connectRequest.empty(); }));

    ASSERT_TRUE(plug(add("Kavel7BNet")));
    EXPECT_TRUE(device->open(true));
    stubborn->close();
    EXPECT_EQ(error.get(), VAK_Interrupted);
}

TEST_F(VAK_KorNetBusTest, ForgedAnswersDelayNeitherKeepAlivesNorNewInterfaces)
{
    ASSERT_TRUE(plugAndOpen("Kavel7BNet"));
    const std::string tag = "Corvane_";
    for (int serialNumber = 0; serialNumber < 1000; ++serialNumber) {
        Bytes answer(tag.begin(), tag.end());
        answer.resize(42);
        answer[8] = 1;
        answer[30] = 130;
        answer[32] = static_cast<std::uint8_t>(serialNumber);
        answer[33] = static_cast<std::uint8_t>(serialNumber >> 8);
        hardware->sendDatagram(answer);
    }
    {
        const VAK_MutexLocker searching(*bus);
        hardware->state()->commands.clear();
        EXPECT_TRUE(waitUntil([this] { return !hardware->state()->commands.empty(); }));
    }
    EXPECT_TRUE(plug(add("Bront1BNet")));
}

TEST_F(VAK_KorNetBusTest, ClosingDoesNotWaitForAnInterfaceThatIsGone)
{
    for (const bool isReading : {false, true}) {
        ASSERT_TRUE(plugAndOpen(isReading ? "Kavel7BNet" : "Bront3ANet"));
        hardware->state()->silent = true;
        std::future<void> reader;
        if (isReading) {
            reader = std::async(std::launch::async, [this] {
                Bytes file;
                device->findInterface<VAK_FileManagerInterface>()->readFile("any", file);
            });
            ASSERT_TRUE(waitUntil([this] { return device->isTransferringFile(); }));
        }
        const VAK_ElapsedTimer timer;
        device->close();
        EXPECT_LT(timer.elapsedMilliseconds(), 4000u);
    }
}

TEST_F(PatientKorNetBusTest, SurvivesNoiseOnEveryPort)
{
    ASSERT_TRUE(plugAndOpen("Bront3ANet"));
    acceptsDevices = false;
    auto* remote = device->findInterface<VAK_RemoteControlInterface>();
    std::mt19937 random(17);
    const auto noise = [&] {
        constexpr std::uint8_t kCommands[] = {0, 1, 9, 21, 32, 34, 35, 201};
        Bytes bytes = hardware->record({kCommands[random() % 8], std::uint8_t(random() % 5)});
        for (std::size_t count = random() % (random() % 2 ? 60 : 1200); count > 0; --count)
            bytes.push_back(random() % 4 ? random() : 0);
        if (random() % 8 == 0) bytes.resize(random() % 10);
        return bytes;
    };
    for (int round = 0; round < 30; ++round) {
        device->open(true);
        remote->start();
        for (int count = 0; count < 20; ++count) {
            hardware->sendDatagram(noise());
            hardware->sendOnLink(noise());
            hardware->sendOnRemote(noise());
        }
        Bytes file;
        device->findInterface<VAK_FileManagerInterface>()->readFile("any", file);
        device->sendAlive();
    }
    EXPECT_TRUE(playFrame());
}

} // namespace
