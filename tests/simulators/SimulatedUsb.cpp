/*
 * Carries transfers between the program and simulated devices. Synchronous calls poll advance() in
 * the caller's thread, while submitted transfers wait in a list that the worker polls in run();
 * both follow the same rules for unplugging, cancelling and timeouts. A connection remembers the
 * plugCount of its socket, so it stays dead when the device comes back after a restart. Watchers
 * and Done callbacks are called with the mutex held, so they must not wait for another thread that
 * needs it.
 */
#include "simulators/SimulatedUsb.h"

#include "runtime/threads/VAK_ElapsedTimer.h"

#include <algorithm>

namespace {

constexpr std::uint8_t kDirectionBit = 0x80;
constexpr int kStep = 1; // milliseconds between two looks at a transfer that waits for its device

} // namespace

// A socket stays in the list when its device leaves, which keeps its name and its count for the
// return. Connections and transfers hold references to it; these stay valid because a std::list
// does not move its elements.
struct SimulatedUsb::Socket
{
    std::string name;
    std::shared_ptr<SimulatedUsbDevice> device;
    bool plugged = false;
    bool opened = false;          // by one program, as the kernel allows it
    unsigned plugCount = 0;       // connections end with the plug
    // In microseconds of the library's clock; 0 while no return is planned.
    std::uint64_t returnTime = 0; // of a device that restarts
};

// A transfer has its own copy of the bytes. An outgoing buffer is thus free once the transfer is
// made, but an incoming one must live until the transfer ends, because advance() fills it then.
struct SimulatedUsb::Transfer
{
    const Connection* connection;
    Socket& socket;
    const unsigned plugCount;
    const std::uint8_t endpoint; // 0 for a request
    const UsbConnection::Request request;
    std::uint8_t* const buffer;
    std::vector<std::uint8_t> data;
    // In milliseconds; 0 waits without limit.
    const std::uint32_t timeout;
    UsbConnection::Done done;
    const VAK_ElapsedTimer timer{};
    bool cancelled = false;

    // An endpoint carries its direction in the top bit: 0x86 reads and 0x02 writes.
    bool reads() const { return endpoint ? endpoint & kDirectionBit : request.fromDevice; }
};

class SimulatedUsb::Connection : public UsbConnection
{
public:
    Connection(SimulatedUsb& usb, Socket& socket) : usb(usb), socket(socket), plugCount(socket.plugCount)
    {
        socket.opened = true;
    }
    ~Connection() override { Connection::close(); }

    void close() override
    {
        // Taken out under the lock but called after it, so that the callback can plug and unplug
        // devices itself. The swap leaves onNextClose empty, which is why it runs once.
        std::function<void()> onClose;
        {
            VAK_MutexLocker locker(usb.mutex);
            // The destructor closes too, so a second call must change nothing.
            if (closed) return;
            closed = true;
            for (auto transfer = usb.transfers.begin(); transfer != usb.transfers.end();) {
                // The iterator moves on before its element is erased, and the callback is moved
                // out first because it dies with the element.
                const auto current = transfer++;
                if (current->connection != this) continue;
                const Done done = std::move(current->done);
                usb.transfers.erase(current);
                done(UsbCancelled, 0);
            }
            // After a new plug the socket may already belong to a newer connection, whose mark an
            // old one must not clear.
            if (plugCount == socket.plugCount) socket.opened = false;
            onClose.swap(usb.onNextClose);
        }
        if (onClose) onClose();
    }

    std::int32_t readProductName(std::u16string& text) override
    {
        return readText(&SimulatedUsbDevice::productName, text);
    }
    std::int32_t readSerialNumber(std::u16string& text) override
    {
        return readText(&SimulatedUsbDevice::serialNumber, text);
    }

    std::int32_t control(const Request& request, void* data, std::uint32_t length, std::uint32_t& moved,
                         std::uint32_t timeout) override
    {
        return transfer(0, request, data, length, moved, timeout);
    }
    bool hasBulkEndpoint(std::uint8_t) override { return true; }
    std::int32_t bulk(std::uint8_t endpoint, void* data, std::uint32_t length, std::uint32_t& moved,
                      std::uint32_t timeout) override
    {
        return transfer(endpoint, {}, data, length, moved, timeout);
    }

    std::int32_t submit(std::uint8_t endpoint, void* data, std::uint32_t length, std::uint32_t timeout,
                        Done done) override
    {
        VAK_MutexLocker locker(usb.mutex);
        if (closed) return UsbInvalidHandle;
        if (!isPlugged()) return UsbDisconnected;
        usb.transfers.push_back(make(endpoint, {}, data, length, timeout, std::move(done)));
        // An idle worker sleeps until it is woken; without this the transfer would lie there until
        // something else happened.
        usb.changed.wakeAll();
        return UsbPending;
    }
    std::int32_t abort(std::uint8_t endpoint) override
    {
        VAK_MutexLocker locker(usb.mutex);
        // This only marks the transfers. The worker ends them with UsbCancelled, so their
        // callbacks may come after abort() has returned. Synchronous transfers are not in the list
        // and go on.
        for (Transfer& transfer : usb.transfers)
            if (transfer.connection == this && transfer.endpoint == endpoint) transfer.cancelled = true;
        usb.changed.wakeAll();
        return closed ? UsbInvalidHandle : UsbSuccess;
    }
    std::int32_t reset() override { return closed ? UsbInvalidHandle : UsbSuccess; }

private:
    bool isPlugged() const { return socket.plugged && socket.plugCount == plugCount; }

