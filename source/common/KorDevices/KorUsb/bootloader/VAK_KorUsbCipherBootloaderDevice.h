#pragma once

#include "KorDevices/KorUsb/bootloader/VAK_KorUsbBootloaderDevice.h"

#include <optional>

// A boot loader that takes only enciphered images, each announced by its header. Both come from the maker as they are
// sent; the key is in the boot loader.
class VAK_KorUsbCipherBootloaderDevice : public VAK_KorUsbBootloaderDevice
{
public:
    VAK_KorUsbCipherBootloaderDevice(const ModelDescription& model, std::shared_ptr<VAK_UsbTransfert> transfert);

    std::uint32_t getSerialNumber() override;
    bool readChipId(ChipId& id) override;
    bool writeProduction(const std::uint8_t* header, std::vector<std::uint8_t> data) override;

protected:
    // 0 or 1.
    int getCipherAlgorithm() const;
    // Waits until the boot loader takes the pages that follow a header; milliseconds.
    virtual bool waitDeviceReady(std::uint32_t /*timeout*/) { return true; }

    bool writeImage(VAK_FirmwareChannel channel) override;
    bool writeFlashBuffer(std::uint8_t request, std::uint32_t size, const std::uint8_t* data,
                          const std::string& text) override;

private:
    // Header and pages. A single page can't be repeated, so after a failure both are sent again.
    bool writeCrypedFlashBuffer(const std::uint8_t* header, std::uint8_t request, std::uint32_t size,
                                const std::uint8_t* data, const std::string& text);
    void logFailure(const char* text, int attemptsLeft);

    std::optional<std::uint32_t> serialNumber;
};
