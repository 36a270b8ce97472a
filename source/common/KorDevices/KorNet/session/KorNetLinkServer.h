#pragma once

#include "KorDevices/KorNet/protocol/KorNetProtocol.h"
#include "runtime/VAK_Object.h"
#include "runtime/threads/VAK_Mutex.h"

#include <functional>
#include <list>
#include <memory>

class KorNetPort;
class VAK_HostAddress;
class VAK_TcpServer;
class VAK_TcpSocket;

// Sets up command links: an interface is asked by a datagram, and connects back to this TCP server. Owned by the bus.
// Several devices may wait at once, each on its own thread; a connection goes to the one at whose address it started.
class KorNetLinkServer : public VAK_Object
{
public:
    explicit KorNetLinkServer(KorNetPort& datagramPort);
    ~KorNetLinkServer() override;

    // Listens from the first call on: on KorNet::kPort or, when that is taken, on one of ten others. Null when it
    // can't.
    VAK_TcpServer* getTcpServer();
    std::uint16_t getTcpPort();

    // The link to the interface; null with VAK_DeviceDisconnected when it has not connected after three requests, some
    // seven seconds, and with VAK_Interrupted as soon as `isCancelled` says so.
    std::unique_ptr<VAK_TcpSocket> createCommunication(KorNet::Family family, const VAK_HostAddress& address,
                                                       const std::function<bool()>& isCancelled);

private:
    class Waiter;

    void acceptConnections();

    KorNetPort& datagramPort;
    VAK_Mutex serverMutex; // guards what follows
    std::unique_ptr<VAK_TcpServer> tcpServer;
    std::uint16_t tcpPort = 0; // the last one tried
    std::list<Waiter*> waiters;
};
