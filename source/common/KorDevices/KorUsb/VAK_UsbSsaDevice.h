#pragma once

#include "StandAlone/transfer/VAK_SSAForFileManagerDevices.h"

class VAK_KorUsbDevice;

// The storage of a USB interface that keeps files, and the stand-alone show in it. A part of its device.
class VAK_UsbSsaDevice : public VAK_SSAForFileManagerDevices
{
public:
    explicit VAK_UsbSsaDevice(VAK_KorUsbDevice* device);

    // VAK_FileManagerInterface
    using VAK_FileManagerInterface::writeFile;
    bool writeFile(const std::string& path, std::istream& data, std::uint64_t size) override;
    // VAK_FileNotFound when the device has no such file.
    bool readFile(const std::string& path, VAK_ByteArray& data) override;
    bool vendorCommand23() override;
    std::uint64_t getStorageSize() override;

    // VAK_DmxComputedStandAloneInterface
    bool startTest() override;
    bool stopTest() override;

protected:
    bool eraseStorage() override;

private:
    bool checkFileTransfer(const std::string& path, std::uint64_t storageSize);
    bool sendName(std::uint8_t request, std::uint16_t value, std::uint16_t index, const std::string& path,
                  std::uint32_t timeout);
    bool openFile(std::uint8_t request, const std::string& path, std::uint32_t timeout);
    bool writeChunks(std::istream& data, std::uint64_t size, std::uint16_t& crc);
    bool readPiece(std::uint8_t* piece, std::uint32_t& length);
    bool readPieces(const std::string& path, std::uint64_t storageSize, VAK_ByteArray& data);
    bool sendStorageCommand(std::uint8_t request, std::uint32_t timeout);

    VAK_KorUsbDevice* const device;
};
