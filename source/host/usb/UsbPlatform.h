#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

// The results of USB operations, numbered as setSystemError expects them.
enum UsbResult : std::int32_t {
    UsbSuccess = 0,
    UsbNotFound = 2,
    UsbAccessDenied = 5, // no permission, or another program has the device
    UsbInvalidHandle = 6,
    UsbStalled = 31, // the device refuses the transfer; it and the wire are well
    UsbTimedOut = 121,
    UsbCancelled = 995,
    UsbPending = 997,
    UsbFailure = 1117, // the wire or the host failed: the device may have got the transfer or not
    UsbDisconnected = 1167
};

// A USB device that is plugged in. Its path names the model and the socket, so it is the same after a re-plug.
struct UsbDeviceInfo
{
    std::string path; // "USB#VID_6244&PID_0411#1-2.4"
    std::uint16_t vendorId = 0;
    std::uint16_t productId = 0;
    std::uint16_t revision = 0;
};

// The path of every back end.
std::string makeUsbPath(std::uint16_t vendorId, std::uint16_t productId, const std::string& socket);
// The socket in such a path. It stays the same when the hardware restarts as another product.
std::string socketOfUsbPath(const std::string& path);

// An opened device, which no other program has meanwhile. Time-outs are in milliseconds, 0 waits without limit; `moved`
// receives the bytes that went over. Any thread may submit and abort at any time; the caller sees to it that nobody
// closes while another operation is at work.
class UsbConnection
{
public:
    struct Request
    {
        bool fromDevice;
        std::uint8_t request;
        std::uint16_t value;
        std::uint16_t index;
    };
    // Called on a thread of the platform: pass the event on and return.
    using Done = std::function<void(std::int32_t result, std::uint32_t moved)>;

    virtual ~UsbConnection() = default;

    // Cancels what is pending and waits for its end: no memory of a transfer is used afterwards. Every further
    // request fails. The destructor does the same.
    virtual void close() = 0;

    // The texts of the device's descriptor, empty when it has none.
    virtual std::int32_t readProductName(std::u16string& text) = 0;
    virtual std::int32_t readSerialNumber(std::u16string& text) = 0;

    // A vendor request to the device.
    virtual std::int32_t control(const Request& request, void* data, std::uint32_t length, std::uint32_t& moved,
                                 std::uint32_t timeout) = 0;

    // Bit 7 of an endpoint's address set reads, clear writes.
    virtual bool hasBulkEndpoint(std::uint8_t endpoint) = 0;
    virtual std::int32_t bulk(std::uint8_t endpoint, void* data, std::uint32_t length, std::uint32_t& moved,
                              std::uint32_t timeout) = 0;
    // UsbPending when the transfer is on its way: then `done` is called exactly once, before `close` returns at the
    // latest. Written data is copied; a buffer that is read into must last until then.
    virtual std::int32_t submit(std::uint8_t endpoint, void* data, std::uint32_t length, std::uint32_t timeout,
                                Done done) = 0;
    // Ends the endpoint's pending transfers; they are reported as cancelled.
    virtual std::int32_t abort(std::uint8_t endpoint) = 0;

    // As if the device was unplugged and plugged in again; the connection is of no use afterwards.
    virtual std::int32_t reset() = 0;
};

// The host's USB. The program has one, made on first use; tests put a simulated one in its place.
class UsbPlatform
{
public:
    // Called on a thread of the platform: queue the event and return.
    class Watcher
    {
    public:
        virtual ~Watcher() = default;
        virtual void onUsbArrival(const UsbDeviceInfo& device) = 0;
        virtual void onUsbRemoval(const UsbDeviceInfo& device) = 0;
    };

    virtual ~UsbPlatform() = default;

    static UsbPlatform& instance();
    // For tests, before the buses are made; null brings back the host's own. The platform stays the caller's.
    static void setInstance(UsbPlatform* platform);

    // Every device that is plugged in, of any vendor.
    virtual std::int32_t list(std::vector<UsbDeviceInfo>& devices) = 0;
    virtual std::int32_t open(const std::string& path, std::unique_ptr<UsbConnection>& connection) = 0;

    // Reports devices that are plugged in or unplugged from now on.
    virtual std::int32_t addWatcher(Watcher& watcher) = 0;
    // Not called any more once this returns.
    virtual void removeWatcher(Watcher& watcher) = 0;
};
