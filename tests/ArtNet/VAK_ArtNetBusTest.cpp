// The Art-Net bus against peers on the loopback network, whose packets are written out here byte by byte.
#include "ArtNet/VAK_ArtNetBus.h"
#include "ArtNet/VAK_ArtNetDevice.h"
#include "ArtNet/VAK_VirtualArtNetDevice.h"
#include "host/network/VAK_Network.h"
#include "runtime/VAK_Error.h"
#include "simulators/WaitUntil.h"
#include "tests/main/PrivateNetwork.h"

#include <future>
#include <gtest/gtest.h>
#include <random>

namespace {

using ArtNet::Bytes;

const VAK_HostAddress kHost(127, 0, 0, 1);
const VAK_HostAddress kMask(255, 0, 0, 0);

Bytes slice(const Bytes& bytes, size_t first, size_t count)
{
    return first + count <= bytes.size() ? Bytes(&bytes[first], &bytes[first] + count) : Bytes();
}

Bytes packet(uint8_t opCodeHigh, size_t size)
{
    Bytes bytes{'A', 'r', 't', '-', 'N', 'e', 't', 0, 0, opCodeHigh, 0, 14};
    bytes.resize(size);
    return bytes;
}

Bytes dmx(uint8_t subUni, uint8_t net, uint8_t level)
{
    Bytes bytes = packet(0x50, 20);
    bytes[14] = subUni;
    bytes[15] = net;
    bytes[17] = 2;
    bytes[18] = level;
    return bytes;
}

// Another machine, at 127.0.0.N.
class Peer
{
public:
    explicit Peer(uint8_t number) : number(number)
    {
        EXPECT_TRUE(socket.bind(ArtNet::kUdpPort, {127, 0, 0, number}, true));
        socket.setTimeout(60000);
    }

    void send(const Bytes& bytes) { socket.sendTo(bytes.data(), bytes.size(), kHost, ArtNet::kUdpPort); }
    Bytes receive()
    {
        Bytes bytes;
        VAK_HostAddress sender;
        socket.receiveFrom(bytes, sender);
        return bytes;
    }
    // Net 1, sub-net 2; port 0 takes in universe 3, and port 2 puts out universe 5. The name fills its field.
    Bytes reply() const
    {
        Bytes bytes = packet(0x21, 239);
        bytes[10] = 127, bytes[11] = 0, bytes[13] = number;
        bytes[18] = 1, bytes[19] = 2;
        std::fill_n(&bytes[26], 18, 'n');
        bytes[44] = 'L';
        bytes[173] = 3, bytes[174] = 0x40, bytes[176] = 0x80, bytes[186] = 3, bytes[192] = 5;
        bytes[201] = 0xAB, bytes[206] = number;
        return bytes;
    }

private:
    const uint8_t number;
    VAK_UdpSocket socket;
};

// Notes what the bus and its devices report, on whichever thread.
class Recorder : public VAK_Bus::CallBackHotPlug,
                 public VAK_DmxInEvent::DmxInEventCallBack,
                 public VAK_VirtualArtNetInterface::NewPortListener
{
public:
    bool onDevicePlugged(VAK_Device*, unsigned, int, const std::string&, const std::string&) override { return true; }
    bool onDeviceUnplugged(VAK_Device*, int) override { return false; }
    void onDeviceListChanged() override {}
    void onDmxIn(VAK_Device* device, int universe, int, const VAK_DmxSecurisedBuffer& frame) override
    {
        const bool isSent = device->findInterface<VAK_DmxIoInterface>()->getUniverse(universe)->sendDmx(frame);
        EXPECT_FALSE(isSent) << "a listener must not send";
        EXPECT_LE(frame.size(), 512u);
        note(frame.size() > 0 ? frame[0] : -1);
    }
    void onNewPort(VAK_Device*, unsigned, uint16_t portAddress) override { note(1000 + portAddress); }

    std::vector<int> waitFor(size_t count)
    {
        std::vector<int> copy;
        waitUntil([&] {
            const std::lock_guard lock(mutex);
            return (copy = events).size() >= count;
        });
        return copy;
    }

private:
    void note(int event)
    {
        const std::lock_guard lock(mutex);
        events.push_back(event);
    }

    std::mutex mutex;
    std::vector<int> events;
};

class VAK_ArtNetBusTest : public testing::Test
{
protected:
    void SetUp() override
    {
        if (!hasPrivateNetwork()) GTEST_SKIP() << "the bus would broadcast on the real network";
        VAK_Network::setLocalNetWorks({{loopback}});
        bus.setReplyWait(0);
        bus.addHotPlugListener(&recorder);
    }
    void TearDown() override { VAK_Network::setLocalNetWorks(std::nullopt); }

