#pragma once

#include "devices/interfaces/VAK_Interface.h"

#include <cstdint>
#include <string>

// What a device tells about its USB connection (interface id 0). Every device on a USB bus offers it at all times.
class VAK_UsbInterface : public VAK_Interface
{
public:
    static constexpr int InterfaceId = VAK_UsbInterfaceId;

    VAK_UsbInterface() : VAK_Interface(InterfaceId) {}

    std::string getInterfaceName() const override { return "USB"; }

    // Where the device is plugged in; empty with VAK_InvalidUsbTransfer while it isn't.
    virtual std::string getPath() = 0;
    virtual std::int32_t getProductId() = 0;
    virtual std::int32_t getVendorId() = 0;
    // As the USB descriptor carries it; empty while the device is closed.
    virtual std::string getUsbDescriptorProductName() = 0;
};
