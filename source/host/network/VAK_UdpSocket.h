#pragma once

#include "host/network/VAK_HostAddress.h"
#include "host/network/VAK_Socket.h"
#include "runtime/threads/VAK_Mutex.h"

class VAK_Delayer;

// A datagram socket: discovery, polls, Art-Net. It is its own lock, which users take around an exchange; the socket
// takes it for itself only to end.
class VAK_UdpSocket : public VAK_Socket, public VAK_Mutex
{
public:
    // The longest datagram that can be received; a longer one fails.
    static constexpr std::size_t kMaximumDatagram = 1022;

    VAK_UdpSocket();
    ~VAK_UdpSocket() override;

    // VAK_AddressInUse when the port is taken, unless both sides asked for its reuse.
    bool bind(std::uint16_t port, const VAK_HostAddress& address, bool reuseAddress);
    bool bind(std::uint16_t port, bool reuseAddress);
    // Sends from a port that another socket has bound with reuse, and takes none of that socket's datagrams.
    bool bindForSending(std::uint16_t port);
    bool enableBroadcast();

    bool sendTo(const void* data, std::size_t count, const VAK_HostAddress& address, std::uint16_t port);

    // Sends to 255.255.255.255 and to every local network, with the delayer called after each datagram sent.
    // True when at least one went out.
    bool broadcast(const void* data, std::size_t count, std::uint16_t port, VAK_Delayer* delayer = nullptr);
    bool broadcast(const std::vector<std::uint8_t>& bytes, std::uint16_t port);

    // One datagram with its sender; the data is empty after a failure.
    bool receiveFrom(std::vector<std::uint8_t>& data, VAK_HostAddress& sender);

    // The address of this machine from which datagrams to the host leave; the empty one when there is no way to it.
    static VAK_HostAddress getSenderAddressFor(const VAK_HostAddress& host);
};
