#pragma once

#include "host/network/VAK_Socket.h"

class VAK_TcpSocket;

// The listening end of device links.
class VAK_TcpServer : public VAK_Socket
{
public:
    VAK_TcpServer();

    // On every address of this machine; VAK_AddressInUse when the port is taken.
    bool listen(std::uint16_t port, int backlog);
    // The next connection goes into the socket, or is closed when none is given.
    bool accept(VAK_TcpSocket* socket = nullptr, VAK_HostAddress* peer = nullptr);
};
