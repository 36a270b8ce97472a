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
    bool startOutput() override;
    void onStateChanged(int oldState, int newState) override;

    bool readShowImage(VAK_ByteArray& image) override;
    // Always writes the whole memory, which takes seven seconds; no frames go out meanwhile.
    bool writePages(std::uint32_t length, const std::uint8_t* bytes) override;

private:
    // What was not written to the end. The hardware waits for the rest and takes no frame, until it loses its power.
    VAK_ByteArray unfinished;
};
