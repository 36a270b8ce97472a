#pragma once

#include "KorDevices/KorNet/session/VAK_KorNetSSaDevice.h"

// Base of the newer file-keeping interfaces, which can be updated over Ethernet: the firmware is stored as a file, and
// the interface installs it when it restarts.
class VAK_KorNetFirmware : public VAK_KorNetSSaDevice
{
public:
    // Waits for a discovery answer unless one has come since the last change of mode; VAK_TimeOut after two seconds.
    bool updateParameters(bool full) override;

    std::int64_t getFirmwareBuildTime() override;
    bool isFirmwareUpdateSupported() override { return true; }
    // Call it without the device's lock: it waits up to ten minutes for the interface to come back.
    bool updateFirmware(VAK_FirmwareChannel channel) override;

protected:
    VAK_KorNetFirmware(VAK_KorNetBus& bus, const KorNetRecord& record);

    virtual std::string getFirmwareFileName() = 0;

private:
    bool sendFirmware(VAK_FirmwareChannel channel);
    bool waitForNewFirmware();
};
