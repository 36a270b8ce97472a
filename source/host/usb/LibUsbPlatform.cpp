#include "host/usb/LibUsbPlatform.h"

#include <libusb.h>

#include <algorithm>
#include <condition_variable>
#include <cstring>
#include <list>
#include <set>

namespace {

constexpr std::uint8_t kDirectionBit = LIBUSB_ENDPOINT_IN;
constexpr std::uint16_t kEnglish = 0x0409;
// Milliseconds. Working hardware replies at once, and hanging hardware must not delay a search.
constexpr std::uint32_t kDescriptorTimeOut = 100;
constexpr int kInterface = 0; // the maker's devices have one

std::int32_t resultOf(int error)
{
    switch (error) {
    case LIBUSB_SUCCESS:
        return UsbSuccess;
    case LIBUSB_ERROR_TIMEOUT:
        return UsbTimedOut;
    case LIBUSB_ERROR_NO_DEVICE:
        return UsbDisconnected;
    case LIBUSB_ERROR_ACCESS:
    case LIBUSB_ERROR_BUSY:
        return UsbAccessDenied;
    case LIBUSB_ERROR_NOT_FOUND:
        return UsbNotFound;
    case LIBUSB_ERROR_INTERRUPTED:
        return UsbCancelled;
    case LIBUSB_ERROR_PIPE:
        return UsbStalled;
    default:
        return UsbFailure;
    }
}

std::int32_t resultOf(libusb_transfer_status status)
{
    switch (status) {
    case LIBUSB_TRANSFER_COMPLETED:
        return UsbSuccess;
    case LIBUSB_TRANSFER_TIMED_OUT:
        return UsbTimedOut;
    case LIBUSB_TRANSFER_CANCELLED:
        return UsbCancelled;
    case LIBUSB_TRANSFER_NO_DEVICE:
        return UsbDisconnected;
    case LIBUSB_TRANSFER_STALL:
        return UsbStalled;
    default:
        return UsbFailure;
    }
}

// The bus, then the ports of the hubs down to the device: "1-2.4".
std::string socketOf(libusb_device* device)
{
    std::string socket = std::to_string(libusb_get_bus_number(device));
    std::uint8_t ports[7]; // no deeper by the standard
    const int depth = libusb_get_port_numbers(device, ports, sizeof ports);
    for (int i = 0; i < depth; ++i)
        socket += (i == 0 ? "-" : ".") + std::to_string(ports[i]);
    return socket;
}

UsbDeviceInfo describe(libusb_device* device)
{
    libusb_device_descriptor descriptor{};
    libusb_get_device_descriptor(device, &descriptor);
    return {makeUsbPath(descriptor.idVendor, descriptor.idProduct, socketOf(device)), descriptor.idVendor,
            descriptor.idProduct, descriptor.bcdDevice};
}

// The devices plugged in at this moment.
class DeviceList
{
public:
    explicit DeviceList(libusb_context* context) : count(libusb_get_device_list(context, &devices)) {}
    ~DeviceList()
    {
        if (count >= 0) libusb_free_device_list(devices, 1);
    }
    DeviceList(const DeviceList&) = delete;
    DeviceList& operator=(const DeviceList&) = delete;

    int error() const { return count < 0 ? static_cast<int>(count) : LIBUSB_SUCCESS; }
    libusb_device** begin() const { return devices; }
    libusb_device** end() const { return devices + std::max<ssize_t>(count, 0); }

private:
    libusb_device** devices = nullptr;
    const ssize_t count;
};

class LibUsbConnection : public UsbConnection
{
public:
    explicit LibUsbConnection(libusb_device_handle* handle) : handle(handle) {}
    ~LibUsbConnection() override { LibUsbConnection::close(); }

    void close() override
    {
        {
            std::unique_lock<std::mutex> lock(mutex);
            if (closed) return;
            closed = true;
            for (const Transfer& transfer : transfers)
                if (transfer.pending) libusb_cancel_transfer(transfer.data);
            allDone.wait(lock, [this] { return pendingCount == 0; });
            for (const std::uint8_t endpoint : stalledEndpoints)
                libusb_clear_halt(handle, endpoint);
        }
        libusb_release_interface(handle, kInterface);
        libusb_close(handle);
    }

    std::int32_t readProductName(std::u16string& text) override
    {
        return readText(&libusb_device_descriptor::iProduct, text);
    }

    std::int32_t readSerialNumber(std::u16string& text) override
    {
        return readText(&libusb_device_descriptor::iSerialNumber, text);
    }

