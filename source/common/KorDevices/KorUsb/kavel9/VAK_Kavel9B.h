#pragma once

#include "KorDevices/KorUsb/VAK_UsbCsaDevice.h"
#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/kavel9/VAK_Kavel9.h"
#include "cryptography/VAK_UsbKorDhRsaCryptography.h"

// The Kavel9B: four buttons, a stand-alone memory and a key of 512 bits.
class VAK_Kavel9B : public VAK_Kavel9,
                    public VAK_UsbCsaDevice,
                    public VAK_UsbIoPortDevice<2>,
                    public VAK_UsbKorDhRsaCryptography<512>
{
public:
    VAK_Kavel9B(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

protected:
    VAK_KorCryptography& getCipher() override { return *this; }
};
