#pragma once

#include "KorDevices/KorNet/session/VAK_KorNetDevice.h"
#include "StandAlone/transfer/VAK_SSAForFileManagerDevices.h"

// Base of the Ethernet interfaces that keep files on a memory card, their stand-alone show among them.
class VAK_KorNetSSaDevice : public VAK_KorNetDevice, public VAK_SSAForFileManagerDevices
{
public:
    void onDeviceDatagram(const KorNet::Bytes& datagram) override;

    // VAK_FileManagerInterface. A name of 32 characters can be written, but not read.
    using VAK_FileManagerInterface::writeFile;
    bool writeFile(const std::string& path, std::istream& data, std::uint64_t size) override;
    bool readFile(const std::string& path, VAK_ByteArray& data) override;
    bool vendorCommand23() override { return notSupported(); }
    std::uint64_t getStorageSize() override;

    // VAK_DmxComputedStandAloneInterface
    bool startTest() override;
    bool stopTest() override;

protected:
    VAK_KorNetSSaDevice(VAK_KorNetBus& bus, const KorNetRecord& record);

    bool eraseStorage() override;

private:
    bool closeFile(const std::string& path, const Acknowledge& acknowledge);
    bool readChunks(const std::string& path, std::uint64_t storageSize, VAK_ByteArray& data);
    void reportWriting(std::uint64_t written, std::uint64_t size, const std::string& text);
    void reportReading(std::uint64_t read, std::uint64_t size, const std::string& text);
};
