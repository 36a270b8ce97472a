/*
 * Opens TCP connections, with or without a time limit, and receives on them in a way that turns
 * the peer's closing into an error. A failed connect drops the handle, so the next attempt starts
 * with a fresh socket and needs its options set again.
 */
#include "host/network/VAK_TcpSocket.h"

#include "host/network/VAK_HostAddress.h"
#include "runtime/VAK_Error.h"

#include <cerrno>

#include <netinet/tcp.h>
#include <sys/socket.h>

namespace {

constexpr const char* kCreationError = "[VAK_Socket::connectToHost]socket creation error";

// Reports failure through errno, which the callers must look at before another system call changes
// it.
bool startConnecting(int descriptor, const VAK_HostAddress& address, std::uint16_t port)
{
    // Connecting to no address at all succeeds for the system: it takes back an earlier connection.
    if (!address.isIPv4()) {
        errno = EAFNOSUPPORT;
        return false;
    }
    sockaddr_in peer = address.sockAddr();
    peer.sin_port = htons(port);
    return ::connect(descriptor, reinterpret_cast<const sockaddr*>(&peer), sizeof peer) == 0;
}

} // namespace

VAK_TcpSocket::VAK_TcpSocket() : VAK_Object("VAK_TcpSocket"), VAK_Socket("VAK_TcpSocket", Type::Stream) {}

bool VAK_TcpSocket::connectToHost(const VAK_HostAddress& address, std::uint16_t port, int milliseconds)
{
    const HandlePointer open = requireOpen(kCreationError);
    if (!open) return false;

    // In non-blocking mode the connect returns at once with EINPROGRESS, `pool` waits for the
    // outcome, and blocking mode is restored at the end. The failures inside record their own
    // errors, so the code after the lambda only has to drop the handle.
    const auto connectInTime = [&] {
        if (!setNonBlocking()) return false;
        if (!startConnecting(open->descriptor, address, port)) {
            if (errno != EINPROGRESS) {
                setSystemError(-1);
                return false;
            }
            if (!pool(milliseconds, true, true)) return false;
            // A refused connection counts as ready too: only this tells the two apart.
            int error = 0;
            socklen_t size = sizeof error;
            getsockopt(open->descriptor, SOL_SOCKET, SO_ERROR, &error, &size);
            if (error != 0) {
                // The code comes from SO_ERROR and not from errno, so it is converted explicitly.
                setSystemError(systemErrorOfErrno(error));
                return false;
            }
        }
        return setBlocking(); // fails when another thread has closed the socket meanwhile
    };
    if (connectInTime()) return true;
    setDescriptor(-1); // half connected, it would be of no use to a second try
    return false;
}

// Blocks in the connect itself for as long as the system keeps trying.
bool VAK_TcpSocket::connectToHost(const VAK_HostAddress& address, std::uint16_t port)
{
    const HandlePointer open = requireOpen(kCreationError);
    if (!open) return false;
    if (startConnecting(open->descriptor, address, port)) return true;
    setSystemError(-1);
    logError("[VAK_Socket::connectToHost]connection error");
    setDescriptor(-1);
    return false;
}

bool VAK_TcpSocket::setNoDelay()
{
    return setTcpOption(TCP_NODELAY, 1);
}

// Limits how long sent data may stay unacknowledged before the system gives the connection up.
bool VAK_TcpSocket::setDeliveryTimeout(std::uint32_t milliseconds)
{
    return setTcpOption(TCP_USER_TIMEOUT, static_cast<int>(milliseconds));
}

bool VAK_TcpSocket::setTcpOption(int option, int value)
{
    const HandlePointer open = requireHandle();
    if (!open) return false;
    if (setsockopt(open->descriptor, IPPROTO_TCP, option, &value, sizeof value) == 0) return true;
    setSystemError(-1);
    return false;
}

bool VAK_TcpSocket::receiveAll(void* buffer, std::size_t count)
{
    // Each round asks only for the rest: of 10 bytes, after 4 have come, 6 are read to offset 4. A
    // count of 0 succeeds without touching the socket. After a failure the bytes already read
    // remain in the buffer, but their number is not reported.
    for (std::size_t done = 0, received = 0; done < count; done += received)
        if (!receiveFromOpenPeer(static_cast<char*>(buffer) + done, count - done, received)) return false;
    return true;
}

bool VAK_TcpSocket::receiveSome(std::vector<std::uint8_t>& data, std::size_t maximum)
{
    const std::size_t before = data.size();
    std::size_t received = 0;
    // Makes room for the maximum and cuts back to what came: 3 bytes with a maximum of 100 grow to
    // 103, and 20 received leave 23. After a failure the count is 0, which restores the former
    // size.
    data.resize(before + maximum);
    const bool succeeded = receiveFromOpenPeer(data.data() + before, maximum, received);
    data.resize(before + received);
    return succeeded;
}

// The maximum must be above 0, since a receive of 0 bytes is taken as the peer's closing.
bool VAK_TcpSocket::receiveFromOpenPeer(void* buffer, std::size_t maximum, std::size_t& received)
{
    if (!receive(buffer, maximum, received)) return false;
    if (received > 0) return true;
    logError("[VAK_TcpSocket::receiveAll] recv return 0,  means the peer has closed its half side of the connection");
    createError(VAK_DisconnectedByPeer);
    return false;
}
