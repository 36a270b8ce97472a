#pragma once

#include "KorDevices/KorUsb/VAK_UsbEthernetInterface.h"
#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/VAK_UsbRtc.h"
#include "KorDevices/KorUsb/VAK_UsbSsaDevice.h"
#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDevice.h"
#include "KorDevices/models/kavel7/VAK_Kavel7C.h"
#include "cryptography/VAK_UsbKorEccCryptography.h"

// The Kavel7C on USB: the lines, ports and buttons of the Kavel7B, with enciphered frames.
class VAK_Kavel7CUsb : public VAK_KorVarnakNxpDevice,
                       public VAK_Kavel7C,
                       public VAK_UsbRtc,
                       public VAK_UsbSsaDevice,
                       public VAK_UsbIoPortDevice<2>,
                       public VAK_UsbEthernetInterface,
                       private VAK_UsbKorEccCryptography
{
public:
    VAK_Kavel7CUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

protected:
    VAK_KorCryptography& getCipher() override { return *this; }
    const P256CompressedKey& getModelKey() const override;
    bool supportsUniverseModeRequest() override { return true; }
};
