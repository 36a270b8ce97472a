/*
 * Keeps an IPv4 system socket in a shared handle and builds options, waiting, receiving and
 * sending on it. An operation takes its own share of the handle first and keeps it until it
 * returns, so another thread may replace or drop the handle meanwhile without the descriptor
 * number being reused under the call. Replacing shuts the old socket down, which wakes blocked
 * calls, and the last share closes it. Failures are recorded as the current error and reported as
 * false or null.
 */
#include "host/network/VAK_Socket.h"

#include "host/network/VAK_HostAddress.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <algorithm>
#include <cerrno>

#include <fcntl.h>
#include <poll.h>
#include <pthread.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

namespace {

// Returns false so that callers can end with `call == 0 || recordSystemError()`.
bool recordSystemError()
{
    setSystemError(-1);
    return false;
}

} // namespace

VAK_Socket::Handle::~Handle()
{
    // A thread may be killed wherever the system waits, but not out of a destructor.
    int state;
    pthread_setcancelstate(PTHREAD_CANCEL_DISABLE, &state);
    ::close(descriptor);
    pthread_setcancelstate(state, nullptr);
}

VAK_Socket::VAK_Socket(std::string className, Type type) : VAK_Object(std::move(className)), type(type) {}

// Goes through `setDescriptor` so that the socket is shut down even while another share of the
// handle is still held.
VAK_Socket::~VAK_Socket()
{
    setDescriptor(-1);
}

VAK_Socket::HandlePointer VAK_Socket::getHandle() const
{
    const std::lock_guard<std::mutex> locker(handleMutex);
    return handle;
}

// A negative descriptor leaves the socket without a handle. After the swap `next` holds the former
// handle, so the shutdown, and the close if this was the last share, happen outside the lock.
void VAK_Socket::setDescriptor(int descriptor)
{
    HandlePointer next = descriptor < 0 ? nullptr : std::make_shared<Handle>(descriptor);
    {
        const std::lock_guard<std::mutex> locker(handleMutex);
        handle.swap(next);
    }
    // Closing alone leaves a thread asleep in its receive. On a socket without a peer this fails and wakes it all the
    // same.
    if (next) ::shutdown(next->descriptor, SHUT_RDWR);
}

VAK_Socket::HandlePointer VAK_Socket::requireHandle() const
{
    HandlePointer open = getHandle();
    if (!open) createError(VAK_InvalidSocket);
    return open;
}

VAK_Socket::HandlePointer VAK_Socket::requireOpen(const char* message)
{
    // An existing handle is returned as it is, with the options and mode it already has.
    if (HandlePointer open = getHandle()) return open;
    // SOCK_CLOEXEC keeps the descriptor from leaking into programs that this process starts.
    const int descriptor = ::socket(AF_INET, (type == Type::Stream ? SOCK_STREAM : SOCK_DGRAM) | SOCK_CLOEXEC, 0);
    if (descriptor < 0) {
        recordSystemError();
        logError(message);
        return nullptr;
    }
    setDescriptor(descriptor);
    return getHandle();
}

bool VAK_Socket::openClient()
{
    return requireOpen("[VAK_Socket::openClient]socket creation error") != nullptr;
}

bool VAK_Socket::close()
{
    if (!requireHandle()) return false;
    setDescriptor(-1);
    return true;
}

bool VAK_Socket::shutdown(bool receiving, bool sending)
{
    const HandlePointer open = requireHandle();
    if (!open) return false;
    // Asking for neither direction is a success, but still needs an open handle.
    if (!receiving && !sending) return true;
    const int direction = receiving && sending ? SHUT_RDWR : receiving ? SHUT_RD : SHUT_WR;
    return ::shutdown(open->descriptor, direction) == 0 || recordSystemError();
}

bool VAK_Socket::setBlockingMode(bool blocking)
{
    const HandlePointer open = requireHandle();
    if (!open) return false;
    const int flags = fcntl(open->descriptor, F_GETFL);
    // Starts from the present flags so that the others survive. If reading them failed, `flags` is
    // -1 and the value computed here is not used, since the condition below stops before F_SETFL.
    const int wanted = blocking ? flags & ~O_NONBLOCK : flags | O_NONBLOCK;
    return (flags >= 0 && fcntl(open->descriptor, F_SETFL, wanted) == 0) || recordSystemError();
}

