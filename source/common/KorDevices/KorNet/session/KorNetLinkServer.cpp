/*
 * Sets up command links in which the interface connects to the host: a datagram names the host's
 * address and port, and the connection that arrives goes to whoever waits for its sender. Several
 * threads can wait at once, each with a Waiter in a shared list, and any of them accepts
 * connections for all. The mutex guards the list, the listening socket and the connections handed
 * over. The server must be listening before a Waiter exists, since accepting uses it unchecked.
 */
#include "KorDevices/KorNet/session/KorNetLinkServer.h"

#include "KorDevices/KorNet/bus/KorNetPort.h"
#include "KorDevices/KorNet/protocol/KorNetTimes.h"
#include "host/network/VAK_Network.h"
#include "host/network/VAK_TcpServer.h"
#include "host/network/VAK_TcpSocket.h"
#include "host/network/VAK_UdpSocket.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

namespace {

constexpr std::uint16_t kFirstSparePort = 24300;
constexpr std::uint16_t kLastSparePort = 24309;
constexpr int kBacklog = 5;

// Another waiter's thread may accept the connection, so each looks up this often, in milliseconds.
constexpr int kLookPause = 20;

// 0 when none is left.
std::uint16_t portAfter(std::uint16_t port)
{
    // The order is 2430, then 24300 to 24309, then 0: eleven ports in all.
    if (port == 0) return KorNet::kPort;
    if (port == KorNet::kPort) return kFirstSparePort;
    return port < kLastSparePort ? port + 1 : 0;
}

} // namespace

// A set-up in progress, in the server's list for as long as it lives.
class KorNetLinkServer::Waiter
{
public:
    Waiter(KorNetLinkServer& server, const VAK_HostAddress& address) : address(address), server(server)
    {
        VAK_MutexLocker locker(server.serverMutex);
        // Must come before the waiter joins the list, or it could be given a late connection from
        // the same address.
        server.acceptConnections(); // those that came too late for an earlier set-up are closed
        server.waiters.push_back(this);
    }
    ~Waiter()
    {
        // Once removed under the mutex, no other thread can hand this waiter a connection.
        VAK_MutexLocker locker(server.serverMutex);
        server.waiters.remove(this);
    }

    std::unique_ptr<VAK_TcpSocket> takeConnection()
    {
        // Another waiter's thread may be storing the connection at this moment.
        VAK_MutexLocker locker(server.serverMutex);
        server.acceptConnections();
        return std::move(connection);
    }

    const VAK_HostAddress address;
    std::unique_ptr<VAK_TcpSocket> connection;

private:
    KorNetLinkServer& server;
};

KorNetLinkServer::KorNetLinkServer(KorNetPort& datagramPort) : VAK_Object("VAK_KorNetBus"), datagramPort(datagramPort)
{
}

KorNetLinkServer::~KorNetLinkServer() = default;

VAK_TcpServer* KorNetLinkServer::getTcpServer()
{
    VAK_MutexLocker locker(serverMutex);
    if (tcpServer) return tcpServer.get();
    // Lets the loop begin, and is the error that remains when no port is left.
    createError(VAK_AddressInUse);
    while (portAfter(tcpPort) != 0 && (lastError() == VAK_AddressInUse || lastError() == VAK_InvalidHandle)) {
        // Kept even when listening fails, so that a later call goes on with the next port.
        tcpPort = portAfter(tcpPort);
        auto server = std::make_unique<VAK_TcpServer>();
        // Connections are accepted with the mutex held, so an accept with nothing to take must
        // return at once.
        if (!server->listen(tcpPort, kBacklog) || !server->setNonBlocking()) continue;
        tcpServer = std::move(server);
        return tcpServer.get();
    }
    logError("[VAK_KorNetBus::getTcpServer]fail start listen");
    return nullptr;
}

std::uint16_t KorNetLinkServer::getTcpPort()
{
    VAK_MutexLocker locker(serverMutex);
    // The mutex is locked again inside, so it has to be recursive.
    return getTcpServer() ? tcpPort : 0;
}

std::unique_ptr<VAK_TcpSocket> KorNetLinkServer::createCommunication(KorNet::Family family,
                                                                     const VAK_HostAddress& address,
                                                                     const std::function<bool()>& isCancelled)
{
    VAK_TcpServer* server = getTcpServer();
    if (!server) return nullptr;
    // An adapter loses its address with its cable, and may come back with another one.
    VAK_Network::getCachedLocalNetWorks(true);
    const std::vector<VAK_Network> networks = VAK_Network::getNetworksReaching(address);
    if (networks.empty()) {
        logError("[VAK_KorNetBus::createCommunication]" + address.toString() + " is not reachable");
        createError(VAK_DeviceDisconnected);
        return nullptr;
    }
    // With the cable and Wi-Fi in one network, the link takes the way that the frames take.
    VAK_HostAddress host = VAK_UdpSocket::getSenderAddressFor(address);
    if (!host.isValid()) host = networks.back().getAddress();
    // Carries the port that was really opened, which may be a spare one.
    const KorNet::Bytes request = KorNet::makeConnectRequest(family, host.toIPv4Address(), getTcpPort());

    // In the list before the first request goes out, so that a quick interface finds its waiter.
    Waiter waiter(*this, address);
    // Three requests, with 7.2 s in all if each can be sent.
    for (const unsigned requestTime : KorNet::kRequestTimes) {
        const bool sent = datagramPort.sendTo(request, address);
        // A timeout or a host that is down may pass, so the next request follows after 300 ms;
        // other errors end the attempts.
        if (!sent && lastError() != VAK_NetworkTimeOut && lastError() != VAK_HostDown) break;
        const unsigned time = sent ? requestTime : KorNet::kTimeAfterFailedSend;
        for (const VAK_ElapsedTimer timer; timer.elapsedMilliseconds() < time;) {
            if (isCancelled()) {
                createError(VAK_Interrupted);
                return nullptr;
            }
            // The result doesn't matter: the connection may already have been accepted by another
            // thread, so the waiter is asked each time.
            server->pool(kLookPause, true, false);
            if (std::unique_ptr<VAK_TcpSocket> connection = waiter.takeConnection()) return connection;
        }
    }
    createError(VAK_DeviceDisconnected);
    return nullptr;
}

// With the mutex held. A connection that nobody waits for is closed.
void KorNetLinkServer::acceptConnections()
{
    // At most six in one call, which limits how long the mutex is held.
    for (int count = 0; count <= kBacklog; ++count) {
        auto connection = std::make_unique<VAK_TcpSocket>();
        VAK_HostAddress peer;
        if (!tcpServer->accept(connection.get(), &peer)) return;
        // The first waiter for this address that has none yet gets it. The pointer is then empty,
        // so a second waiter for the same address needs a connection of its own.
        for (Waiter* waiter : waiters)
            if (connection && !waiter->connection && waiter->address == peer)
                waiter->connection = std::move(connection);
    }
}
