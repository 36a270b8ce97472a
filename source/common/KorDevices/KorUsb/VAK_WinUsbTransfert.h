#pragma once

#include "KorDevices/KorUsb/VAK_UsbTransfert.h"
#include "host/UsbPlatform.h"

#include <cstdint>
#include <memory>
#include <string>

class VAK_WinUsbBus;

// The channel to a device on the host's USB, with asynchronous transfers. The channel lock serialises opening, closing
// and every transfer that waits for the device.
class VAK_WinUsbTransfert : public VAK_UsbTransfert
{
public:
    VAK_WinUsbTransfert(const UsbDeviceInfo& device, VAK_WinUsbBus& bus);
    ~VAK_WinUsbTransfert() override;

    // Tries for half a second: a device that just came may not be released to us yet.
    bool open() override;
    void close() override;

    bool writeControlTransfert(const VAK_UsbControlRequest& request) override;
    bool readControlTransfert(const VAK_UsbControlRequest& request) override;
    bool bulkTransfert(const BulkTransfert& transfert) override;

    bool supportsAsyncTransfert() const override { return true; }
    bool isAsyncTransfertPending(std::uint8_t endpoint) override;
    bool asyncBulkTransfert(const AsyncBulkTransfert& transfert) override;
    bool abortTransfert(std::uint8_t endpoint) override;

    std::int32_t getProductId() override { return device.productId; }
    std::int32_t getVendorId() override { return device.vendorId; }
    std::int32_t getRevision() override { return device.revision; }
    std::string getPath() override { return device.path; }
    std::string getUsbDescriptorProductName() override;
    std::string getUsbDescriptorSerialNumber() override;

    // Records how an operation of the platform failed, as devices know it: 14 unplugged, 17 time-out, 44 refused or
    // broken, 61 cancelled. Returns the code.
    static std::int32_t recordError(std::int32_t systemError);

private:
    using TextReader = std::int32_t (UsbConnection::*)(std::u16string&);

    std::shared_ptr<UsbConnection> currentConnection();
    bool controlTransfert(bool fromDevice, const VAK_UsbControlRequest& request);
    std::string readText(TextReader reader);

    const UsbDeviceInfo device;
    VAK_WinUsbBus& bus;
    VAK_Mutex connectionMutex; // so that asynchronous transfers need not wait for others
    std::shared_ptr<UsbConnection> connection;
};
