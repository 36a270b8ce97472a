#pragma once

#include "KorDevices/KorUsb/kavel9/VAK_Kavel9.h"
#include "cryptography/VAK_UsbKorDhRsaCryptography.h"

// The Kavel9C: only for live DMX, with a key of 1024 bits and no setting items.
class VAK_Kavel9C : public VAK_Kavel9, public VAK_UsbKorDhRsaCryptography<1024>
{
public:
    VAK_Kavel9C(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

protected:
    VAK_KorCryptography& getCipher() override { return *this; }
    void buildSettings() override {}
};
