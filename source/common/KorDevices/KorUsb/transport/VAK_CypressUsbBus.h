#pragma once

#include "KorDevices/KorUsb/transport/VAK_KorUsbBus.h"
#include "host/usb/UsbPlatform.h"

// The bus of the oldest interfaces, for programs that want them apart: their channels have no asynchronous transfers,
// and nobody tells the bus what comes and goes. Where a program doesn't enable it, the main USB bus lists them all.
class VAK_CypressUsbBus : public VAK_KorUsbBus
{
public:
    // The platform must outlive the bus.
    explicit VAK_CypressUsbBus(UsbPlatform& platform);
    ~VAK_CypressUsbBus() override;

    // Whether this bus is enabled and the device is one of its family.
    static bool isResponsible(const UsbDeviceInfo& device);

    bool hasHotPlugNotification() override { return false; }
    bool checkCallingThread(bool) override { return true; }

protected:
    bool listUsbTransferts(Transferts& found) override;

private:
    UsbPlatform& platform;
};
