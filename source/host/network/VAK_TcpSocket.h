#pragma once

#include "host/network/VAK_Socket.h"

// A stream socket: the command link to a device.
class VAK_TcpSocket : public VAK_Socket
{
public:
    VAK_TcpSocket();

    // Connects within the time: error 5 when the host refuses, 6 when it does not answer. A failure closes the socket.
    virtual bool connectToHost(const VAK_HostAddress& address, std::uint16_t port, int milliseconds);
    // Connects with the system's own patience.
    virtual bool connectToHost(const VAK_HostAddress& address, std::uint16_t port);

    // Receives exactly that many bytes; error 13 when the peer closes before.
    bool receiveAll(void* buffer, std::size_t count);

private:
    friend class VAK_TcpServer; // hands accepted connections over
};
