#pragma once

#include "devices/VAK_Device.h"

#include <cstdint>
#include <memory>
#include <string>

class VAK_UsbTransfert;

// A device on a USB bus, as the bus knows it. The object outlives the plug: when the hardware restarts or is plugged in
// again, the bus gives the same object a new channel.
class VAK_UsbDevice : public virtual VAK_Device
{
public:
    // Takes the device's lock, lets the old channel go and uses the new one; null when the hardware is gone.
    virtual void setUsbTransfert(std::shared_ptr<VAK_UsbTransfert> transfert) = 0;

    // By these the bus finds the hardware again.
    virtual std::int32_t getVendorId() = 0;
    virtual std::int32_t getProductId() = 0;
    // As the USB descriptor should carry it; empty for a boot loader.
    virtual std::string getSerialNumberText() = 0;
    // False for hardware that carries no serial number there, or a wrong one. The bus asks such hardware itself.
    virtual bool isKnownByDescriptor() { return true; }
};
