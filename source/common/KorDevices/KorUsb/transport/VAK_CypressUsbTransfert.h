/*
 * Declares a channel that keeps its own copy of what the listing told about the device, and a
 * connection only while it is open. Ids, revision and path come from that copy, so the bus can
 * compare channels without opening them.
 */
#pragma once

#include "KorDevices/KorUsb/transport/VAK_UsbTransfert.h"
#include "host/usb/UsbPlatform.h"

#include <cstdint>
#include <memory>
#include <string>

// The channel to one of the oldest interfaces: every transfer waits for the device. It takes no lock; the device's lock
// keeps its users apart.
class VAK_CypressUsbTransfert : public VAK_UsbTransfert
{
public:
    VAK_CypressUsbTransfert(UsbPlatform& platform, UsbDeviceInfo device);

    // The flag is ignored: open(false), as a search calls it, does the same as open().
    bool open(bool patiently = true) override;
    // Harmless on a closed channel; the bus also calls it after a failed open.
    void close() override { connection.reset(); }

    bool writeControlTransfert(const VAK_UsbControlRequest& request) override;
    bool readControlTransfert(const VAK_UsbControlRequest& request) override;
    bool bulkTransfert(const BulkTransfert& transfert) override;

    std::int32_t getProductId() override { return device.productId; }
    std::int32_t getVendorId() override { return device.vendorId; }
    std::int32_t getRevision() override { return device.revision; }
    std::string getPath() override { return device.path; }
    std::string getUsbDescriptorProductName() override;
    std::string getUsbDescriptorSerialNumber() override;

private:
    bool controlTransfert(bool fromDevice, const VAK_UsbControlRequest& request);
    std::string readText(std::int32_t (UsbConnection::*reader)(std::u16string&));
    static bool check(std::int32_t systemError);

    UsbPlatform& platform;
    const UsbDeviceInfo device;
    // Null while closed.
    std::unique_ptr<UsbConnection> connection;
};
