#pragma once

#include "KorDevices/KorUsb/VAK_UsbCsaDevice.h"
#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/kavel9/VAK_Kavel9.h"
#include "cryptography/VAK_UsbKorDhRsaCryptography.h"

// The Kavel9A: three buttons, a stand-alone memory and a key of 1024 bits.
class VAK_Kavel9A : public VAK_Kavel9,
                    public VAK_UsbCsaDevice,
                    public VAK_UsbIoPortDevice<2>,
                    public VAK_UsbKorDhRsaCryptography<1024>
{
public:
    VAK_Kavel9A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

protected:
    VAK_KorCryptography& getCipher() override { return *this; }
    // Firmware without settings has a shorter block, and no starting scene in it.
    std::size_t getParameterReadSize() override;
    void buildSettings() override;
};
