#include "host/network/VAK_UdpSocket.h"

#include "host/VAK_Delayer.h"
#include "host/network/VAK_Network.h"
#include "runtime/VAK_Error.h"

#include <cerrno>

#include <sys/socket.h>

namespace {

// 0, or the errno of the failure.
int sendDatagram(int descriptor, const void* data, std::size_t count, const VAK_HostAddress& address,
                 std::uint16_t port)
{
    if (!address.isIPv4()) return EAFNOSUPPORT; // the system would take it for this machine
    sockaddr_in receiver = address.sockAddr();
    receiver.sin_port = htons(port);
    const ssize_t sent =
        ::sendto(descriptor, data, count, MSG_NOSIGNAL, reinterpret_cast<const sockaddr*>(&receiver), sizeof receiver);
    return sent < 0 ? errno : 0;
}

bool recordUnlessSent(int error)
{
    if (error != 0) setSystemError(systemErrorOfErrno(error));
    return error == 0;
}

} // namespace

VAK_UdpSocket::VAK_UdpSocket() : VAK_Object("VAK_UdpSocket"), VAK_Socket("VAK_UdpSocket", Type::Datagram) {}

VAK_UdpSocket::~VAK_UdpSocket()
{
    // Ends an exchange that is under way, and lets its thread leave.
    setDescriptor(-1);
    VAK_MutexLocker locker(this);
}

bool VAK_UdpSocket::bind(std::uint16_t port, const VAK_HostAddress& address, bool reuseAddress)
{
    if (!address.isIPv4()) {
        createError(VAK_InternalNetworkError);
        return false;
    }
    const HandlePointer open = requireOpen("[VAK_UdpSocket::bind]socket creation error");
    if (!open) return false;
    if (reuseAddress && !setOption(*open, SO_REUSEADDR, 1)) {
        logError("[erro][VAK_UdpSocket::bind]reuseaddr error");
        return false;
    }
    if (!bindTo(*open, address, port)) {
        logError("[VAK_UdpSocket::bind]socket bind error");
        return false;
    }
    return true;
}

bool VAK_UdpSocket::bind(std::uint16_t port, bool reuseAddress)
{
    return bind(port, VAK_HostAddress(std::uint32_t{INADDR_ANY}), reuseAddress);
}

bool VAK_UdpSocket::bindForSending(std::uint16_t port)
{
    // Nothing is sent to this reserved group. Bound to a group, a socket still sends from the adapter's address.
    return bind(port, VAK_HostAddress(std::uint32_t{INADDR_UNSPEC_GROUP}), true);
}

bool VAK_UdpSocket::enableBroadcast()
{
    const HandlePointer open = requireHandle();
    return open && setOption(*open, SO_BROADCAST, 1);
}

bool VAK_UdpSocket::sendTo(const void* data, std::size_t count, const VAK_HostAddress& address, std::uint16_t port)
{
    const HandlePointer open = requireHandle();
    return open && recordUnlessSent(sendDatagram(open->descriptor, data, count, address, port));
}

bool VAK_UdpSocket::broadcast(const void* data, std::size_t count, std::uint16_t port, VAK_Delayer* delayer)
{
    const HandlePointer open = requireHandle();
    if (!open) return false;
    std::vector<VAK_HostAddress> addresses{VAK_HostAddress::broadcastAddress()};
    for (const VAK_Network& network : VAK_Network::getCachedLocalNetWorks())
        if (network.getAddress().isIPv4()) addresses.push_back(network.broadcastAddress());

    // One failure must not stop the others: an adapter may be down, and without a default route, the usual state of a
    // network of lights alone, the system knows no way to 255.255.255.255.
    bool sent = false;
    int error = 0;
    for (const VAK_HostAddress& address : addresses) {
        error = sendDatagram(open->descriptor, data, count, address, port);
        if (error != 0) continue;
        sent = true;
        if (delayer) delayer->delay();
    }
    return sent || recordUnlessSent(error);
}

bool VAK_UdpSocket::broadcast(const std::vector<std::uint8_t>& bytes, std::uint16_t port)
{
    return broadcast(bytes.data(), bytes.size(), port);
}

bool VAK_UdpSocket::receiveFrom(std::vector<std::uint8_t>& data, VAK_HostAddress& sender)
{
    data.clear();
    const HandlePointer open = requireHandle();
    if (!open) return false;

    std::uint8_t buffer[kMaximumDatagram];
    sockaddr_in from{};
    socklen_t fromSize = sizeof from;
    // MSG_TRUNC returns the datagram's true length, so that one cut short does not pass for a whole one.
    const ssize_t length =
        ::recvfrom(open->descriptor, buffer, sizeof buffer, MSG_TRUNC, reinterpret_cast<sockaddr*>(&from), &fromSize);
    if (length < 0) {
        setSystemError(-1);
        return false;
    }
    if (fromSize == 0) { // no datagram but the end of the socket, closed by another thread
        createError(VAK_InvalidSocket);
        return false;
    }
    if (static_cast<std::size_t>(length) > sizeof buffer) {
        createError(VAK_UnknownError);
        return false;
    }
    data.assign(buffer, buffer + length);
    sender.setSockAddr(from);
    return true;
}

VAK_HostAddress VAK_UdpSocket::getSenderAddressFor(const VAK_HostAddress& host)
{
    constexpr std::uint16_t kAnyPort = 9;
    VAK_UdpSocket socket;
    if (!host.isIPv4() || !socket.openClient()) return {};
    const int descriptor = socket.getHandle()->descriptor;
    sockaddr_in address = host.sockAddr();
    address.sin_port = htons(kAnyPort);
    auto* systemAddress = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    // Connecting a datagram socket sends nothing; the system only chooses the way.
    if (::connect(descriptor, systemAddress, size) != 0 || ::getsockname(descriptor, systemAddress, &size) != 0)
        return {};
    VAK_HostAddress sender;
    sender.setSockAddr(address);
    return sender;
}
