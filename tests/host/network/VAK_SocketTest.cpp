/*
 * Tries the TCP and UDP sockets, the host addresses and the list of networks, mostly over this
 * machine's loopback. openPort looks for a free port and leaves the socket bound to it; TcpLink
 * builds on that a listening server and a connected pair, client and device. inBackground runs a
 * blocking call on its own thread and brings back its error code. Where the kind of failure
 * matters, lastError is read right after the failed call, before another call can change it.
 */
#include "host/VAK_Delayer.h"
#include "host/network/VAK_HostAddress.h"
#include "host/network/VAK_Network.h"
#include "host/network/VAK_TcpServer.h"
#include "host/network/VAK_TcpSocket.h"
#include "host/network/VAK_UdpSocket.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "tests/main/PrivateNetwork.h"

#include <chrono>
#include <functional>
#include <future>
#include <thread>

#include <gtest/gtest.h>

namespace {

const VAK_HostAddress kThisMachine(127, 0, 0, 1);

// Finds a port that nobody uses.
template <class Socket, class Bind>
std::uint16_t openPort(Socket& socket, Bind bind)
{
    // Each bind lambda has its own type and so its own counter, which goes on from test to test.
    // The clock picks the start: a remainder of 1234 gives 21234, and 21235 is the first port
    // tried.
    static std::uint16_t next = static_cast<std::uint16_t>(20000 + currentMicroseconds() % 20000);
    while (!bind(socket, ++next))
        EXPECT_EQ(lastError(), VAK_AddressInUse);
    return next;
}

class TcpLink : public testing::Test
{
protected:
    void SetUp() override
    {
        port = openPort(server, [](VAK_TcpServer& socket, std::uint16_t port) { return socket.listen(port, 5); });
        // One thread can do both: the system completes the connection in the server's queue, and
        // accept picks it up afterwards.
        ASSERT_TRUE(client.connectToHost(kThisMachine, port, 2000));
        VAK_HostAddress peer;
        ASSERT_TRUE(server.accept(&device, &peer));
        EXPECT_EQ(peer, kThisMachine);
    }

    std::uint16_t port = 0;
    VAK_TcpServer server;
    VAK_TcpSocket client, device;
};

std::future<int> inBackground(std::function<bool()> operation)
{
    // The error is read on the thread that ran the operation. The future waits for that thread
    // when it is destroyed, so what the operation captures by reference has to be declared before
    // it.
    return std::async(std::launch::async, [operation] { return operation() ? VAK_NoError : lastError(); });
}

} // namespace

TEST_F(TcpLink, CarriesWholeMessages)
{
    const std::string question(300000, 'q');
    // In the background, because a send this large may block until the other end reads, and this
    // thread does the reading.
    auto sent = inBackground([&] { return client.sendall(question); });
    std::string received(question.size(), 0);
    ASSERT_TRUE(device.receiveAll(received.data(), received.size()));
    EXPECT_EQ(received, question);
    EXPECT_EQ(sent.get(), VAK_NoError);

    std::vector<std::uint8_t> line;
    ASSERT_TRUE(device.sendall(std::string("OK\r\r\nrest")));
    // The first \r is followed by another, so the search for \r\n has to start again at the second
    // one. The rest stays for the next call.
    ASSERT_TRUE(client.receiveUntil({'\r', '\n'}, line));
    EXPECT_EQ(std::string(line.begin(), line.end()), "OK\r\r\n");
    ASSERT_TRUE(device.sendall(std::string("\r\nmore")));
    ASSERT_TRUE(client.receiveUntil({'\r', '\n'}, line)); // appends the next one
    EXPECT_EQ(std::string(line.begin(), line.end()), "OK\r\r\nrest\r\n");

    EXPECT_FALSE(client.sendall("", 0));
    EXPECT_EQ(lastError(), VAK_InvalidArgument);
}

TEST_F(TcpLink, TellsSilenceFromAPeerThatHasGone)
{
    char byte;
    std::size_t received;
    ASSERT_TRUE(client.setTimeout(50));
    EXPECT_FALSE(client.receive(&byte, 1, received));
    EXPECT_EQ(lastError(), VAK_NetworkTimeOut);
    EXPECT_FALSE(client.pool(50, true, false));
    EXPECT_EQ(lastError(), VAK_NetworkTimeOut);
    std::vector<std::uint8_t> line;
    // receiveUntil reports a time-out of its own, not the VAK_NetworkTimeOut of the two calls
    // above.
    EXPECT_FALSE(client.receiveUntil({'\n'}, line));
    EXPECT_EQ(lastError(), VAK_TimeOut);

    ASSERT_TRUE(client.setTimeout(0));
    ASSERT_TRUE(device.sendall("half", 4));
    // Four of the ten bytes are there; the close has to end the wait for the other six.
    ASSERT_TRUE(device.close());
    char ten[10];
    EXPECT_FALSE(client.receiveAll(ten, sizeof ten));
    EXPECT_EQ(lastError(), VAK_DisconnectedByPeer);
    EXPECT_FALSE(client.receiveUntil({'\n'}, line));
    EXPECT_EQ(lastError(), VAK_DisconnectedByPeer);

    // The first send may still succeed; the next must fail, and not end the program with a signal.
    client.sendall("?", 1);
    EXPECT_FALSE(client.sendall("?", 1));
    EXPECT_FALSE(device.close());
    EXPECT_EQ(lastError(), VAK_InvalidSocket);
}

