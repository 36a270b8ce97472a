#pragma once

#include "KorDevices/KorUsb/bront2/VAK_Bront2.h"
#include "cryptography/VAK_UsbKorDhRsaCryptography.h"

// The Bront2B: the large panel, with a key for each action in place of gestures, and a session key of 512 bits.
class VAK_Bront2B : public VAK_Bront2, public VAK_UsbKorDhRsaCryptography<512>
{
public:
    VAK_Bront2B(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    void readItemValue(int id, VAK_Variant* value) override;
    void writeItemValue(int id, const VAK_Variant& value) override;

protected:
    VAK_KorCryptography& getCipher() override { return *this; }
    bool waitDeviceReady() override { return waitWhileBusy(); }
    void buildSettings() override;
    void decodeProgram(ButtonSettings& decoded) override { getProgram().decodeKeySettings(decoded); }
    void encodeProgram() override { getProgram().encodeKeySettings(getButtonSettings()); }
};
