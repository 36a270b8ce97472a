#pragma once

#include "KorDevices/KorNet/remote/KorNetRemoteControl.h"
#include "KorDevices/KorNet/session/VAK_KorNetFirmware.h"
#include "KorDevices/KorNet/session/VAK_KorNetRtc.h"
#include "KorDevices/models/bront3/VAK_Bront3A.h"

// The Bront3A on Ethernet: two outputs, and a panel that can be watched and worked from afar.
class VAK_Bront3ANet : public VAK_KorNetFirmware, public VAK_Bront3A, public VAK_KorNetRtc
{
public:
    VAK_Bront3ANet(VAK_KorNetBus& bus, const KorNetRecord& record);

    // Whether the firmware knows the restart command. Asks the interface.
    bool hasFirmwareFeature() override;
    bool restart(bool hotPlugExpected, bool waitForDevice) override;
    bool canQueryProtocolSupport() override;

    bool isFirmwareUpdateSupported() override { return !hasFirstFirmware(); }
    bool updateFirmware(VAK_FirmwareChannel channel) override;
    std::string getFirmwareChannelName(VAK_FirmwareChannel channel) override;

protected:
    std::string getFirmwareFileName() override { return "VAK_Bront3A_Firmware.bin"; }

private:
    KorNetRemoteControl remoteControl;
};
