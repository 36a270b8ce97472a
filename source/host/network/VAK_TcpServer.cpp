/*
 * Turns the base socket into a listening one and hands out its connections. `listen` must succeed
 * before `accept` can: it makes the handle, then sets address reuse, binds and listens, in that
 * order, because reuse has an effect only if set before the bind.
 */
#include "host/network/VAK_TcpServer.h"

#include "host/network/VAK_HostAddress.h"
#include "host/network/VAK_TcpSocket.h"
#include "runtime/VAK_Error.h"

#include <sys/socket.h>
#include <unistd.h>

// VAK_Object is a virtual base, so the most derived class has to initialise it itself.
VAK_TcpServer::VAK_TcpServer() : VAK_Object("VAK_TcpServer"), VAK_Socket("VAK_TcpServer", Type::Stream) {}

bool VAK_TcpServer::listen(std::uint16_t port, int backlog)
{
    const HandlePointer open = requireOpen("[VAK_TcpServer::listen]socket creation error");
    if (!open) return false;
    // Lets the program listen again right after a restart, while old connections die away; the port stays its own.
    if (!setOption(*open, SO_REUSEADDR, 1)) {
        logError("[erro][VAK_TcpServer::listen]reuseaddr error");
        return false;
    }
    if (!bindTo(*open, VAK_HostAddress(std::uint32_t{INADDR_ANY}), port)) {
        logError("[erro][VAK_TcpServer::listen]bind error");
        return false;
    }
    if (::listen(open->descriptor, backlog) == 0) return true;
    setSystemError(-1);
    return false;
}

bool VAK_TcpServer::accept(VAK_TcpSocket* socket, VAK_HostAddress* peer)
{
    const HandlePointer open = requireHandle();
    if (!open) return false;
    sockaddr_in from{};
    socklen_t size = sizeof from;
    const int connection = ::accept4(open->descriptor, reinterpret_cast<sockaddr*>(&from), &size, SOCK_CLOEXEC);
    if (connection < 0) {
        setSystemError(-1);
        return false;
    }
    // The socket takes ownership of the descriptor; a connection it held before is shut down.
    if (socket)
        socket->setDescriptor(connection);
    else
        ::close(connection);
    if (peer) peer->setSockAddr(from);
    return true;
}
