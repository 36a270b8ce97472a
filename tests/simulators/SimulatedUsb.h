#pragma once

#include "host/usb/UsbPlatform.h"
#include "runtime/threads/VAK_Mutex.h"
#include "runtime/threads/VAK_WaitCondition.h"
#include "simulators/SimulatedUsbDevice.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <thread>
#include <vector>

// The USB of a host without wires. While it lives it stands in for the host's own, so the whole program finds what is
// plugged in here; buses must go before it. It keeps the library's clock, which tests can speed up.
class SimulatedUsb : public UsbPlatform
{
public:
    SimulatedUsb();
    ~SimulatedUsb() override;

    // Each device has its own socket, and comes back to it.
    void plug(const std::shared_ptr<SimulatedUsbDevice>& device);
    void unplug(const std::shared_ptr<SimulatedUsbDevice>& device);
    // Two unplugged devices: each will be plugged into the other's socket.
    void exchangeSockets(const std::shared_ptr<SimulatedUsbDevice>& one,
                         const std::shared_ptr<SimulatedUsbDevice>& other);

    // The error with which listing fails from now on.
    std::atomic<std::int32_t> listResult{UsbSuccess};
    // Called when the program closes a device, once.
    std::function<void()> onNextClose;
    // How often the program has looked what is plugged in.
    std::atomic<int> listCount{0};
    // How many devices the program has open.
    int openCount() const;

    std::int32_t list(std::vector<UsbDeviceInfo>& devices) override;
    std::int32_t open(const std::string& path, std::unique_ptr<UsbConnection>& connection) override;
    std::int32_t addWatcher(Watcher& watcher) override;
    void removeWatcher(Watcher& watcher) override;

private:
    class Connection;
    struct Socket;
    struct Transfer;

    static UsbDeviceInfo describe(const Socket& socket);
    void arrive(Socket& socket);
    void leave(Socket& socket);
    bool isNext(const Transfer& transfer) const;
    std::int32_t advance(Transfer& transfer);
    void run();

    mutable VAK_Mutex mutex; // guards what follows; before the mutexes of the devices
    VAK_WaitCondition changed;
    std::list<Socket> sockets;
    std::list<Transfer> transfers; // submitted and not ended
    std::vector<Watcher*> watchers;
    bool stopping = false;
    std::thread worker;
};