bool VAK_Socket::setBlocking()
{
    return setBlockingMode(true);
}

bool VAK_Socket::setNonBlocking()
{
    return setBlockingMode(false);
}

bool VAK_Socket::setTimeout(std::uint32_t milliseconds)
{
    if (const HandlePointer open = getHandle()) {
        // The system wants whole seconds and a remainder below one million microseconds:
        // 2,500,000,000 ns become 2,500,000 µs, then 2 s and 500,000 µs.
        const std::int64_t microseconds = realNanoseconds(milliseconds) / 1000;
        timeval time{};
        time.tv_sec = microseconds / 1000000;
        time.tv_usec = microseconds % 1000000;
        for (const int option : {SO_RCVTIMEO, SO_SNDTIMEO})
            if (setsockopt(open->descriptor, SOL_SOCKET, option, &time, sizeof time) != 0) return recordSystemError();
    }
    // Reached only when both options were accepted or there is no handle; on failure
    // `receiveUntil` goes on with the former time.
    timeout = milliseconds;
    return true;
}

bool VAK_Socket::setOption(const Handle& handle, int option, int value)
{
    return setsockopt(handle.descriptor, SOL_SOCKET, option, &value, sizeof value) == 0 || recordSystemError();
}

bool VAK_Socket::setBufferSize(int option, int bytes)
{
    const HandlePointer open = requireHandle();
    return open && setOption(*open, option, bytes);
}

bool VAK_Socket::setReceiveBufferSize(int bytes)
{
    return setBufferSize(SO_RCVBUF, bytes);
}

bool VAK_Socket::setSendBufferSize(int bytes)
{
    return setBufferSize(SO_SNDBUF, bytes);
}

int VAK_Socket::getBufferSize(int option, bool* ok) const
{
    int bytes = 0;
    socklen_t size = sizeof bytes;
    const HandlePointer open = requireHandle();
    const bool read =
        open && (getsockopt(open->descriptor, SOL_SOCKET, option, &bytes, &size) == 0 || recordSystemError());
    // Tells a failed query from a reported size, as the returned 0 alone would not.
    if (ok) *ok = read;
    return read ? bytes : 0;
}

int VAK_Socket::getReceiveBufferSize(bool* ok) const
{
    return getBufferSize(SO_RCVBUF, ok);
}

int VAK_Socket::getSendBufferSize(bool* ok) const
{
    return getBufferSize(SO_SNDBUF, ok);
}

bool VAK_Socket::bindTo(const Handle& handle, const VAK_HostAddress& address, std::uint16_t port)
{
    // Works on a copy because the address object carries port 0; the port goes in network byte
    // order.
    sockaddr_in local = address.sockAddr();
    local.sin_port = htons(port);
    return ::bind(handle.descriptor, reinterpret_cast<const sockaddr*>(&local), sizeof local) == 0 ||
           recordSystemError();
}

// False when the wait itself fails.
bool VAK_Socket::waitReady(const Handle& handle, int milliseconds, bool forReading, bool forWriting, bool& ready)
{
    pollfd wanted{};
    wanted.fd = handle.descriptor;
    wanted.events = static_cast<short>((forReading ? POLLIN : 0) | (forWriting ? POLLOUT : 0));
    const VAK_ElapsedTimer sinceStart;
    int result;
    // A signal may end the wait early, so it is repeated with the time that is left: of 1000 ms,
    // 700 remain after an interruption at 300. Negative remainders become 0, so a spent or
    // negative time means one immediate check and not an endless wait.
    do {
        const int left = milliseconds - static_cast<int>(sinceStart.elapsedMilliseconds());
        const std::int64_t nanoseconds = realNanoseconds(std::max(left, 0));
        const timespec time{nanoseconds / 1000000000, nanoseconds % 1000000000};
        result = ::ppoll(&wanted, 1, &time, nullptr);
    } while (result < 0 && errno == EINTR);
    // Errors and hang-ups make the descriptor ready too, even when not asked for, so ready does
    // not promise that the next call succeeds.
    ready = result > 0;
    return result >= 0 || recordSystemError();
}

