#pragma once

#include "host/UsbPlatform.h"
#include "runtime/VAK_Mutex.h"
#include "runtime/VAK_WaitCondition.h"
#include "simulators/SimulatedUsbDevice.h"

#include <atomic>
#include <cstdint>
#include <list>
#include <memory>
#include <string>
#include <thread>
#include <vector>

// The USB of a host without wires. While it lives it stands in for the host's own, so that the whole program finds what
// is plugged in here. Buses must go before it. It keeps the library's clock, which tests can speed up.
class SimulatedUsb : public UsbPlatform
{
public:
    SimulatedUsb();
    ~SimulatedUsb() override;

    // A device that was plugged in before goes into the same socket again.
    void plug(const std::shared_ptr<SimulatedUsbDevice>& device);
    void unplug(const std::shared_ptr<SimulatedUsbDevice>& device);
    bool isPlugged(const std::shared_ptr<SimulatedUsbDevice>& device) const;

    // The error with which listing fails from now on.
    std::atomic<std::int32_t> listResult{UsbSuccess};

    std::int32_t list(std::vector<UsbDeviceInfo>& devices) override;
    std::int32_t open(const std::string& path, std::unique_ptr<UsbConnection>& connection) override;
    std::int32_t addWatcher(Watcher* watcher) override;
    void removeWatcher(Watcher* watcher) override;

private:
    class Connection;
    struct Socket;
    struct Transfer;

    Socket* findSocket(const SimulatedUsbDevice& device) const;
    void arrive(Socket& socket);
    void leave(Socket& socket);
    void restartWhereAsked(Socket& socket);
    void run();

    mutable VAK_Mutex mutex;
    mutable VAK_WaitCondition changed;
    std::list<Socket> sockets;
    std::list<Transfer> transfers; // pending
    std::vector<Watcher*> watchers;
    bool stopping = false;
    std::thread worker;
};