    std::int32_t control(const Request& request, void* data, std::uint32_t length, std::uint32_t& moved,
                         std::uint32_t timeout) override
    {
        moved = 0;
        if (closed) return UsbInvalidHandle;
        if (length > UINT16_MAX) return UsbFailure; // does not fit the wire's own count
        const std::uint8_t type = LIBUSB_REQUEST_TYPE_VENDOR | LIBUSB_RECIPIENT_DEVICE |
                                  (request.fromDevice ? LIBUSB_ENDPOINT_IN : LIBUSB_ENDPOINT_OUT);
        const int result = libusb_control_transfer(handle, type, request.request, request.value, request.index,
                                                   static_cast<unsigned char*>(data), length, timeout);
        if (result < 0) return resultOf(result);
        moved = result;
        return UsbSuccess;
    }

    bool hasBulkEndpoint(std::uint8_t endpoint) override
    {
        libusb_config_descriptor* configuration = nullptr;
        if (closed || libusb_get_active_config_descriptor(libusb_get_device(handle), &configuration) != LIBUSB_SUCCESS)
            return false;
        bool found = false;
        for (int i = 0; i < configuration->bNumInterfaces; ++i) {
            const libusb_interface& interface = configuration->interface[i];
            for (int j = 0; j < interface.num_altsetting; ++j) {
                const libusb_endpoint_descriptor* endpoints = interface.altsetting[j].endpoint;
                found |= std::any_of(endpoints, endpoints + interface.altsetting[j].bNumEndpoints,
                                     [endpoint](const libusb_endpoint_descriptor& descriptor) {
                                         return descriptor.bEndpointAddress == endpoint &&
                                                (descriptor.bmAttributes & LIBUSB_TRANSFER_TYPE_MASK) ==
                                                    LIBUSB_TRANSFER_TYPE_BULK;
                                     });
            }
        }
        libusb_free_config_descriptor(configuration);
        return found;
    }

    std::int32_t bulk(std::uint8_t endpoint, void* data, std::uint32_t length, std::uint32_t& moved,
                      std::uint32_t timeout) override
    {
        moved = 0;
        if (closed) return UsbInvalidHandle;
        int count = 0;
        const int result =
            libusb_bulk_transfer(handle, endpoint, static_cast<unsigned char*>(data), length, &count, timeout);
        moved = count;
        if (result == LIBUSB_ERROR_PIPE) {
            std::lock_guard<std::mutex> guard(mutex);
            stalledEndpoints.insert(endpoint);
        }
        return resultOf(result);
    }

    std::int32_t submit(std::uint8_t endpoint, void* data, std::uint32_t length, std::uint32_t timeout,
                        Done done) override
    {
        std::lock_guard<std::mutex> guard(mutex);
        if (closed) return UsbInvalidHandle;
        Transfer& transfer = freeTransfer();
        auto* bytes = static_cast<unsigned char*>(data);
        if (!(endpoint & kDirectionBit)) {
            transfer.written.assign(bytes, bytes + length);
            bytes = transfer.written.data();
        }
        transfer.done = std::move(done);
        libusb_fill_bulk_transfer(transfer.data, handle, endpoint, bytes, length, &LibUsbConnection::onTransferDone,
                                  &transfer, timeout);
        const int result = libusb_submit_transfer(transfer.data);
        if (result != LIBUSB_SUCCESS) return resultOf(result);
        transfer.pending = true;
        ++pendingCount;
        return UsbPending;
    }

    std::int32_t abort(std::uint8_t endpoint) override
    {
        std::lock_guard<std::mutex> guard(mutex);
        if (closed) return UsbInvalidHandle;
        for (const Transfer& transfer : transfers)
            if (transfer.pending && transfer.data->endpoint == endpoint) libusb_cancel_transfer(transfer.data);
        return UsbSuccess;
    }

    std::int32_t reset() override { return closed ? UsbInvalidHandle : resultOf(libusb_reset_device(handle)); }

private:
    // Kept for the next one when it has ended: frames go out many times a second.
    struct Transfer
    {
        explicit Transfer(LibUsbConnection& connection) : connection(connection) {}
        ~Transfer() { libusb_free_transfer(data); }

        LibUsbConnection& connection;
        libusb_transfer* const data = libusb_alloc_transfer(0);
        std::vector<unsigned char> written;
        Done done;
        bool pending = false;
    };

    // With the mutex held.
    Transfer& freeTransfer()
    {
        const auto found = std::find_if(transfers.begin(), transfers.end(),
                                        [](const Transfer& transfer) { return !transfer.pending; });
        if (found != transfers.end()) return *found;
        return transfers.emplace_back(*this);
    }

    // On whatever thread serves libusb's events at the moment.
    static void LIBUSB_CALL onTransferDone(libusb_transfer* data)
    {
        auto& transfer = *static_cast<Transfer*>(data->user_data);
        LibUsbConnection& connection = transfer.connection;
        std::lock_guard<std::mutex> guard(connection.mutex); // also waits until submit has noted the transfer
        if (data->status == LIBUSB_TRANSFER_STALL) connection.stalledEndpoints.insert(data->endpoint);
        transfer.done(resultOf(data->status), data->actual_length);
        transfer.pending = false;
        if (--connection.pendingCount == 0) connection.allDone.notify_all();
    }

