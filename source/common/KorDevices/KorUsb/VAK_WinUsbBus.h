#pragma once

#include "KorDevices/KorUsb/VAK_KorUsbBus.h"
#include "KorDevices/KorUsb/VAK_WinUsbAssyncThread.h"
#include "host/UsbPlatform.h"

// The bus of the maker's interfaces on the host's USB. Follows hot plug and completes asynchronous transfers on a
// thread of its own, which it owns.
class VAK_WinUsbBus : public VAK_KorUsbBus
{
public:
    // The platform must outlive the bus.
    explicit VAK_WinUsbBus(UsbPlatform& platform = UsbPlatform::instance());
    ~VAK_WinUsbBus() override;

    bool hasHotPlugNotification() override { return true; }
    bool checkCallingThread(bool allowListenerThread) override;

protected:
    bool listUsbTransferts(Transferts& found) override;

private:
    friend class VAK_WinUsbAssyncThread;
    friend class VAK_WinUsbTransfert;

    UsbPlatform& platform;
    VAK_WinUsbAssyncThread thread;
};
