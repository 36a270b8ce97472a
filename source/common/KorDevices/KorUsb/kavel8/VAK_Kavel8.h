#pragma once

#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDevice.h"
#include "cryptography/VAK_UsbKorDhRsaCryptography.h"

// Base of the Kavel8 models: two DMX lines that send or receive, input ports, and a key of 1024 bits.
class VAK_Kavel8 : public VAK_KorVarnakNxpDevice,
                   public VAK_UsbKorDhRsaCryptography<1024>,
                   public VAK_UsbIoPortDevice<2>
{
public:
    ~VAK_Kavel8() override = 0;

protected:
    VAK_Kavel8(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    VAK_KorCryptography& getCipher() override { return *this; }
    void buildSettings() override;
    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;

private:
    class VAK_Kavel8DmxUniverse;
};