TEST_F(TcpLink, AConnectionThatFailsLeavesNothingBehind)
{
    VAK_TcpServer second;
    EXPECT_FALSE(second.listen(port, 5));
    EXPECT_EQ(lastError(), VAK_AddressInUse);

    server.close();
    VAK_TcpSocket socket;
    EXPECT_FALSE(socket.connectToHost(kThisMachine, port, 60000));
    EXPECT_EQ(lastError(), VAK_ConnectionRefused);
    EXPECT_FALSE(socket.isValid());
    EXPECT_FALSE(socket.connectToHost(kThisMachine, port));
    EXPECT_EQ(lastError(), VAK_ConnectionRefused);
}

// The empty address, as an unknown host name gives it.
TEST_F(TcpLink, NobodyCanNotBeReached)
{
    VAK_TcpSocket socket;
    EXPECT_FALSE(socket.connectToHost(VAK_HostAddress(), port, 1000));
    EXPECT_FALSE(socket.connectToHost(VAK_HostAddress(), port));
    VAK_UdpSocket datagrams;
    ASSERT_TRUE(datagrams.openClient());
    EXPECT_FALSE(datagrams.sendTo("?", 1, VAK_HostAddress(), port));
}

TEST(Sockets, AHostThatDoesNotAnswerCostsTheTimeGiven)
{
    // A full queue of connections keeps quiet like a host that is switched off.
    VAK_TcpServer server;
    const std::uint16_t port =
        openPort(server, [](VAK_TcpServer& socket, std::uint16_t port) { return socket.listen(port, 0); });
    VAK_TcpSocket first, second;
    first.connectToHost(kThisMachine, port, 100);
    const VAK_ElapsedTimer timer;
    EXPECT_FALSE(second.connectToHost(kThisMachine, port, 100));
    EXPECT_EQ(lastError(), VAK_NetworkTimeOut);
    EXPECT_GE(timer.elapsedMilliseconds(), 100U);
}

TEST(Sockets, ASenderOnTheSamePortTakesNoDatagrams)
{
    VAK_UdpSocket receiver, sender;
    const std::uint16_t port =
        openPort(receiver, [](VAK_UdpSocket& socket, std::uint16_t port) { return socket.bind(port, true); });
    ASSERT_TRUE(sender.bindForSending(port));
    const VAK_HostAddress self(127, 0, 0, 1);
    ASSERT_TRUE(sender.sendTo("x", 1, self, port));

    std::vector<std::uint8_t> data;
    VAK_HostAddress from;
    // If the sender took the datagram instead, the wait would run out after 10 seconds.
    // receiveFrom is called only when something is there to read.
    ASSERT_TRUE(receiver.pool(10000, true, false) && receiver.receiveFrom(data, from));
    EXPECT_EQ(from.toString(), self.toString());
}

TEST_F(TcpLink, CloseEndsWhatOtherThreadsWaitFor)
{
    VAK_UdpSocket unbound, bound;
    ASSERT_TRUE(unbound.openClient());
    openPort(bound, [](VAK_UdpSocket& socket, std::uint16_t port) { return socket.bind(port, false); });
    std::vector<std::uint8_t> one, other;
    VAK_HostAddress sender, otherSender;
    char byte;
    auto receiving = inBackground([&] { return client.receiveAll(&byte, 1); });
    auto accepting = inBackground([&] { return server.accept(); });
    auto fromUnbound = inBackground([&] { return unbound.receiveFrom(one, sender); });
    auto fromBound = inBackground([&] { return bound.receiveFrom(other, otherSender); });
    // Gives the four threads time to be inside their calls; closing earlier would only show what a
    // call on a closed socket does.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    client.close();
    server.close();
    unbound.close();
    bound.close();
    EXPECT_NE(receiving.get(), VAK_NoError);
    EXPECT_NE(accepting.get(), VAK_NoError);
    EXPECT_EQ(fromUnbound.get(), VAK_InvalidSocket);
    EXPECT_EQ(fromBound.get(), VAK_InvalidSocket);
}