    Transfer make(std::uint8_t endpoint, const Request& request, void* data, std::uint32_t length,
                  std::uint32_t timeout, Done done)
    {
        auto* bytes = static_cast<std::uint8_t*>(data);
        Transfer transfer{this, socket, plugCount, endpoint, request, bytes, {}, timeout, std::move(done)};
        if (transfer.reads())
            transfer.data.resize(length);
        else
            transfer.data.assign(bytes, bytes + length);
        return transfer;
    }

    std::int32_t transfer(std::uint8_t endpoint, const Request& request, void* data, std::uint32_t length,
                          std::uint32_t& moved, std::uint32_t timeout)
    {
        moved = 0;
        VAK_MutexLocker locker(usb.mutex);
        if (closed) return UsbInvalidHandle;
        // This transfer never enters the list. As long as a submitted one of the same connection
        // and endpoint is there, isNext() says no and this one waits behind it.
        Transfer transfer = make(endpoint, request, data, length, timeout, nullptr);
        std::int32_t result = usb.advance(transfer);
        while (result == UsbPending) {
            // Waiting releases the mutex, so that other threads can plug, submit or close. The
            // short limit is needed because a device may become ready without waking anybody.
            usb.changed.wait(&usb.mutex, kStep);
            result = usb.advance(transfer);
        }
        // The device may have shortened the data: when 64 bytes were asked for and 32 came, 32 are
        // reported.
        if (result == UsbSuccess) moved = transfer.data.size();
        return result;
    }

    // The member pointer chooses which text of the device is read. Each char becomes one UTF-16
    // unit, which suits ASCII texts.
    std::int32_t readText(std::string SimulatedUsbDevice::*member, std::u16string& text)
    {
        VAK_MutexLocker locker(usb.mutex);
        if (closed) return UsbInvalidHandle;
        if (!isPlugged()) return UsbDisconnected;
        std::lock_guard<std::recursive_mutex> guard(socket.device->mutex);
        const std::string& value = *socket.device.*member;
        text.assign(value.begin(), value.end());
        return UsbSuccess;
    }

    SimulatedUsb& usb;
    Socket& socket;
    const unsigned plugCount;
    bool closed = false;
};

// The worker is the last member declared, so everything it uses exists when it starts.
SimulatedUsb::SimulatedUsb() : worker(&SimulatedUsb::run, this)
{
    UsbPlatform::setInstance(this);
}

SimulatedUsb::~SimulatedUsb()
{
    UsbPlatform::setInstance(nullptr);
    {
        VAK_MutexLocker locker(mutex);
        // Set under the mutex, so the worker cannot miss the wake between its look at the flag and
        // its wait.
        stopping = true;
        changed.wakeAll();
    }
    // The lock must be gone by now, since the worker needs the mutex to leave its wait.
    worker.join();
}

void SimulatedUsb::plug(const std::shared_ptr<SimulatedUsbDevice>& device)
{
    VAK_MutexLocker locker(mutex);
    auto socket = std::find_if(sockets.begin(), sockets.end(), [&](const Socket& s) { return s.device == device; });
    if (socket == sockets.end()) {
        // Sockets are never removed, so the names stay unique: 1-1, then 1-2.
        const std::string name = "1-" + std::to_string(sockets.size() + 1);
        socket = sockets.insert(sockets.end(), {name, device});
    }
    if (!socket->plugged) arrive(*socket);
}

void SimulatedUsb::unplug(const std::shared_ptr<SimulatedUsbDevice>& device)
{
    VAK_MutexLocker locker(mutex);
    for (Socket& socket : sockets) {
        if (socket.device != device) continue;
        // The device may be away for a restart; without this it would come back by itself.
        socket.returnTime = 0;
        if (socket.plugged) leave(socket);
    }
}

void SimulatedUsb::exchangeSockets(const std::shared_ptr<SimulatedUsbDevice>& one,
                                   const std::shared_ptr<SimulatedUsbDevice>& other)
{
    VAK_MutexLocker locker(mutex);
    // The names stay and the devices change places. Each socket is visited once, so none is
    // changed back.
    for (Socket& socket : sockets)
        if (socket.device == one || socket.device == other) socket.device = socket.device == one ? other : one;
}

int SimulatedUsb::openCount() const
{
    VAK_MutexLocker locker(mutex);
    return std::count_if(sockets.begin(), sockets.end(), [](const Socket& socket) { return socket.opened; });
}

std::int32_t SimulatedUsb::list(std::vector<UsbDeviceInfo>& devices)
{
    VAK_MutexLocker locker(mutex);
    devices.clear();
    // Looks that fail are counted too.
    ++listCount;
    if (listResult != UsbSuccess) return listResult;
    for (const Socket& socket : sockets)
        if (socket.plugged) devices.push_back(describe(socket));
    return UsbSuccess;
}

