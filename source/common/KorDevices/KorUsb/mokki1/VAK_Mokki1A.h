#pragma once

#include "KorDevices/KorUsb/VAK_UsbCsaDevice.h"
#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/mokki1/VAK_Mokki.h"
#include "cryptography/VAK_UsbKorEccCryptography.h"

// The Mokki1A: one DMX line, one button, and a key that is agreed on an elliptic curve.
class VAK_Mokki1A : public VAK_Mokki,
                    public VAK_UsbCsaDevice,
                    public VAK_UsbIoPortDevice<2>,
                    public VAK_UsbKorEccCryptography
{
public:
    VAK_Mokki1A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

protected:
    VAK_KorCryptography& getCipher() override { return *this; }
    const P256CompressedKey& getModelKey() const override;
    void buildSettings() override;
};