TEST(Sockets, DatagramsArriveWholeOrNotAtAll)
{
    VAK_UdpSocket receiver, sender, rival;
    const std::uint16_t port =
        openPort(receiver, [](VAK_UdpSocket& socket, std::uint16_t port) { return socket.bind(port, false); });
    EXPECT_FALSE(rival.bind(port, false));
    EXPECT_EQ(lastError(), VAK_AddressInUse);
    EXPECT_FALSE(rival.bind(port, VAK_HostAddress(), false));
    EXPECT_EQ(lastError(), VAK_InternalNetworkError);

    ASSERT_TRUE(sender.openClient());
    std::vector<std::uint8_t> data;
    VAK_HostAddress from;
    for (const std::size_t size :
         {std::size_t{0}, VAK_UdpSocket::kMaximumDatagram, VAK_UdpSocket::kMaximumDatagram + 1}) {
        const std::vector<std::uint8_t> sent(size, 7);
        ASSERT_TRUE(sender.sendTo(sent.data(), sent.size(), kThisMachine, port));
        const bool fits = size <= VAK_UdpSocket::kMaximumDatagram;
        EXPECT_EQ(receiver.receiveFrom(data, from), fits);
        // In the last round data still holds the largest datagram, so a size of 0 shows that it
        // was emptied. An empty datagram, in contrast, counts as received.
        EXPECT_EQ(data.size(), fits ? size : 0);
        EXPECT_EQ(from, kThisMachine);
    }
}

namespace {

struct CountingDelayer : VAK_Delayer
{
    void delay() override { ++calls; }
    int calls = 0;
};

// Puts a list of adapters in place for one test.
struct Adapters
{
    // The list is shared by the whole program, so the destructor ends the replacement by passing
    // nullopt.
    explicit Adapters(std::vector<VAK_Network> networks) { VAK_Network::setLocalNetWorks(std::move(networks)); }
    ~Adapters() { VAK_Network::setLocalNetWorks(std::nullopt); }
};

} // namespace

TEST(Networks, ABroadcastReachesEveryLocalNetwork)
{
    if (!hasPrivateNetwork()) GTEST_SKIP() << "it would reach the real network";
    const Adapters adapters({{"unplugged", {192, 0, 2, 1}, {255, 255, 255, 0}},
                             {"lo", kThisMachine, {255, 0, 0, 0}},
                             {"lo:1", {127, 1, 2, 3}, {255, 255, 0, 0}}});
    VAK_UdpSocket receiver, sender;
    const std::uint16_t port =
        openPort(receiver, [](VAK_UdpSocket& socket, std::uint16_t port) { return socket.bind(port, false); });
    ASSERT_TRUE(sender.openClient() && sender.enableBroadcast() && receiver.setTimeout(200));
    CountingDelayer delayer;
    ASSERT_TRUE(sender.broadcast("poll", 4, port, &delayer));
    EXPECT_GE(delayer.calls, 2);

    std::vector<std::uint8_t> data;
    VAK_HostAddress from;
    EXPECT_TRUE(receiver.receiveFrom(data, from));
    EXPECT_EQ(data.size(), 4U);
}

TEST(Networks, KnowWhomTheyReach)
{
    const Adapters adapters(
        {{"hall", {192, 168, 1, 5}, {255, 255, 255, 0}}, {"stage", {192, 168, 1, 6}, {255, 255, 0, 0}}});
    const struct
    {
        VAK_HostAddress host;
        const char* mask;
    } cases[] = {{{192, 168, 1, 77}, "255.255.255.0"}, {{192, 168, 2, 1}, "255.255.0.0"},
                 {{10, 1, 2, 3}, "255.0.0.0"},         {{2, 0, 0, 1}, "255.0.0.0"},
                 {{172, 16, 0, 1}, "Invalid Adress"},  {{}, "Invalid Adress"}};
    for (const auto& item : cases)
        EXPECT_EQ(getNetworkMaskForAdress(item.host).toString(), item.mask) << item.host.toString();

    EXPECT_EQ(VAK_Network::getCachedLocalNetWorks()[0].broadcastAddress().toString(), "192.168.1.255");
    EXPECT_TRUE(VAK_HostAddress(192, 168, 1, 6).isLocalAddress());
    EXPECT_FALSE(VAK_HostAddress(192, 168, 1, 7).isLocalAddress());
}

TEST(Networks, TheSystemListsOnlyUsableAdapters)
{
    std::vector<VAK_Network> networks;
    ASSERT_TRUE(VAK_Network::getLocalNetWorks(networks));
    for (const VAK_Network& network : networks) {
        EXPECT_FALSE(network.isLoopback());
        EXPECT_TRUE(network.contains(network.getAddress()));
        EXPECT_EQ(network.getHardwareAddress().size(), 6U);
    }
}

TEST(HostAddress, ComparesAndResolves)
{
    const VAK_HostAddress none, any(std::uint32_t{0}), low(0x01020304), high(10, 0, 0, 1);
    EXPECT_EQ(none.toString(), "Invalid Adress");
    EXPECT_EQ(any.toString(), "0.0.0.0");
    EXPECT_EQ(low.toString(), "1.2.3.4");
    EXPECT_TRUE(low < high && !(high < low) && low != high);
    // An empty address equals nothing, not even itself, so ask isValid() instead of comparing with
    // VAK_HostAddress().
    EXPECT_TRUE(!(none == any) && none != any && none != none);
    EXPECT_EQ(VAK_HostAddress::getHostByName("127.0.0.1"), kThisMachine);
    EXPECT_FALSE(VAK_HostAddress::getHostByName("no such host").isValid());
    EXPECT_EQ(lastError(), VAK_NoRouteToHost);
}
