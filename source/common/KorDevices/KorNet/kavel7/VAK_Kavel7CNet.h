#pragma once

#include "KorDevices/KorNet/remote/KorNetRemoteControl.h"
#include "KorDevices/KorNet/session/VAK_KorNetFirmware.h"
#include "KorDevices/KorNet/session/VAK_KorNetRtc.h"
#include "KorDevices/models/kavel7/VAK_Kavel7C.h"

// The Kavel7C on Ethernet: three outputs, and keys that can be pressed from afar.
class VAK_Kavel7CNet : public VAK_KorNetFirmware, public VAK_Kavel7C, public VAK_KorNetRtc
{
public:
    VAK_Kavel7CNet(VAK_KorNetBus& bus, const KorNetRecord& record);

    bool canQueryProtocolSupport() override { return true; }

protected:
    std::string getFirmwareFileName() override { return "VAK_Kavel7C_Firmware.bin"; }

private:
    KorNetRemoteControl remoteControl;
};
