#include "KorDevices/models/DescribedDevice.h"

#include "runtime/VAK_Error.h"

DescribedDevice::DescribedDevice(const ModelDescription& model) : VAK_Object("DescribedDevice"), model(model) {}

std::string DescribedDevice::getSvgPicture()
{
    return model.picture ? model.picture : VAK_KorDmxDevice::getSvgPicture();
}

bool DescribedDevice::hasSettings()
{
    return model.commit.write != ModelDescription::BlockWrite::Unsupported &&
           getFirmwareVersion() >= model.settingsFirmwareVersion;
}

bool DescribedDevice::hasInterface(int id)
{
    return (id != VAK_KorSettingsInterfaceId || hasSettings()) && VAK_KorDmxDevice::hasInterface(id);
}

const std::uint8_t* DescribedDevice::getFirmwareImage(VAK_FirmwareChannel channel)
{
    return model.firmware.getBytes(channel);
}

const std::uint8_t* DescribedDevice::getFirmwareHeader(VAK_FirmwareChannel channel)
{
    return model.firmware.getHeader(channel);
}

std::uint32_t DescribedDevice::getFirmwareImageSize(VAK_FirmwareChannel channel)
{
    return model.firmware.getImage(channel).size;
}

std::uint16_t DescribedDevice::getEmbeddedFirmwareVersion(VAK_FirmwareChannel channel)
{
    return model.firmware.getImage(channel).version;
}

std::int64_t DescribedDevice::getEmbeddedFirmwareBuildTime(VAK_FirmwareChannel channel)
{
    return model.firmware.getImage(channel).buildTime;
}

std::string DescribedDevice::getFirmwareChannelName(VAK_FirmwareChannel channel)
{
    if (model.firmware.getImage(channel).size == 0) return {};
    return VAK_Tables::firmwareTypeName(static_cast<int>(channel));
}

std::unique_ptr<VAK_DmxUniverse> DescribedDevice::createUniverse(unsigned index)
{
    if (index < model.universes.count) return makeUniverse(index, model.universes.capabilities[index]);
    createError(VAK_UsageError);
    return nullptr;
}
