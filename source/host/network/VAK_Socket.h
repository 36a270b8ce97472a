#pragma once

#include "runtime/VAK_Object.h"

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

class VAK_HostAddress;

// Base of the library's IPv4 sockets. Every operation returns false with the error recorded when it fails:
// VAK_InvalidSocket without an open handle, VAK_NetworkTimeOut when the time ran out. A socket belongs to one thread at
// a time, except that `close` from another thread ends whatever blocks on it. Times are those of the library's clock.
class VAK_Socket : public virtual VAK_Object
{
public:
    ~VAK_Socket() override;
    VAK_Socket(const VAK_Socket&) = delete;
    VAK_Socket& operator=(const VAK_Socket&) = delete;

    bool isValid() const { return getHandle() != nullptr; }
    // Makes the handle; true also when there is one.
    bool openClient();
    bool close();
    bool shutdown(bool receiving, bool sending);

    bool setBlocking();
    bool setNonBlocking();
    // For each receive and send; 0 waits without limit. Without a handle the time is kept for `receiveUntil` only.
    bool setTimeout(std::uint32_t milliseconds);
    bool setReceiveBufferSize(int bytes);
    bool setSendBufferSize(int bytes);
    int getReceiveBufferSize(bool* ok = nullptr) const;
    int getSendBufferSize(bool* ok = nullptr) const;

    // Waits until the socket is ready to read or to write, whichever is asked for.
    bool pool(int milliseconds, bool forReading, bool forWriting);

    // One receive: true with the count, 0 when the peer has closed.
    virtual bool receive(void* buffer, std::size_t maximum, std::size_t& received);
    // Appends byte after byte, at least one, until the data ends with the terminator. VAK_TimeOut when the time-out has
    // passed since the start, VAK_DisconnectedByPeer when the peer closes before.
    bool receiveUntil(const std::vector<std::uint8_t>& terminator, std::vector<std::uint8_t>& data);

    // Sends all of it, waiting at most 10.5 s for the socket to take the first byte. Nothing to send is
    // VAK_InvalidArgument.
    bool sendall(const void* data, std::size_t count, std::size_t* sent = nullptr);
    bool sendall(const std::string& text) { return sendall(text.data(), text.size()); }
    bool sendall(const std::vector<std::uint8_t>& bytes) { return sendall(bytes.data(), bytes.size()); }

protected:
    enum class Type { Stream, Datagram };

    // An open system socket. Whoever is inside a call of it holds a share, so that its number is not given to another
    // socket meanwhile; the last share closes it.
    class Handle
    {
    public:
        explicit Handle(int descriptor) : descriptor(descriptor) {}
        ~Handle();
        Handle(const Handle&) = delete;
        Handle& operator=(const Handle&) = delete;
        const int descriptor;
    };
    using HandlePointer = std::shared_ptr<Handle>;

    VAK_Socket(std::string className, Type type);

    HandlePointer getHandle() const;
    // Takes over a descriptor in place of the present handle.
    void setDescriptor(int descriptor);
    // The handle, or null with VAK_InvalidSocket recorded.
    HandlePointer requireHandle() const;
    // The handle, made when there is none; null with the message logged and the error recorded when that fails.
    HandlePointer requireOpen(const char* message);

    static bool setOption(const Handle& handle, int option, int value);
    static bool bindTo(const Handle& handle, const VAK_HostAddress& address, std::uint16_t port);

private:
    static bool waitReady(const Handle& handle, int milliseconds, bool forReading, bool forWriting, bool& ready);
    bool setBlockingMode(bool blocking);
    bool setBufferSize(int option, int bytes);
    int getBufferSize(int option, bool* ok) const;

    const Type type;
    mutable std::mutex handleMutex;
    HandlePointer handle;
    std::atomic<std::uint32_t> timeout{0};
};
