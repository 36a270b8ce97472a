#pragma once

#include "KorDevices/KorUsb/bront2/VAK_Bront2AC.h"
#include "cryptography/VAK_UsbKorDhRsaCryptography.h"

// The Bront2C: the panel of the Bront2A, with a key of 512 bits.
class VAK_Bront2C : public VAK_Bront2AC, public VAK_UsbKorDhRsaCryptography<512>
{
public:
    VAK_Bront2C(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

protected:
    VAK_KorCryptography& getCipher() override { return *this; }
    bool waitDeviceReady() override { return waitWhileBusy(); }
};
