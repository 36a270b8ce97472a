#pragma once

#include "KorDevices/KorNet/protocol/KorNetProtocol.h"
#include "host/VAK_Delayer.h"
#include "runtime/threads/VAK_Thread.h"

#include <functional>
#include <memory>

class VAK_HostAddress;
class VAK_UdpSocket;

// The host's UDP port for the maker's interfaces, and the thread that receives on it. Owned by the bus; opened on first
// use; any thread may send.
class KorNetPort : private VAK_Thread, private VAK_Delayer
{
public:
    // Called on the receive thread for every datagram but polls. It must not wait for a device.
    using Receiver = std::function<void(const KorNet::Bytes& datagram, const VAK_HostAddress& sender)>;

    explicit KorNetPort(Receiver receiver);
    ~KorNetPort() override;

    // Null when the port can't be opened, and after shutdown.
    VAK_UdpSocket* getUdpSocket();
    bool sendTo(const KorNet::Bytes& datagram, const VAK_HostAddress& address);
    // Polls every family on every local network, three times since datagrams get lost. True when all polls went out.
    bool broadcastPoll();

    bool isReceiveThread() const { return isCurrentThread(); }
    // Closes the port for good; returns when the receive thread has ended.
    void shutdown();

private:
    intptr_t run() override;
    void delay() override;

    const Receiver receiver;
    VAK_Mutex udpMutex;
    std::unique_ptr<VAK_UdpSocket> udpSocket;
    bool isShutDown = false;

    std::atomic<std::uint32_t> ownPollCount{0};
    std::atomic<std::uint32_t> ownPollSeen{0};
};
