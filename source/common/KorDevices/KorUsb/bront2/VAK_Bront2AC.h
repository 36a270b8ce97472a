#pragma once

#include "KorDevices/KorUsb/bront2/VAK_Bront2.h"

// What the Bront2A and the Bront2C share: one touch button whose two gestures switch off and change the mode, and an
// input whose function can be chosen.
class VAK_Bront2AC : public VAK_Bront2
{
public:
    void readItemValue(int id, VAK_Variant* value) override;
    void writeItemValue(int id, const VAK_Variant& value) override;

protected:
    VAK_Bront2AC(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus, KeyAgreement keyAgreement,
                 std::size_t powerUpSceneOffset, std::size_t programOffset);

    void buildSettings() override;
    void refreshSettingStates() override;
    void decodeProgram(ButtonSettings& decoded) override { getProgram().decodeButtonSettings(decoded); }
    void encodeProgram() override { getProgram().encodeButtonSettings(getButtonSettings(), getPortFunction()); }

private:
    PortFunction getPortFunction() const;
};
