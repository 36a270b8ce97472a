#pragma once

#include "KorDevices/KorUsb/VAK_UsbCsaDevice.h"
#include "KorDevices/KorUsb/kavel6/VAK_Kavel6.h"

// The Kavel6A: with a small stand-alone memory.
class VAK_Kavel6A : public VAK_Kavel6, public VAK_UsbCsaDevice
{
public:
    VAK_Kavel6A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    std::uint64_t readMemorySize() override { return getNominalMemorySize(); }

protected:
    bool readShowImage(VAK_ByteArray& image) override;
    // Always writes the whole memory, which takes seven seconds; no frames go out meanwhile.
    bool writeFlash(std::uint32_t length, const std::uint8_t* bytes) override;

private:
    bool writePackets(VAK_ByteArray& memory);
};
