#pragma once

#include "KorDevices/KorUsb/early/EarlyUsbDevice.h"

// Base of the Kavel6 models: one output of 128 channels.
class VAK_Kavel6 : public EarlyUsbDevice
{
public:
    ~VAK_Kavel6() override = 0;

    // The hardware has no working modes: only the library keeps one.
    bool setMode(int mode) override { return KorModel::setMode(mode); }

protected:
    // The requests with which the device hands out a part of its memory.
    enum class DeviceBlock : std::uint8_t { Show = 35, Information = 63 };

    VAK_Kavel6(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    bool readDeviceBlock(DeviceBlock block, std::uint32_t length, void* buffer);

    bool readIdentity(Identity& identity) override;
    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;

private:
    class VAK_Kavel6DmxUniverse;
};