    std::int32_t readText(std::uint8_t libusb_device_descriptor::*index, std::u16string& text)
    {
        text.clear();
        if (closed) return UsbInvalidHandle;
        libusb_device_descriptor descriptor{};
        libusb_get_device_descriptor(libusb_get_device(handle), &descriptor);
        if (descriptor.*index == 0) return UsbSuccess;
        unsigned char answer[UINT8_MAX]; // its first byte tells its length
        const int count = libusb_control_transfer(handle, LIBUSB_ENDPOINT_IN, LIBUSB_REQUEST_GET_DESCRIPTOR,
                                                  LIBUSB_DT_STRING << 8 | descriptor.*index, kEnglish, answer,
                                                  sizeof answer, kDescriptorTimeOut);
        if (count < 0) return resultOf(count);
        for (int i = 2; i + 1 < std::min<int>(count, answer[0]); i += 2)
            text += static_cast<char16_t>(answer[i] | answer[i + 1] << 8);
        return UsbSuccess;
    }

    libusb_device_handle* const handle;
    std::mutex mutex;
    std::condition_variable allDone;
    std::atomic<bool> closed{false};
    std::list<Transfer> transfers;
    int pendingCount = 0;
    // These refuse everything until they are resumed, also when the device is reopened.
    std::set<std::uint8_t> stalledEndpoints;
};

} // namespace

LibUsbPlatform::LibUsbPlatform()
{
    initResult = resultOf(libusb_init(&context));
    if (initResult != UsbSuccess) return;
    const auto onEvent = [](libusb_context*, libusb_device* device, libusb_hotplug_event event, void* platform) {
        static_cast<LibUsbPlatform*>(platform)->onHotPlug(device, event == LIBUSB_HOTPLUG_EVENT_DEVICE_ARRIVED);
        return 0; // stays registered
    };
    hotPlugResult = resultOf(libusb_hotplug_register_callback(
        context, LIBUSB_HOTPLUG_EVENT_DEVICE_ARRIVED | LIBUSB_HOTPLUG_EVENT_DEVICE_LEFT, 0, LIBUSB_HOTPLUG_MATCH_ANY,
        LIBUSB_HOTPLUG_MATCH_ANY, LIBUSB_HOTPLUG_MATCH_ANY, onEvent, this, nullptr));
    eventThread = std::thread(&LibUsbPlatform::serveEvents, this);
}

LibUsbPlatform::~LibUsbPlatform()
{
    if (initResult != UsbSuccess) return;
    stopping = true;
    libusb_interrupt_event_handler(context);
    eventThread.join();
    libusb_exit(context);
}

std::int32_t LibUsbPlatform::list(std::vector<UsbDeviceInfo>& devices)
{
    devices.clear();
    if (initResult != UsbSuccess) return initResult;
    const DeviceList found(context);
    for (libusb_device* device : found)
        devices.push_back(describe(device));
    return resultOf(found.error());
}

std::int32_t LibUsbPlatform::open(const std::string& path, std::unique_ptr<UsbConnection>& connection)
{
    if (initResult != UsbSuccess) return initResult;
    const DeviceList found(context);
    const auto device =
        std::find_if(found.begin(), found.end(), [&](libusb_device* device) { return describe(device).path == path; });
    if (device == found.end()) return UsbNotFound;

    libusb_device_handle* handle = nullptr;
    if (const int error = libusb_open(*device, &handle)) return resultOf(error);
    libusb_set_auto_detach_kernel_driver(handle, 1);
    if (const int error = libusb_claim_interface(handle, kInterface)) {
        libusb_close(handle);
        return resultOf(error);
    }
    connection = std::make_unique<LibUsbConnection>(handle);
    return UsbSuccess;
}

std::int32_t LibUsbPlatform::addWatcher(Watcher& watcher)
{
    if (initResult != UsbSuccess) return initResult;
    std::lock_guard<std::mutex> guard(watchersMutex);
    watchers.push_back(&watcher);
    return hotPlugResult;
}

void LibUsbPlatform::removeWatcher(Watcher& watcher)
{
    std::lock_guard<std::mutex> guard(watchersMutex);
    watchers.erase(std::remove(watchers.begin(), watchers.end(), &watcher), watchers.end());
}

void LibUsbPlatform::onHotPlug(libusb_device* device, bool arrived)
{
    const UsbDeviceInfo info = describe(device);
    std::lock_guard<std::mutex> guard(watchersMutex);
    for (Watcher* watcher : watchers)
        arrived ? watcher->onUsbArrival(info) : watcher->onUsbRemoval(info);
}

void LibUsbPlatform::serveEvents()
{
    while (!stopping)
        libusb_handle_events(context);
}
