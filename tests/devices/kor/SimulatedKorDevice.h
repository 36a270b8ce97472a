#pragma once

#include "devices/kor/VAK_KorDmxDevice.h"
#include "runtime/VAK_Tables.h"
#include "simulators/SimulatedFileStore.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

// One of the maker's interfaces in memory: `stored` is what the hardware holds, the rest what a model would keep of it.
// Its clock and network settings are kept as values by id.
class SimulatedKorDevice : public VAK_KorDmxDevice, public VAK_SettingItemChanger, public SimulatedFileStore
{
public:
    static constexpr std::size_t kBlockSize = 40;

    SimulatedKorDevice() : VAK_Object("SimulatedKorDevice")
    {
        setFirmwareVersion(0x0120);
        const std::uint32_t serialNumber = 100123;
        std::memcpy(stored.data(), &serialNumber, sizeof serialNumber);
        std::memcpy(stored.data() + 12, "HALL", 5);
    }

    using VAK_KorDevice::clearErasedParameters;
    using VAK_KorDevice::setFirmwareVersion;

    // The hardware
    std::array<std::uint8_t, kBlockSize> stored{};
    bool hasFileStore = true;
    bool acceptsProtocol = false;
    int reads = 0;
    int writes = 0;
    int protocolQueries = 0;

    // The model
    std::array<std::uint8_t, kBlockSize> block{};
    std::map<int, VAK_Variant> values;
    std::uint16_t minimumVersion = 0x0110;
    std::uint16_t maximumVersion = 0x0130;
    std::uint16_t embeddedVersion = 0x0125;
    std::vector<std::uint8_t> image = std::vector<std::uint8_t>(1000, 0x5A);
    std::uint32_t greatestSerialNumber = UINT32_MAX;
    std::vector<VAK_DmxTimingRecord> timings;
    std::vector<std::unique_ptr<VAK_DmxUniverse>> universesToCreate;
    std::function<void()> onBuildSettings = [] {};

    // VAK_Device
    int getProductType() override { return VAK_Tables::Kavel9D; }
    int getBusType() override { return 0; }
    bool hasInterface(int id) override
    {
        return id == VAK_FileStoreInterfaceId ? hasFileStore : VAK_KorDmxDevice::hasInterface(id);
    }
    VAK_Interface* getInterface(int id) override
    {
        return id == VAK_FileStoreInterfaceId ? static_cast<VAK_FileManagerInterface*>(this)
                                              : VAK_KorDmxDevice::getInterface(id);
    }

    // VAK_KorDevice
    bool canQueryProtocolSupport() override { return true; }
    bool queryProtocolSupport(bool& accepted) override
    {
        ++protocolQueries;
        accepted = acceptsProtocol;
        return true;
    }
    bool checkTransferReady(bool) override { return isCommunicationOpen(); }
    bool updateParameters(bool) override { return loadParameterBlock(block.data(), block.size()); }
    const std::uint8_t* getFirmwareImage(VAK_FirmwareChannel) override
    {
        return image.empty() ? nullptr : image.data();
    }
    const std::uint8_t* getFirmwareHeader(VAK_FirmwareChannel) override { return header.data(); }
    std::uint32_t getFirmwareImageSize(VAK_FirmwareChannel) override { return image.size(); }
    std::uint16_t getMinFirmwareVersion() override { return minimumVersion; }
    std::uint16_t getMaxFirmwareVersion() override { return maximumVersion; }
    std::uint32_t getSerialNumberMax() override { return greatestSerialNumber; }

    // VAK_KorSettingsInterface
    bool commitSettings() override { return !areParametersChanged() || writeParameters(block.data(), block.size()); }
    bool writeParameterBlock(const void* data, std::size_t length) override
    {
        ++writes;
        std::memcpy(stored.data(), data, length);
        return true;
    }
    bool readParameterBlock(void* buffer, std::size_t length) override
    {
        ++reads;
        std::memcpy(buffer, stored.data(), length);
        return true;
    }

    // VAK_FirmwareManagementInterface
    std::int64_t getFirmwareBuildTime() override { return 0; }
    std::uint16_t getEmbeddedFirmwareVersion(VAK_FirmwareChannel) override { return embeddedVersion; }
    std::int64_t getEmbeddedFirmwareBuildTime(VAK_FirmwareChannel) override { return 0; }
    bool isFirmwareUpdateSupported() override { return false; }
    bool updateFirmware(VAK_FirmwareChannel) override { return false; }
    bool sendBootloaderRequest(bool) override { return false; }
    VAK_Device* enterBootloader(bool) override { return nullptr; }
    std::string getFirmwareChannelName(VAK_FirmwareChannel) override { return {}; }

    // VAK_DmxIoInterface
    unsigned getUniverseCount() override { return universeCount; }
    bool isDmxReady() override { return true; }

    // VAK_SettingItemChanger
    void readItemValue(int id, VAK_Variant* value) override
    {
        if (values.count(id) != 0) *value = values[id];
    }
    void writeItemValue(int id, const VAK_Variant& value) override
    {
        values[id] = value;
        setParametersChanged();
    }

    unsigned universeCount = 0;

protected:
    void buildSettings() override { onBuildSettings(); }
    std::unique_ptr<VAK_DmxUniverse> createUniverse(unsigned index) override
    {
        return std::move(universesToCreate.at(index));
    }
    void storeDmxTiming(unsigned, const VAK_DmxTimingRecord& timing) override
    {
        timings.push_back(timing);
        setParametersChanged();
    }

private:
    std::array<std::uint8_t, kFirmwareHeaderSize> header{};
};
