#pragma once

#include "devices/kor/VAK_KorDevice.h"

#include <cstdint>

// The firmware that the library carries for a model, and what it works with.
struct VAK_FirmwareSet
{
    struct Image
    {
        std::uint16_t version;
        std::int64_t buildTime;
        std::uint32_t size;
    };

    int productType;
    std::uint16_t minVersion;
    std::uint16_t maxVersion;
    Image images[3]; // by VAK_FirmwareChannel

    // Null for a channel that doesn't exist.
    const Image* findImage(VAK_FirmwareChannel channel) const;
};

// Answers a device's questions about firmware from the set of its model. A base of the device classes.
class VAK_ModelFirmware : public virtual VAK_KorDevice
{
public:
    const std::uint8_t* getFirmwareImage(VAK_FirmwareChannel channel) override;
    // None: the images are not enciphered.
    const std::uint8_t* getFirmwareHeader(VAK_FirmwareChannel) override { return nullptr; }
    std::uint32_t getFirmwareImageSize(VAK_FirmwareChannel channel) override;
    std::uint16_t getMinFirmwareVersion() override { return set.minVersion; }
    std::uint16_t getMaxFirmwareVersion() override { return set.maxVersion; }
    std::uint16_t getEmbeddedFirmwareVersion(VAK_FirmwareChannel channel) override;
    std::int64_t getEmbeddedFirmwareBuildTime(VAK_FirmwareChannel channel) override;
    std::string getFirmwareChannelName(VAK_FirmwareChannel channel) override;

protected:
    // The set is a constant of the model.
    explicit VAK_ModelFirmware(const VAK_FirmwareSet& set);

private:
    const VAK_FirmwareSet& set;
};
