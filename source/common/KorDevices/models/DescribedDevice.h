#pragma once

#include "KorDevices/models/ModelDescription.h"
#include "StandAlone/transfer/VAK_CsaSpecification.h"
#include "devices/kor/VAK_KorDmxDevice.h"

// Returns what is constant about a device from the description of its model.
class DescribedDevice : public virtual VAK_KorDmxDevice, public virtual VAK_CsaSpecification
{
public:
    const ModelDescription& getModel() const { return model; }

    // VAK_Device
    int getProductType() override { return model.productType; }
    std::string getSvgPicture() override;
    bool hasInterface(int id) override;

    // VAK_KorDevice
    std::uint32_t getSerialNumberMin() override { return model.serialNumbers.first; }
    std::uint32_t getSerialNumberMax() override { return model.serialNumbers.last; }
    std::uint16_t getMinFirmwareVersion() override { return model.firmware.minVersion; }
    std::uint16_t getMaxFirmwareVersion() override { return model.firmware.maxVersion; }
    const std::uint8_t* getFirmwareImage(VAK_FirmwareChannel channel) override;
    const std::uint8_t* getFirmwareHeader(VAK_FirmwareChannel channel) override;
    std::uint32_t getFirmwareHeaderSize() override { return model.firmware.headerSize; }
    std::uint32_t getFirmwareImageSize(VAK_FirmwareChannel channel) override;

    // VAK_FirmwareManagementInterface
    std::uint16_t getEmbeddedFirmwareVersion(VAK_FirmwareChannel channel) override;
    std::int64_t getEmbeddedFirmwareBuildTime(VAK_FirmwareChannel channel) override;
    std::string getFirmwareChannelName(VAK_FirmwareChannel channel) override;

    // VAK_CsaSpecification
    const StandAloneLimits& getStandAloneLimits() const override { return model.standAlone; }

    // VAK_DmxIoInterface
    unsigned getUniverseCount() override { return model.universes.count; }

protected:
    // The description is a constant.
    explicit DescribedDevice(const ModelDescription& model);

    // Whether the model has settings with the firmware that this device runs.
    bool hasSettings();

    // Makes a universe that the model has. Must not take the device's lock.
    virtual std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) = 0;

private:
    std::unique_ptr<VAK_DmxUniverse> createUniverse(unsigned index) final;

    const ModelDescription& model;
};
