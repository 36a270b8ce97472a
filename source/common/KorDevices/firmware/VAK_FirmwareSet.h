#pragma once

#include "devices/interfaces/VAK_FirmwareManagementInterface.h"
#include "runtime/VAK_Tables.h"

#include <array>
#include <cstdint>
#include <string>

// The firmware that the library carries for a model, and the versions that it works with. The bytes come from
// VAK_MakerData. For a channel that doesn't exist the operations return 0 or null.
struct VAK_FirmwareSet
{
    struct Image
    {
        std::uint16_t version = 0;
        std::int64_t buildTime = 0;
        std::uint32_t size = 0; // 0: the library has no image
    };
    using Images = std::array<Image, 3>; // by VAK_FirmwareChannel
    using ChannelNames = std::string (*)(int channel);

    // One build for all channels.
    static constexpr Images same(const Image& image) { return {image, image, image}; }

    // For models that the library can't update, and drives with one version only.
    static constexpr VAK_FirmwareSet onlyVersion(std::uint16_t version)
    {
        return {VAK_Tables::Unknown, version, version, same({version})};
    }

    int productType = VAK_Tables::Unknown; // under which VAK_MakerData keeps the images
    std::uint16_t minVersion = 0;
    std::uint16_t maxVersion = 0;
    Images images{};
    std::uint32_t headerSize = 0; // of the header that goes before an enciphered image; 0 for plain images

    Image getImage(VAK_FirmwareChannel channel) const;
    // Also null when the data at hand doesn't have the size that is stated here.
    const std::uint8_t* getBytes(VAK_FirmwareChannel channel) const;
    const std::uint8_t* getHeader(VAK_FirmwareChannel channel) const;
    // Whether the image may go to a device. VAK_InvalidArgument for a channel that doesn't exist; VAK_MakerDataMissing
    // when the data is a stand-in or has the wrong size.
    bool checkWritable(VAK_FirmwareChannel channel) const;

    // The newest supported version, testing, stable and the oldest supported version descend in this order.
    constexpr bool checkFirmwareTable() const
    {
        return maxVersion >= images[2].version && images[2].version >= images[0].version &&
               images[0].version >= minVersion;
    }
};
