#include "KorDevices/firmware/VAK_ModelFirmware.h"

#include "devices/kor/VAK_MakerData.h"
#include "runtime/VAK_Tables.h"

#include <iterator>

const VAK_FirmwareSet::Image* VAK_FirmwareSet::findImage(VAK_FirmwareChannel channel) const
{
    const auto index = static_cast<std::size_t>(channel);
    return index < std::size(images) ? &images[index] : nullptr;
}

VAK_ModelFirmware::VAK_ModelFirmware(const VAK_FirmwareSet& set) : VAK_Object("VAK_ModelFirmware"), set(set) {}

const std::uint8_t* VAK_ModelFirmware::getFirmwareImage(VAK_FirmwareChannel channel)
{
    return set.findImage(channel) ? VAK_MakerData::firmwareImage(set.productType, static_cast<int>(channel)) : nullptr;
}

std::uint32_t VAK_ModelFirmware::getFirmwareImageSize(VAK_FirmwareChannel channel)
{
    const VAK_FirmwareSet::Image* image = set.findImage(channel);
    return image ? image->size : 0;
}

std::uint16_t VAK_ModelFirmware::getEmbeddedFirmwareVersion(VAK_FirmwareChannel channel)
{
    const VAK_FirmwareSet::Image* image = set.findImage(channel);
    return image ? image->version : 0;
}

std::int64_t VAK_ModelFirmware::getEmbeddedFirmwareBuildTime(VAK_FirmwareChannel channel)
{
    const VAK_FirmwareSet::Image* image = set.findImage(channel);
    return image ? image->buildTime : 0;
}

std::string VAK_ModelFirmware::getFirmwareChannelName(VAK_FirmwareChannel channel)
{
    return VAK_Tables::firmwareTypeName(static_cast<int>(channel));
}
