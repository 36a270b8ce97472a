#pragma once

#include "devices/interfaces/VAK_RtcInterface.h"
#include "runtime/VAK_Object.h"

#include <cstdint>

class VAK_KorDevice;
class VAK_KorSettingsInterface;
class VAK_SettingItem;
class VAK_SettingItemChanger;

// The clock of one of the maker's devices: time zone, place and daylight-saving dates are setting items of the device
// and reach it with its settings. USB and Ethernet clocks derive from it and add the clock itself. A part of its
// device.
class VAK_KorRtc : public virtual VAK_RtcInterface, public virtual VAK_Object
{
public:
    // Ids of the setting items, which the models read and write.
    enum ItemId : int { TimeZoneItem = 2, LatitudeItem = 3, LongitudeItem = 4, SummerDstItem = 5, WinterDstItem = 6 };

    explicit VAK_KorRtc(VAK_KorDevice* device);

    // The device model calls it while it builds its settings; `changer` keeps the values.
    void addRtcSettingItems(VAK_SettingItemChanger* changer);

    bool isSunriseSunsetSupported() override { return true; }
    bool getSunriseSunsetParam(int& timeZone, double& latitude, double& longitude) override;
    bool setSunriseSunsetParam(int timeZone, double latitude, double longitude) override;
    bool getDaylightSavingDates(std::uint8_t& summerDay, std::uint8_t& summerMonth, std::uint8_t& winterDay,
                                std::uint8_t& winterMonth) override;
    bool setDaylightSavingDates(std::uint8_t summerDay, std::uint8_t summerMonth, std::uint8_t winterDay,
                                std::uint8_t winterMonth) override;

private:
    VAK_KorSettingsInterface* settings() const;
    // Null, mostly with VAK_NotSupported, when the device has no such item of this type.
    VAK_SettingItem* findItem(ItemId id, int type) const;
    bool readItem(ItemId id, int type, VAK_Variant& value) const;
    bool writeItem(ItemId id, const VAK_Variant& value);

    VAK_KorDevice* device;
};