bool VAK_Socket::pool(int milliseconds, bool forReading, bool forWriting)
{
    const HandlePointer open = requireHandle();
    if (!open) return false;
    bool ready = false;
    if (!waitReady(*open, milliseconds, forReading, forWriting, ready)) {
        logError("[VAK_TcpServer::pool]select");
        return false;
    }
    // A time that ran out is a failure here, whereas `waitReady` counts it as a wait that worked.
    if (!ready) createError(VAK_NetworkTimeOut);
    return ready;
}

bool VAK_Socket::receive(void* buffer, std::size_t maximum, std::size_t& received)
{
    // Set before anything can fail, so that callers such as `receiveSome` may use the count after
    // a failure as well.
    received = 0;
    const HandlePointer open = requireHandle();
    if (!open) return false;
    const ssize_t count = ::recv(open->descriptor, buffer, maximum, 0);
    if (count < 0) return recordSystemError();
    received = static_cast<std::size_t>(count);
    return true;
}

bool VAK_Socket::receiveUntil(const std::vector<std::uint8_t>& terminator, std::vector<std::uint8_t>& data)
{
    // Reads single bytes so that nothing behind the terminator is taken from the stream. The time
    // is checked only between bytes; a receive in progress is limited by the socket's own
    // time-out.
    const VAK_ElapsedTimer sinceStart;
    do {
        if (timeout != 0 && sinceStart.elapsedMilliseconds() > timeout) {
            createError(VAK_TimeOut);
            return false;
        }
        std::uint8_t byte;
        std::size_t received;
        if (!receive(&byte, 1, received)) {
            // Gives both ways of running out of time the same error, VAK_TimeOut.
            if (timeout != 0 && lastError() == VAK_NetworkTimeOut) createError(VAK_TimeOut);
            return false;
        }
        if (received == 0) {
            createError(VAK_DisconnectedByPeer);
            return false;
        }
        // Bytes already in the vector take part in the match: with terminator 13, 10 and data
        // ending in 13, a received 10 ends the loop. The size test below keeps the backward
        // comparison inside the data.
        data.push_back(byte);
    } while (data.size() < terminator.size() || !std::equal(terminator.rbegin(), terminator.rend(), data.rbegin()));
    return true;
}

bool VAK_Socket::sendall(const void* data, std::size_t count, std::size_t* sent)
{
    constexpr int kReadyTime = 10500;
    if (sent) *sent = 0;
    const HandlePointer open = requireHandle();
    if (!open) return false;
    if (count == 0) {
        logError("[VAK_Socket::sendall]No Data to send - buffer is empty");
        createError(VAK_InvalidArgument);
        return false;
    }
    bool ready = false;
    // This wait covers only the start of the sending; the later steps in the loop depend on the
    // socket's mode and its send time-out.
    if (!waitReady(*open, kReadyTime, false, true, ready)) {
        logError("[VAK_Socket::sendall]select");
        return false;
    }
    if (!ready) {
        logError("[VAK_Socket::sendall]Timeout occurred!  Not ready to send data after 10.5 seconds.");
        createError(VAK_NetworkTimeOut);
        return false;
    }
    std::size_t done = 0;
    // The system may take less than it is offered. If it takes 3000 of 5000 bytes, the next step
    // offers 2000 from offset 3000.
    while (done < count) {
        // A peer that has gone must give an error, not a SIGPIPE that ends the program.
        const ssize_t step =
            ::send(open->descriptor, static_cast<const char*>(data) + done, count - done, MSG_NOSIGNAL);
        if (step < 0) {
            recordSystemError();
            logError("[VAK_Socket::sendall]Error send");
            break;
        }
        done += static_cast<std::size_t>(step);
    }
    // Set after a failure too, so that the caller learns how much the system had already taken.
    if (sent) *sent = done;
    return done == count;
}
