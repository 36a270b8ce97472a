#pragma once

#include "KorDevices/settings/ConfigurationFile.h"
#include "devices/kor/VAK_KorDmxDevice.h"
#include "devices/kor/VAK_TobrinSettings.h"
#include "runtime/values/VAK_SettingItemChanger.h"

#include <cstddef>
#include <cstdint>
#include <vector>

// What the Kavel7A and Kavel7B are, however they are reached: their settings, and where these lie in the parameter
// block and the configuration file. The device classes derive from it and from their transport. Used by one thread at a
// time.
class VAK_Kavel7Model : public virtual VAK_KorDmxDevice, public VAK_TobrinSettings, public VAK_SettingItemChanger
{
public:
    // VAK_Device
    std::string getSvgPicture() override;

    // VAK_KorSettingsInterface
    bool commitSettings() override;
    bool reloadSettings() override;

    // VAK_KorDevice
    bool updateParameters(bool full) override;

    // VAK_SettingItemChanger
    void readItemValue(int id, VAK_Variant* value) override;
    void writeItemValue(int id, const VAK_Variant& value) override;

protected:
    explicit VAK_Kavel7Model(std::size_t parameterBlockSize);

    void buildSettings() override;
    void storeDmxTiming(unsigned universe, const VAK_DmxTimingRecord& timing) override;

private:
    void ensureConfigurationLoaded();
    void writeConfiguration(int id, const VAK_Variant& value);
    // A forced fade has a duration; the item for it can be used only then.
    bool isFadeForced() const;
    void forceFade(bool forced);
    void showForcedFade();

    std::vector<std::uint8_t> parameters;
    ConfigurationFile configuration;
    bool restartDue = false; // the device takes up what was written to it when it starts
};
