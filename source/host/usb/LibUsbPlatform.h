#pragma once

#include "host/usb/UsbPlatform.h"

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

struct libusb_context;
struct libusb_device;

// The USB of the machine, through libusb. One thread serves all asynchronous transfers and hot plug.
class LibUsbPlatform : public UsbPlatform
{
public:
    LibUsbPlatform();
    // Nothing may be open any more.
    ~LibUsbPlatform() override;

    std::int32_t list(std::vector<UsbDeviceInfo>& devices) override;
    std::int32_t open(const std::string& path, std::unique_ptr<UsbConnection>& connection) override;
    std::int32_t addWatcher(Watcher& watcher) override;
    void removeWatcher(Watcher& watcher) override;

private:
    void onHotPlug(libusb_device* device, bool arrived);
    void serveEvents();

    libusb_context* context = nullptr;
    std::int32_t initResult = UsbSuccess;
    std::int32_t hotPlugResult = UsbSuccess;
    std::mutex watchersMutex;
    std::vector<Watcher*> watchers;
    std::atomic<bool> stopping{false};
    std::thread eventThread;
};