    bool enumerate() { return bus.enumerate(VAK_KeptFirmware::none()); }
    VAK_ArtNetDevice& plug(Peer& peer, const Bytes& reply)
    {
        EXPECT_TRUE(enumerate());
        peer.send(reply);
        EXPECT_TRUE(waitUntil([&] { return bus.getDeviceCount() == 1; }));
        return dynamic_cast<VAK_ArtNetDevice&>(*bus.getDevice(0));
    }

    const VAK_Network loopback{"lo", kHost, kMask, {1, 2, 3, 4, 5, 6}};
    Recorder recorder;
    VAK_ArtNetBus bus;
};

TEST_F(VAK_ArtNetBusTest, PollsAndListsTheNodesByAddress)
{
    VAK_UdpSocket everybody;
    ASSERT_TRUE(everybody.bind(ArtNet::kUdpPort, {127, 255, 255, 255}, true));
    Peer seven(7), five(5), six(6), tooShort(4);
    auto searched = std::async(std::launch::async, [&] { return enumerate(); });
    Bytes poll;
    VAK_HostAddress sender;
    ASSERT_TRUE(everybody.receiveFrom(poll, sender));
    EXPECT_EQ(poll, Bytes({0x41, 0x72, 0x74, 0x2D, 0x4E, 0x65, 0x74, 0, 0, 0x20, 0, 0x0E, 0x06, 0}));

    tooShort.send(slice(tooShort.reply(), 0, 238));
    for (Peer* peer : {&seven, &seven, &five, &six})
        peer->send(peer->reply());
    EXPECT_TRUE(searched.get());
    ASSERT_TRUE(waitUntil([&] { return bus.getDeviceById("ARTNET:ab:00:00:00:00:06"); }));
    ASSERT_EQ(bus.getDeviceCount(), 3u);
    for (uint8_t i = 0; i < 3; ++i)
        EXPECT_EQ(bus.getDevice(i)->findInterface<VAK_EthernetInterface>()->getIpAddress(),
                  VAK_HostAddress(127, 0, 0, 5 + i));
    EXPECT_EQ(bus.getDevice(0)->findInterface<VAK_ArtNetInterface>()->getShortName(), std::string(18, 'n'));
}

TEST_F(VAK_ArtNetBusTest, StillOffersNewNodesAfterAFailedPoll)
{
    {
        VAK_UdpSocket other;
        ASSERT_TRUE(other.bind(ArtNet::kUdpPort, false));
        EXPECT_FALSE(enumerate());
    }
    bus.removeHotPlugListener(&recorder);
    ASSERT_TRUE(bus.openSocket());
    struct Refuser : Recorder
    {
        bool onDevicePlugged(VAK_Device*, unsigned, int, const std::string&, const std::string&) override
        {
            return !(wasAsked = true);
        }
        std::atomic<bool> wasAsked{false};
    } refuser;
    bus.addHotPlugListener(&refuser);
    Peer peer(5);
    peer.send(peer.reply());
    EXPECT_TRUE(waitUntil([&] { return refuser.wasAsked.load(); }));
    bus.removeHotPlugListener(&refuser);
    EXPECT_EQ(bus.getDeviceCount(), 0u);
}

// A listener that asks the library for its devices waits for the library's lock, which an enumeration holds.
TEST_F(VAK_ArtNetBusTest, EnumeratesWhileAHotPlugListenerWaitsForIt)
{
    struct Waiter : Recorder
    {
        void onDeviceListChanged() override
        {
            isCalled = true;
            EXPECT_TRUE(waitUntil([this] { return hasEnumerated.load(); }));
        }
        std::atomic<bool> isCalled{false};
        std::atomic<bool> hasEnumerated{false};
    } waiter;
    bus.addHotPlugListener(&waiter);
    Peer peer(5);
    plug(peer, peer.reply());
    EXPECT_TRUE(waitUntil([&] { return waiter.isCalled.load(); }));
    EXPECT_TRUE(enumerate());
    waiter.hasEnumerated = true;
    bus.removeHotPlugListener(&waiter);
}

TEST_F(VAK_ArtNetBusTest, SendsDmxToANode)
{
    Peer peer(5);
    VAK_ArtNetDevice& node = plug(peer, peer.reply());
    VAK_DmxUniverse& universe = *node.getUniverse(2);
    VAK_DmxSecurisedBuffer frame(600);
    frame[0] = 200;
    EXPECT_FALSE(universe.sendDmx(frame));
    EXPECT_EQ(lastError(), VAK_DeviceNotOpen);

    ASSERT_TRUE(node.open(true));
    EXPECT_FALSE(universe.setMode(VAK_DmxUniverse::Input));
    EXPECT_EQ(node.getUniverse(3), nullptr);
    for (int i = 0; i < 256; ++i) {
        ASSERT_TRUE(universe.sendDmx(frame));
        const Bytes sent = peer.receive();
        ASSERT_EQ(sent.size(), 530u);
        ASSERT_EQ(slice(sent, 12, 7), Bytes({uint8_t(i % 255 + 1), 0x03, 0x25, 0x01, 0x02, 0x00, 200}));
    }
}

TEST_F(VAK_ArtNetBusTest, FollowsANodeThatNoLongerAnswersAtItsOldAddress)
{
    Peer before(5), after(9), other(6);
    VAK_ArtNetDevice& node = plug(before, before.reply());
    ASSERT_TRUE(node.open(true));
    const auto playsTo = [&node](Peer& peer) {
        return node.getUniverse(2)->sendDmx(VAK_DmxSecurisedBuffer(512)) && peer.receive().size() == 530;
    };
    Bytes reply = after.reply();
    reply[206] = 5; // its hardware address is the old one

    // Two nodes of one hardware address. Whoever polls hears both.
    bus.setReplyWait(0);
    after.send(reply);
    before.send(before.reply());
    other.send(other.reply());
    ASSERT_TRUE(waitUntil([&] { return bus.getDeviceCount() == 2; }));
    EXPECT_TRUE(playsTo(before)) << "and isn't asked whether it is still there";

    bus.setReplyWait(60000);
    after.send(reply);
    EXPECT_EQ(before.receive().size(), 14u) << "is asked now";
    before.send(before.reply());
    bus.setReplyWait(100);
    after.send(reply);
    EXPECT_EQ(before.receive().size(), 14u);
    ASSERT_TRUE(waitUntil([&] { return node.getIpAddress() == VAK_HostAddress(127, 0, 0, 9); }));
    EXPECT_TRUE(playsTo(after));
}

TEST_F(VAK_ArtNetBusTest, TakesDmxOnlyFromTheNodeItself)
{
    Peer peer(5), stranger(6);
    VAK_ArtNetDevice& node = plug(peer, peer.reply());
    node.open(true);
    ASSERT_TRUE(node.getUniverse(0)->setMode(VAK_DmxUniverse::InputEvents));
    node.getUniverse(0)->addDmxInListener(&recorder);
    stranger.send(dmx(0x23, 1, 1));
    peer.send(dmx(0x24, 1, 2));
    peer.send(slice(dmx(0x23, 1, 3), 0, 19));
    peer.send(dmx(0x23, 1, 4));
    EXPECT_EQ(recorder.waitFor(1), std::vector{4});
}

TEST_F(VAK_ArtNetBusTest, ConfiguresANode)
{
    Peer peer(5);
    for (const auto& [status2, net] : {std::pair<uint8_t, uint8_t>{0x03, 0}, {0x08, 0x87}}) {
        Bytes reply = peer.reply();
        reply[212] = status2;
        VAK_ArtNetDevice& node = plug(peer, reply);
        node.open(true);
        ASSERT_TRUE(node.setPortAddresses(7, 8, {0, 1, 2, 3}, {4, 5, 6, 0x17}));
        const Bytes request = peer.receive();
        EXPECT_EQ(slice(request, 8, 7), Bytes({0, 0x60, 0, 14, net, 0, 'n'}));
        EXPECT_EQ(slice(request, 96, 11), Bytes({0x80, 0x81, 0x82, 0x83, 0x84, 0x85, 0x86, 0x87, 0x88, 0, 0}));
    }
    auto& node = dynamic_cast<VAK_ArtNetDevice&>(*bus.getDevice(0));
    node.setShortName("A");
    const Bytes renaming = peer.receive();
    EXPECT_EQ(slice(renaming, 12, 4), Bytes({1, 0, 'A', 0}));
    EXPECT_EQ(slice(renaming, 96, 9), Bytes({3, 0, 0, 0, 0, 0, 5, 0, 2}));
    node.setInputs(0x01000001);
    EXPECT_EQ(slice(peer.receive(), 9, 11), Bytes({0x70, 0, 14, 0, 0, 0, 3, 1, 0, 0, 1}));
    node.sendTimeCode(0x01020304, 3);
    EXPECT_EQ(slice(peer.receive(), 9, 10), Bytes({0x97, 0, 14, 0, 0, 4, 3, 2, 1, 3}));

    Bytes mac;
    node.setMac(Bytes(6, 0xEE));
    node.getMacAddress(mac);
    EXPECT_EQ(mac, slice(peer.reply(), 201, 6));

    node.setConfiguration({true, false, {127, 0, 0, 9}, kMask, {}});
    Bytes programming = peer.receive();
    ASSERT_EQ(programming.size(), 34u);
    EXPECT_EQ(slice(programming, 14, 10), Bytes({0x86, 0, 127, 0, 0, 9, 255, 0, 0, 0}));
    programming[9] = 0xF9;
    programming[26] = 0x40;
    peer.send(programming);
    EXPECT_TRUE(waitUntil([&] { return node.isDhcp(); }));
    EXPECT_EQ(node.getIpAddress(), VAK_HostAddress(127, 0, 0, 9));
}

TEST_F(VAK_ArtNetBusTest, AVirtualDeviceAddsAPortAndPassesOnTheLatestSender)
{
    VAK_VirtualArtNetDevice& device = *bus.createVirtualDevice(kHost, kMask);
    device.addNewPortListener(&recorder);
    EXPECT_EQ(bus.getDeviceCount(), 0u);
    ASSERT_TRUE(enumerate());
    Peer a(5), b(6);
    a.send(dmx(7, 0, 1));
    ASSERT_EQ(recorder.waitFor(1), std::vector{1007});
    device.getUniverse(0)->addDmxInListener(&recorder);
    a.send(dmx(7, 0, 10));
    b.send(dmx(7, 0, 20));
    a.send(dmx(7, 0, 10));
    EXPECT_EQ(recorder.waitFor(4), (std::vector{1007, 10, 20, 10}));

    bus.removeVirtualDevice(0);
    EXPECT_EQ(bus.getDeviceCount(), 0u);
    EXPECT_EQ(device.getState(), VAK_Device::Destroyed);
    EXPECT_TRUE(enumerate()) << "deletes it, once";
}

TEST_F(VAK_ArtNetBusTest, EachFourPortsOfALargeNodeAreADevice)
{
    Peer peer(5), unknownMac(6), other(7);
    ASSERT_TRUE(enumerate());
    for (const uint8_t bindIndex : {1, 2, 1, 2}) {
        Bytes reply = peer.reply();
        reply[211] = bindIndex;
        reply[192] = bindIndex;
        peer.send(reply);
    }
    for (Peer* nameless : {&unknownMac, &other}) {
        Bytes reply = nameless->reply();
        std::fill_n(&reply[201], 6, 0);
        nameless->send(reply);
    }
    ASSERT_TRUE(waitUntil([&] { return bus.getDeviceById("ARTNET:127.0.0.7"); }));
    EXPECT_TRUE(bus.getDeviceById("ARTNET:127.0.0.6"));
    EXPECT_EQ(bus.getDeviceCount(), 4u);

    const std::string id = "ARTNET:ab:00:00:00:00:05";
    for (const auto& [suffix, universe] : {std::pair{"", 1}, {"#2", 2}}) {
        auto* node = dynamic_cast<VAK_ArtNetDevice*>(bus.getDeviceById(id + suffix));
        ASSERT_TRUE(node && node->open(true));
        ASSERT_TRUE(node->getUniverse(2)->sendDmx(VAK_DmxSecurisedBuffer(512)));
        EXPECT_EQ(peer.receive()[14], 0x20 | universe);
        node->setShortName("A");
        EXPECT_EQ(peer.receive()[13], universe == 1 ? 0 : 2);
    }
    // Without a hardware address, another one's reply is no move.
    auto* nameless = bus.getDeviceById("ARTNET:127.0.0.6")->findInterface<VAK_EthernetInterface>();
    EXPECT_EQ(nameless->getIpAddress(), VAK_HostAddress(127, 0, 0, 6));
}

TEST_F(VAK_ArtNetBusTest, ListsNoMoreNodesThanAnyInstallationHas)
{
    Peer peer(5);
    ASSERT_TRUE(enumerate());
    for (unsigned i = 0; i < 1100; ++i) {
        Bytes reply = peer.reply();
        reply[201] = uint8_t(i), reply[202] = uint8_t(i >> 8);
        peer.send(reply);
        // The socket has room for some hundred datagrams.
        ASSERT_TRUE(i % 50 != 0 || waitUntil([&] { return bus.getDeviceCount() >= std::min(i, 1024U); }));
    }
    EXPECT_EQ(bus.getDeviceCount(), 1024u);
}

TEST_F(VAK_ArtNetBusTest, ARemovedPortTakesItsLineAlong)
{
    VAK_VirtualArtNetDevice& device = *bus.createVirtualDevice({127, 0, 0, 5}, kMask);
    for (const uint16_t portAddress : {7, 8, 9})
        device.addPort(0, true, portAddress, true, portAddress);
    ASSERT_TRUE(enumerate() && device.open(true));
    VAK_DmxUniverse* lines[] = {device.getUniverse(0), device.getUniverse(1), device.getUniverse(2)};
    device.removePort(1);

    EXPECT_EQ(device.getUniverseCount(), 2u);
    EXPECT_EQ(device.getUniverse(0), lines[0]);
    EXPECT_EQ(device.getUniverse(1), lines[2]);
    EXPECT_FALSE(lines[1]->sendDmx(VAK_DmxSecurisedBuffer(512)));
    Peer peer(5);
    ASSERT_TRUE(lines[2]->sendDmx(VAK_DmxSecurisedBuffer(512)));
    EXPECT_EQ(peer.receive()[14], 9);
    lines[2]->addDmxInListener(&recorder);
    peer.send(dmx(8, 0, 1));
    peer.send(dmx(9, 0, 2));
    EXPECT_EQ(recorder.waitFor(1), std::vector{2});
}

TEST_F(VAK_ArtNetBusTest, AVirtualDeviceRepliesToThePoller)
{
    VAK_VirtualArtNetDevice& device = *bus.createNetworkDevice(loopback, "Desk", "", 1, 2, true);
    device.setBroadcast(false);
    device.setOemCode(0x1234);
    device.setEstaCode("ABC");
    device.setArtNetGeneration(3);
    device.addPort(0, true, 9, false, 0);
    EXPECT_EQ(device.getOutputPortAddress(3), 0x123);
    EXPECT_EQ(device.getLongName(), "Desk lo");
    ASSERT_TRUE(enumerate());

    Peer poller(5);
    poller.send(packet(0x20, 14));
    const Bytes reply = poller.receive();
    ASSERT_EQ(reply.size(), 239u);
    EXPECT_EQ(slice(reply, 8, 19),
              Bytes({0, 0x21, 127, 0, 0, 1, 0x36, 0x19, 1, 2, 1, 2, 0x12, 0x34, 0, 0, 'B', 'A', 'D'}));
    EXPECT_EQ(slice(reply, 172, 6), Bytes({0, 4, 0xC0, 0xC0, 0xC0, 0xC0}));
    EXPECT_EQ(slice(reply, 186, 8), Bytes({0, 1, 2, 3, 0, 1, 2, 3}));
    EXPECT_EQ(slice(reply, 200, 13), Bytes({1, 1, 2, 3, 4, 5, 6, 0, 0, 0, 0, 0, 0x08}));
}

TEST_F(VAK_ArtNetBusTest, SurvivesRandomAndCutPackets)
{
    VAK_VirtualArtNetDevice& device = *bus.createVirtualDevice(kHost, kMask);
    device.setPollReplyEnabled(true);
    device.getUniverse(device.addPort(0, true, 0, false, 0))->addDmxInListener(&recorder);
    ASSERT_TRUE(enumerate());
    Peer peer(5), poller(6);
    std::mt19937 random(1);
    for (int round = 0; round < 100; ++round) {
        for (int i = 0; i < 20; ++i) {
            Bytes bytes = i % 2 ? peer.reply() : packet(i % 4 ? 0x50 : 0xF9, 1100);
            bytes[16] = random() % 5;
            for (int k = 0; k < 8; ++k)
                bytes[10 + random() % 229] = uint8_t(random());
            if (random() % 2) bytes.resize(1 + random() % bytes.size());
            peer.send(bytes);
        }
        // Once this is answered, everything before it was handled.
        poller.send(packet(0x20, 14));
        ASSERT_EQ(poller.receive().size(), 239u);
        if (round % 10 == 0) {
            bus.lockAllDevices();
            bus.unlockAllDevices();
        }
    }
}

} // namespace
