#pragma once

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"

// What the two oldest families, Kavel5 and Kavel6, share: they have no parameter block, no settings, and no firmware
// that the library could update.
class EarlyUsbDevice : public VAK_KorUsbDevice
{
public:
    // The descriptor tells it as a decimal number: 136 is version 0x0136.
    std::uint16_t getFirmwareVersion() override;
    std::int64_t getFirmwareBuildTime() override { return 0; }
    std::int64_t getEmbeddedFirmwareBuildTime(VAK_FirmwareChannel channel) override;

    bool updateParameters(bool full) override;

protected:
    // The three words with which the parameter block of newer models begins.
    struct Identity
    {
        std::uint32_t serialNumber = 0;
        std::uint32_t hardwareWord = 0;
        std::uint32_t deviceWord = 0;
    };

    EarlyUsbDevice(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    // Called under the device's lock while the communication is open.
    virtual bool readIdentity(Identity& identity) = 0;

    void buildSettings() override {}
};
