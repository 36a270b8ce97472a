#pragma once

#include "KorDevices/KorUsb/transport/VAK_KorUsbBus.h"
#include "KorDevices/KorUsb/transport/VAK_WinUsbAssyncThread.h"
#include "host/usb/UsbPlatform.h"

// The bus of the maker's interfaces on the host's USB. It follows hot plug and completes asynchronous transfers on a
// thread of its own.
class VAK_WinUsbBus : public VAK_KorUsbBus
{
public:
    // The platform must outlive the bus.
    explicit VAK_WinUsbBus(UsbPlatform& platform);
    ~VAK_WinUsbBus() override;

    bool hasHotPlugNotification() override { return true; }
    bool checkCallingThread(bool allowListenerThread) override;

    // For the notification thread.
    void onUsbArrival(const UsbDeviceInfo& device, std::uint64_t time);
    void onUsbRemoval(const UsbDeviceInfo& device, std::uint64_t time) { onDeviceRemoval(device.path, time); }

protected:
    bool listUsbTransferts(Transferts& found) override;
    std::uint64_t getRemovalTime(const std::string& path) override { return thread.getRemovalTime(path); }

private:
    std::shared_ptr<VAK_UsbTransfert> makeTransfert(const UsbDeviceInfo& device, std::uint64_t foundTime);

    UsbPlatform& platform;
    VAK_WinUsbAssyncThread thread;
};
