#include "KorDevices/KorNet/session/KorNetSession.h"

#include "KorDevices/KorNet/protocol/KorNetTimes.h"
#include "host/network/VAK_TcpSocket.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

namespace {

// An interface that sends more than this unasked is not listened to any longer.
constexpr std::size_t kMostUnread = 64 * 1024;

} // namespace

KorNetSession::KorNetSession(std::unique_ptr<VAK_TcpSocket> link) : socket(std::move(link))
{
    socket->setBlocking();
    socket->setTimeout(KorNet::kTryTime);
    socket->setNoDelay();
    socket->setDeliveryTimeout(KorNet::kDeliveryTime);
}

KorNetSession::~KorNetSession() = default;

bool KorNetSession::send(KorNet::Bytes record, std::size_t size)
{
    return dropUnread() && sendAgain(std::move(record), size);
}

bool KorNetSession::sendAgain(KorNet::Bytes record, std::size_t size)
{
    record.resize(size);
    return socket->sendall(record);
}

bool KorNetSession::receive(KorNet::Bytes& answer, std::size_t length, int milliseconds)
{
    missedLength = length;
    // Timed as a whole: an interface that sends a byte now and then must not hold the caller.
    const VAK_ElapsedTimer timer;
    while (received.size() < length) {
        const int left = milliseconds - static_cast<int>(timer.elapsedMilliseconds());
        if (!socket->pool(left, true, false) || !socket->receiveSome(received, length - received.size())) return false;
    }
    missedLength = 0;
    answer.swap(received);
    received.clear();
    return true;
}

bool KorNetSession::dropUnread()
{
    while (received.size() < kMostUnread && socket->pool(0, true, false))
        if (!socket->receiveSome(received, kMostUnread)) return false;

    // The rest of a late answer would be taken for the beginning of the next one.
    if (missedLength != 0 && received.size() % missedLength != 0) {
        KorNet::Bytes late;
        received.resize(received.size() % missedLength);
        if (!receive(late, missedLength, KorNet::kTryTime) && !isTimeOut(lastError())) return false;
    }
    missedLength = 0;
    received.clear();
    return true;
}

bool KorNetSession::isTimeOut(int error)
{
    return error == VAK_NetworkTimeOut || error == VAK_TryAgain || error == VAK_Interrupted;
}
