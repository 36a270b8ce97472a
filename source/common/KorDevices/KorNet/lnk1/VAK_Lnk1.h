#pragma once

#include "KorDevices/KorNet/session/VAK_KorNetDevice.h"
#include "KorDevices/models/MemoryTest.h"
#include "StandAlone/transfer/VAK_CsaForCsaDevices.h"
#include "devices/interfaces/VAK_RtcInterface.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

struct Lnk1Parameters;

// The Lnk1: one output, a show memory for a computed image, a clock and a fixed address. Unlike the newer models it
// lets its parameter block be read and written over Ethernet, but read only every 300 ms: a question that comes sooner
// fails with VAK_TryAgain, a change waits.
class VAK_Lnk1 : public VAK_KorNetDevice, public VAK_CsaForCsaDevices, public VAK_RtcInterface
{
public:
    VAK_Lnk1(VAK_KorNetBus& bus, const KorNetRecord& record);

    // VAK_KorNetDevice
    bool getHardwareInfo() override { return false; }

    // VAK_KorDevice
    bool setMode(int mode) override;
    bool updateParameters(bool full) override;

    // VAK_KorSettingsInterface, VAK_SettingItemChanger
    bool commitSettings() override;
    bool reloadSettings() override;
    bool readParameterBlock(void* buffer, std::size_t length) override;
    bool writeParameterBlock(const void* data, std::size_t length) override;
    void readItemValue(int id, VAK_Variant* value) override;
    void writeItemValue(int id, const VAK_Variant& value) override;

    // VAK_FirmwareManagementInterface: the library has no image.
    std::uint16_t getEmbeddedFirmwareVersion(VAK_FirmwareChannel) override { return getMaxFirmwareVersion(); }
    std::int64_t getEmbeddedFirmwareBuildTime(VAK_FirmwareChannel) override { return notSupported(); }

    // VAK_EthernetInterface
    bool canSetAddress() override { return isOpen(); }
    Capabilities getCapabilities() override { return {false, false, true}; }
    bool getConfiguration(Configuration& configuration) override;
    // Returns when the device is open at its new address. Call it without the device's lock.
    bool setConfiguration(const Configuration& configuration) override;
    // Asks over the command link.
    bool locateOnNetwork(std::uint64_t* microseconds = nullptr) override;

    // VAK_DmxComputedStandAloneInterface
    std::uint64_t readMemorySize() override;
    bool startTest() override { return startMemoryTest(*this); }
    bool stopTest() override { return stopMemoryTest(*this); }

    // VAK_RtcInterface
    bool getDateTime(VAK_RtcDateTime& dateTime) override;
    bool setDateTime(const VAK_RtcDateTime& dateTime) override;
    bool isSunriseSunsetSupported() override { return false; }
    bool getSunriseSunsetParam(int&, double&, double&) override { return notSupported(); }
    bool setSunriseSunsetParam(int, double, double) override { return notSupported(); }
    bool getDaylightSavingDates(std::uint8_t&, std::uint8_t&, std::uint8_t&, std::uint8_t&) override
    {
        return notSupported();
    }
    bool setDaylightSavingDates(std::uint8_t, std::uint8_t, std::uint8_t, std::uint8_t) override
    {
        return notSupported();
    }

protected:
    bool connect(bool full) override;
    bool initialize(bool full) override;
    void setPoolAnswer(const KorNet::Answer& answer) override;
    bool showsBusyState() override { return false; }
    void buildSettings() override;
    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;

    bool writeShowImage(const VAK_ByteArray& image) override;
    bool readShowImage(VAK_ByteArray& image) override;

private:
    class VAK_Lnk1DmxUniverse;

    // With the device lock held.
    bool requestParameters(KorNet::Bytes& answer);
    bool readFresh(Lnk1Parameters& block);
    bool write(const Lnk1Parameters& block);
    bool store(const Lnk1Parameters& block);
    bool readImageChunk(std::size_t index, KorNet::Bytes& answer);

    // Guarded by the device lock.
    VAK_ElapsedTimer sinceBlockRead;
    bool blockChecked = false; // since the last change of mode; a discovery answer doesn't count
};