std::int32_t SimulatedUsb::open(const std::string& path, std::unique_ptr<UsbConnection>& connection)
{
    VAK_MutexLocker locker(mutex);
    for (Socket& socket : sockets) {
        // The path contains the product id, so a path from before a restart under another id no
        // longer fits.
        if (!socket.plugged || describe(socket).path != path) continue;
        if (socket.opened) return UsbAccessDenied;
        connection = std::make_unique<Connection>(*this, socket);
        return UsbSuccess;
    }
    return UsbNotFound;
}

std::int32_t SimulatedUsb::addWatcher(Watcher& watcher)
{
    VAK_MutexLocker locker(mutex);
    watchers.push_back(&watcher);
    return UsbSuccess;
}

void SimulatedUsb::removeWatcher(Watcher& watcher)
{
    // Taking the mutex waits for a call in progress on another thread; afterwards the watcher is
    // not called again.
    VAK_MutexLocker locker(mutex);
    watchers.erase(std::remove(watchers.begin(), watchers.end(), &watcher), watchers.end());
}

UsbDeviceInfo SimulatedUsb::describe(const Socket& socket)
{
    const SimulatedUsbDevice& device = *socket.device;
    std::lock_guard<std::recursive_mutex> guard(device.mutex);
    return {makeUsbPath(device.vendorId, device.productId, socket.name), device.vendorId, device.productId,
            device.revision};
}

void SimulatedUsb::arrive(Socket& socket)
{
    socket.plugged = true;
    socket.opened = false;
    ++socket.plugCount;
    for (Watcher* watcher : watchers)
        watcher->onUsbArrival(describe(socket));
}

void SimulatedUsb::leave(Socket& socket)
{
    socket.plugged = false;
    socket.opened = false;
    for (Watcher* watcher : watchers)
        watcher->onUsbRemoval(describe(socket));
    // Waiting transfers now look again and end with UsbDisconnected.
    changed.wakeAll();
}

// The transfers of one endpoint are served in their order.
bool SimulatedUsb::isNext(const Transfer& transfer) const
{
    for (const Transfer& other : transfers)
        if (other.connection == transfer.connection && other.endpoint == transfer.endpoint) return &other == &transfer;
    return true;
}

// With the mutex held: lets the device answer. UsbPending until the transfer has ended.
std::int32_t SimulatedUsb::advance(Transfer& transfer)
{
    Socket& socket = transfer.socket;
    // Unplugging is tested before cancelling, so a transfer that met both reports UsbDisconnected.
    if (!socket.plugged || socket.plugCount != transfer.plugCount) return UsbDisconnected;
    if (transfer.cancelled) return UsbCancelled;

    SimulatedUsbDevice& device = *socket.device;
    const std::int32_t result =
        isNext(transfer) ? device.answer(transfer.endpoint, transfer.request, transfer.data) : UsbPending;
    // Time spent waiting behind other transfers counts towards the timeout as well.
    if (result == UsbPending) {
        if (transfer.timeout == 0 || transfer.timer.elapsedMilliseconds() < transfer.timeout) return UsbPending;
        return UsbTimedOut;
    }
    if (result == UsbSuccess && transfer.reads())
        std::copy(transfer.data.begin(), transfer.data.end(), transfer.buffer);

    std::lock_guard<std::recursive_mutex> guard(device.mutex);
    if (device.restart) {
        // Watchers must hear of the removal under the old product id, so this comes before the
        // change. The transfer that caused the restart still reports its own result.
        leave(socket);
        device.productId = device.restart->productId;
        const int milliseconds = device.restart->milliseconds;
        // A negative time plans no return, and the device stays away until plug(). Otherwise 500
        // milliseconds become 500000 microseconds.
        socket.returnTime = milliseconds < 0 ? 0 : currentMicroseconds() + milliseconds * 1000ULL;
        device.restart.reset();
    }
    return result;
}

void SimulatedUsb::run()
{
    VAK_MutexLocker locker(mutex);
    while (!stopping) {
        for (auto transfer = transfers.begin(); transfer != transfers.end();) {
            const auto current = transfer++;
            const std::int32_t result = advance(*current);
            if (result == UsbPending) continue;
            // As in close(), the callback and the count are saved before the element goes, and the
            // callback finds the list without it.
            const UsbConnection::Done done = std::move(current->done);
            const std::size_t moved = result == UsbSuccess ? current->data.size() : 0;
            transfers.erase(current);
            done(result, moved);
        }
        bool restarting = false;
        for (Socket& socket : sockets) {
            if (socket.returnTime != 0 && socket.returnTime <= currentMicroseconds()) {
                socket.returnTime = 0;
                arrive(socket);
            }
            restarting |= socket.returnTime != 0;
        }
        // With nothing to poll the worker sleeps until woken. A restart begun by a synchronous
        // transfer wakes it through leave(), and returnTime is set before the mutex is released,
        // so the worker sees it.
        changed.wait(&mutex, restarting || !transfers.empty() ? kStep : -1);
    }
}
