#pragma once

#include "KorDevices/KorUsb/VAK_UsbEthernetInterface.h"
#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/VAK_UsbRtc.h"
#include "KorDevices/KorUsb/VAK_UsbSsaDevice.h"
#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDevice.h"
#include "KorDevices/models/bront3/VAK_Bront3A.h"
#include "cryptography/VAK_UsbKorDhRsaCryptography.h"

// The Bront3A on USB: two outputs with enciphered frames, and the buttons and the colour wheel of its panel.
class VAK_Bront3AUsb : public VAK_KorVarnakNxpDevice,
                       public VAK_Bront3A,
                       public VAK_UsbRtc,
                       public VAK_UsbSsaDevice,
                       public VAK_UsbIoPortDevice<4>,
                       public VAK_UsbEthernetInterface,
                       private VAK_UsbKorDhRsaCryptography<1024>
{
public:
    VAK_Bront3AUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    bool canQueryProtocolSupport() override { return !hasFirstFirmware(); }
    bool sendBootloaderRequest(bool hotPlugExpected) override;
    void readItemValue(int id, VAK_Variant* value) override { VAK_Bront3A::readItemValue(id, value); }
    void writeItemValue(int id, const VAK_Variant& value) override { VAK_Bront3A::writeItemValue(id, value); }

    // VAK_IoPortInterface
    int getButtonCount() override;
    bool hasWheel() override { return !hasFirstFirmware(); }
    std::string getWheelName(int index) override;
    int getWheelMax(int index) override;
    bool readWheel(int index, bool& pressed, int& position) override;

protected:
    VAK_KorCryptography& getCipher() override { return *this; }
};
