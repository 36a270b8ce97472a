/*
 * Opens the shared UDP socket on first use, sends polls and datagrams through it, and receives on
 * a thread of its own. The first send starts that thread, which passes datagrams to the receiver
 * and counts the host's own polls as they come back. The count paces the broadcasts, so sending
 * depends on the receive loop running.
 */
#include "KorDevices/KorNet/bus/KorNetPort.h"

#include "host/network/VAK_Network.h"
#include "host/network/VAK_UdpSocket.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

namespace {

constexpr int kBufferSize = 0x28000;
constexpr int kPollPasses = 3;
constexpr int kOwnPollTime = 100;
constexpr int kOwnPollPause = 10;

// 20 to 43 ms, so that hosts that start together don't stay in step.
int pauseAfterPass()
{
    return static_cast<int>(currentMicroseconds() % 24) + 20;
}

} // namespace

KorNetPort::KorNetPort(Receiver receiver)
    : VAK_Object("VAK_KorNetBus"), VAK_Thread("VAK_KorNetBus"), receiver(std::move(receiver))
{
}

KorNetPort::~KorNetPort()
{
    shutdown();
}

VAK_UdpSocket* KorNetPort::getUdpSocket()
{
    VAK_MutexLocker locker(udpMutex);
    if (isShutDown) {
        createError(VAK_InvalidSocket);
        return nullptr;
    }
    if (udpSocket) return udpSocket.get();

    auto socket = std::make_unique<VAK_UdpSocket>();
    // On failure nothing is kept, so the next call tries to open the port again.
    if (!socket->bind(KorNet::kPort, true) || !socket->enableBroadcast()) return nullptr;
    socket->setReceiveBufferSize(kBufferSize);
    socket->setSendBufferSize(kBufferSize);
    udpSocket = std::move(socket);
    // Started only once the member is set, because the thread uses it without the mutex. Without a
    // receive thread the socket is given up and the caller gets null.
    if (!start()) udpSocket.reset();
    return udpSocket.get();
}

bool KorNetPort::sendTo(const KorNet::Bytes& datagram, const VAK_HostAddress& address)
{
    VAK_UdpSocket* socket = getUdpSocket();
    return socket && socket->sendTo(datagram.data(), datagram.size(), address, KorNet::kPort);
}

bool KorNetPort::broadcastPoll()
{
    VAK_UdpSocket* socket = getUdpSocket();
    if (!socket) return false;
    // An adapter gets its address when its cable is plugged in, which may be long after the start.
    VAK_Network::getCachedLocalNetWorks(true);

    bool sent = true;
    for (int pass = 0; pass < kPollPasses && !isStopRequested(); ++pass) {
        for (const KorNet::Family family : KorNet::kFamilies) {
            const KorNet::Bytes poll = KorNet::makePoll(family);
            if (socket->broadcast(poll.data(), poll.size(), KorNet::kPort, this)) continue;
            // A failed poll ends this pass only; later passes still go out, but the result stays
            // false.
            sent = false;
            break;
        }
        sleep(pauseAfterPass());
    }
    return sent;
}

void KorNetPort::shutdown()
{
    // Comes before the close, so that the receive loop takes the error from the closed socket as
    // expected and doesn't log it.
    requestStop();
    {
        VAK_MutexLocker locker(udpMutex);
        isShutDown = true;
        if (udpSocket && udpSocket->isValid()) udpSocket->close();
    }
    // Waits with the mutex released: a receiver that sends from the receive thread needs it in
    // getUdpSocket.
    wait();
}

intptr_t KorNetPort::run()
{
    KorNet::Bytes datagram;
    VAK_HostAddress sender;
    while (udpSocket->isValid()) {
        if (udpSocket->receiveFrom(datagram, sender)) {
            const std::optional<KorNet::Family> family = KorNet::familyOf(datagram);
            if (!family) continue;
            // Polls don't reach the receiver. Those from this host are counted for delay; those
            // from other hosts are dropped.
            if (!KorNet::isRecord(datagram, *family, KorNet::Command::Poll))
                receiver(datagram, sender);
            else if (sender.isLocalAddress())
                ++ownPollCount;
            continue;
        }
        const int error = lastError();
        const bool expected = isStopRequested() || error == VAK_NetworkTimeOut || error == VAK_Interrupted ||
                              error == VAK_OperationNotPermitted;
        if (!expected) logError("[VAK_KorNetBus::run] Error " + std::to_string(error));
    }
    return 0;
}

// Paces a broadcast, since the interfaces have little room for datagrams: the next poll goes out when this one has come
// back to the port.
void KorNetPort::delay()
{
    const VAK_ElapsedTimer timer;
    // Gives up after 100 ms, so a poll that got lost can't block the broadcast. With both counters
    // at 5, the returning poll makes the count 6 and the wait ends at the next 10 ms step.
    while (ownPollCount == ownPollSeen && timer.elapsedMilliseconds() < kOwnPollTime && !isStopRequested())
        sleep(kOwnPollPause);
    ownPollSeen = ownPollCount.load();
}
