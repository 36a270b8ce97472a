#include "devices/kor/VAK_KorRtc.h"

#include "devices/kor/VAK_KorDevice.h"
#include "runtime/VAK_Error.h"

namespace {

constexpr int kGreatestOffset = 720; // minutes

} // namespace

VAK_KorRtc::VAK_KorRtc(VAK_KorDevice* device) : VAK_Object("VAK_KorRtc"), device(device) {}

void VAK_KorRtc::addRtcSettingItems(VAK_SettingItemChanger* changer)
{
    VAK_KorSettingsInterface* target = settings();
    if (!target) return;
    const auto add = [&](ItemId id, const char* name, int type) {
        target->addSettingItem(new VAK_SettingItem(id, changer, "RTC", name, "", type));
    };
    add(LongitudeItem, "Longitude", VAK_VariantType::Double);
    add(LatitudeItem, "Latitude", VAK_VariantType::Double);
    target->addSettingItem(new VAK_SettingItem(TimeZoneItem, changer, "RTC", "Time Zone", "min", VAK_VariantType::Int,
                                               -kGreatestOffset, kGreatestOffset));
    add(SummerDstItem, "Summer DST", VAK_VariantType::DayMonth);
    add(WinterDstItem, "Winter DST", VAK_VariantType::DayMonth);
}

bool VAK_KorRtc::getSunriseSunsetParam(int& timeZone, double& latitude, double& longitude)
{
    if (!device->updateParameters(true)) return false;
    VAK_Variant zone;
    VAK_Variant north;
    VAK_Variant east;
    if (!readItem(TimeZoneItem, VAK_VariantType::Int, zone) ||
        !readItem(LatitudeItem, VAK_VariantType::Double, north) ||
        !readItem(LongitudeItem, VAK_VariantType::Double, east))
        return false;
    timeZone = zone.toInt();
    latitude = north.toDouble();
    longitude = east.toDouble();
    return true;
}

bool VAK_KorRtc::setSunriseSunsetParam(int timeZone, double latitude, double longitude)
{
    return writeItem(TimeZoneItem, timeZone) && writeItem(LatitudeItem, latitude) &&
           writeItem(LongitudeItem, longitude) && settings()->commitSettings();
}

bool VAK_KorRtc::getDaylightSavingDates(std::uint8_t& summerDay, std::uint8_t& summerMonth, std::uint8_t& winterDay,
                                        std::uint8_t& winterMonth)
{
    device->updateParameters(true); // without an answer, what is known already stands
    VAK_Variant summer;
    VAK_Variant winter;
    if (!readItem(SummerDstItem, VAK_VariantType::DayMonth, summer) ||
        !readItem(WinterDstItem, VAK_VariantType::DayMonth, winter))
        return false;
    summerDay = static_cast<std::uint8_t>(summer.toDayMonth().day);
    summerMonth = static_cast<std::uint8_t>(summer.toDayMonth().month);
    winterDay = static_cast<std::uint8_t>(winter.toDayMonth().day);
    winterMonth = static_cast<std::uint8_t>(winter.toDayMonth().month);
    return true;
}

bool VAK_KorRtc::setDaylightSavingDates(std::uint8_t summerDay, std::uint8_t summerMonth, std::uint8_t winterDay,
                                        std::uint8_t winterMonth)
{
    return writeItem(SummerDstItem, VAK_DayMonth{summerDay, summerMonth}) &&
           writeItem(WinterDstItem, VAK_DayMonth{winterDay, winterMonth}) && settings()->commitSettings();
}

VAK_KorSettingsInterface* VAK_KorRtc::settings() const
{
    return device->findInterface<VAK_KorSettingsInterface>();
}

VAK_SettingItem* VAK_KorRtc::findItem(ItemId id, int type) const
{
    VAK_KorSettingsInterface* source = settings();
    if (!source) return nullptr;
    VAK_SettingItem* item = source->getSettingItemById(id);
    if (item && item->getType() == type) return item;
    if (id != LatitudeItem && id != LongitudeItem)
        logError("[VAK_UsbRtc::getSunriseSunsetParam] SUID_TimeZone not suported");
    createError(VAK_NotSupported);
    return nullptr;
}

bool VAK_KorRtc::readItem(ItemId id, int type, VAK_Variant& value) const
{
    const VAK_SettingItem* item = findItem(id, type);
    if (item) value = item->getValue();
    return item;
}

bool VAK_KorRtc::writeItem(ItemId id, const VAK_Variant& value)
{
    VAK_SettingItem* item = findItem(id, value.getType());
    if (item) item->setValue(value, true);
    return item;
}
