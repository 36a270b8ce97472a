#include "KorDevices/firmware/VAK_FirmwareSet.h"

#include "devices/kor/VAK_MakerData.h"
#include "runtime/VAK_Error.h"

namespace {

const std::uint8_t* bytesIfSized(const std::vector<unsigned char>& data, std::size_t size)
{
    return data.size() == size ? data.data() : nullptr;
}

} // namespace

VAK_FirmwareSet::Image VAK_FirmwareSet::getImage(VAK_FirmwareChannel channel) const
{
    const auto index = static_cast<std::size_t>(channel);
    return index < images.size() ? images[index] : Image();
}

const std::uint8_t* VAK_FirmwareSet::getBytes(VAK_FirmwareChannel channel) const
{
    const std::uint32_t size = getImage(channel).size;
    if (size == 0) return nullptr;
    return bytesIfSized(VAK_MakerData::firmwareImage(productType, static_cast<int>(channel), size), size);
}

const std::uint8_t* VAK_FirmwareSet::getHeader(VAK_FirmwareChannel channel) const
{
    if (getImage(channel).size == 0 || headerSize == 0) return nullptr;
    return bytesIfSized(VAK_MakerData::firmwareHeader(productType, static_cast<int>(channel), headerSize), headerSize);
}

bool VAK_FirmwareSet::checkWritable(VAK_FirmwareChannel channel) const
{
    if (VAK_MakerData::mayWriteFirmware() && getBytes(channel) && (headerSize == 0 || getHeader(channel))) return true;
    createError(getImage(channel).size == 0 ? VAK_InvalidArgument : VAK_MakerDataMissing);
    return false;
}
