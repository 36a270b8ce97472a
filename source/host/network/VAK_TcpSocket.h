#pragma once

#include "host/network/VAK_Socket.h"

// A stream socket: the command link to a device.
class VAK_TcpSocket : public VAK_Socket
{
public:
    VAK_TcpSocket();

    // Connects within the time: VAK_ConnectionRefused when the host refuses, VAK_NetworkTimeOut when it does not
    // answer. A failure closes the socket.
    virtual bool connectToHost(const VAK_HostAddress& address, std::uint16_t port, int milliseconds);
    // Connects with the system's own time-out.
    virtual bool connectToHost(const VAK_HostAddress& address, std::uint16_t port);

    // Sends each record at once, in a packet of its own.
    bool setNoDelay();
    // Ends the connection when the peer has not confirmed sent bytes for this long. The system alone would go on trying
    // for a quarter of an hour, with longer and longer pauses.
    bool setDeliveryTimeout(std::uint32_t milliseconds);

    // Receives exactly that many bytes; VAK_DisconnectedByPeer when the peer closes before.
    bool receiveAll(void* buffer, std::size_t count);
    // Appends what one receive brings, at least one byte; the same error when the peer has closed.
    bool receiveSome(std::vector<std::uint8_t>& data, std::size_t maximum);

private:
    friend class VAK_TcpServer; // hands accepted connections over

    bool receiveFromOpenPeer(void* buffer, std::size_t maximum, std::size_t& received);
    bool setTcpOption(int option, int value);
};
