#pragma once

#include "StandAlone/transfer/VAK_CsaForCsaDevices.h"

class VAK_KorUsbDevice;

// The stand-alone memory of a USB interface that keeps one image: written in pages, read in blocks. A part of its
// device. Models whose hardware differs replace the protected operations.
class VAK_UsbCsaDevice : public VAK_CsaForCsaDevices
{
public:
    explicit VAK_UsbCsaDevice(VAK_KorUsbDevice* device);

    std::uint64_t readMemorySize() override;
    bool startTest() override;
    bool stopTest() override;

protected:
    // VAK_OperationNotPermitted unless the device is under the computer's control.
    bool writeShowImage(const VAK_ByteArray& image) override;
    bool readShowImage(VAK_ByteArray& image) override;
    // Both begin at the start of the memory. A write that is stalled begins again, twice at most.
    virtual bool writeFlash(std::uint32_t length, const std::uint8_t* bytes);
    virtual bool readFlash(std::uint32_t length, std::uint8_t* bytes);
    // One attempt.
    virtual bool writePages(std::uint32_t length, const std::uint8_t* bytes);

private:
    bool readBlock(std::uint32_t offset, std::uint32_t length, std::uint8_t* bytes);

    VAK_KorUsbDevice* const device;
};
