#pragma once

#include "KorDevices/KorUsb/VAK_UsbCsaDevice.h"
#include "KorDevices/KorUsb/kavel5/VAK_Kavel5.h"

// The Kavel5A: with a stand-alone memory.
class VAK_Kavel5A : public VAK_Kavel5, public VAK_UsbCsaDevice
{
public:
    VAK_Kavel5A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    // Finds the size of the memory out if it isn't known. 0 when that fails.
    std::uint64_t getMemorySize();
    // What was found out last, without asking the device.
    std::uint64_t readMemorySize() override;

protected:
    bool readIdentity(Identity& identity) override;
    bool readShowImage(VAK_ByteArray& image) override;
    bool writeFlash(std::uint32_t length, const std::uint8_t* bytes) override;

private:
    std::uint32_t probeMemorySize();

    std::atomic<std::uint32_t> memorySize{0};
};
