#pragma once

#include "KorDevices/KorUsb/transport/VAK_UsbTransfert.h"
#include "host/usb/UsbPlatform.h"

#include <cstdint>
#include <memory>
#include <string>

class VAK_WinUsbAssyncThread;

// The channel to a device on the host's USB, with asynchronous transfers. The channel lock serialises opening, closing
// and every transfer that waits for the device.
class VAK_WinUsbTransfert : public VAK_UsbTransfert
{
public:
    // The thread reports the ends of asynchronous transfers.
    VAK_WinUsbTransfert(UsbPlatform& platform, VAK_WinUsbAssyncThread& thread, UsbDeviceInfo device,
                        std::uint64_t foundTime);
    ~VAK_WinUsbTransfert() override;

    bool open(bool patiently = true) override;
    void close() override;

    bool writeControlTransfert(const VAK_UsbControlRequest& request) override;
    bool readControlTransfert(const VAK_UsbControlRequest& request) override;
    bool bulkTransfert(const BulkTransfert& transfert) override;

    bool supportsAsyncTransfert() const override { return true; }
    bool isAsyncTransfertPending(std::uint8_t endpoint) override;
    bool hasAsyncTransfertPending() override;
    bool waitAsyncTransfert(std::uint8_t endpoint, std::uint32_t timeout) override;
    bool asyncBulkTransfert(const AsyncBulkTransfert& transfert) override;
    bool abortTransfert(std::uint8_t endpoint) override;

    std::int32_t getProductId() override { return device.productId; }
    std::int32_t getVendorId() override { return device.vendorId; }
    std::int32_t getRevision() override { return device.revision; }
    std::string getPath() override { return device.path; }
    std::string getUsbDescriptorProductName() override;
    std::string getUsbDescriptorSerialNumber() override;

    // Records why an operation of the platform failed, in the codes that devices act on (see VAK_UsbTransfert).
    // Returns the code.
    static std::int32_t catchWinUsbErrorD(std::int32_t systemError);

private:
    std::shared_ptr<UsbConnection> currentConnection();
    bool controlTransfert(const char* operation, bool fromDevice, const VAK_UsbControlRequest& request);
    std::string readText(std::int32_t (UsbConnection::*reader)(std::u16string&));

    UsbPlatform& platform;
    VAK_WinUsbAssyncThread& thread;
    const UsbDeviceInfo device;

    VAK_Mutex connectionMutex; // asynchronous transfers must not wait for the channel lock
    std::shared_ptr<UsbConnection> connection;
};
