#include "runtime/VAK_Tables.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr const char* kProductTypeNames[] = {"Unkown",
                                             "KAVEL1BIS-NOT SUPORTED",
                                             "KAVEL2-NOT SUPORTED",
                                             "LNK1",
                                             "KAVEL4W-NOT SUPORTED",
                                             "KAVEL5PROD-NOT SUPORTED",
                                             "KAVEL5A",
                                             "KAVEL5C",
                                             "KAVEL6A",
                                             "KAVEL6C",
                                             "KAVEL6D",
                                             "KAVEL7A_BL",
                                             "KAVEL7A",
                                             "KAVEL7B_BL",
                                             "KAVEL7B",
                                             "KAVEL7C_BL",
                                             "KAVEL7C",
                                             "KAVEL8A_BL",
                                             "KAVEL8A",
                                             "KAVEL8C_BL",
                                             "KAVEL8C",
                                             "KAVEL9A",
                                             "KAVEL9A_BL",
                                             "KAVEL9B",
                                             "KAVEL9B_BL",
                                             "KAVEL9C",
                                             "KAVEL9C_BL",
                                             "KAVEL9D",
                                             "KAVEL9D_BL",
                                             "BRONT1A1K",
                                             "BRONT1A1K_BL",
                                             "BRONT1",
                                             "BRONT1_BL",
                                             "BRONT1B",
                                             "BRONT1B_BL",
                                             "BRONT2",
                                             "BRONT2_BL",
                                             "BRONT2B",
                                             "BRONT2B_BL",
                                             "BRONT2C",
                                             "BRONT2C_BL",
                                             "BRONT3",
                                             "BRONT3_BL",
                                             "ART NET DEVICE",
                                             "MOKKI1A_BL",
                                             "MOKKI1A"};

constexpr const char* kBusTypeNames[] = {"KorUsb", "KorUsb-Secondary", "KorNet", "Artnet"};

constexpr const char* kEthernetModelNames[] = {"LNK1", "BRONT1", "BRONT3", "KAVEL7B", "KAVEL7C"};

constexpr const char* kMonthTexts[] = {"EveryMonth", "January", "February",  "March",   "April",    "May",     "June",
                                       "July",       "August",  "September", "October", "November", "December"};

// The day texts from 32 on.
constexpr const char* kWeekdayTexts[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

constexpr const char* kFirmwareTypeNames[] = {"STABLE", "BETA", "TESTING"};
constexpr const char* kBront3AFirmwareTypeNames[] = {"CURRENT", "PREVIOUS VERSION", "BETA"};

constexpr const char* kArtNetPortKinds[] = {"Dmx512", "Midi", "Avbn", "Color", "Adb ", "ArtNet"};

constexpr const char* kArtNetNodeKinds[] = {
    "Node",          "Controller (ligting console)",      "Media Server", "Network routing Device",
    "Backup device", "Configuration or Diagnostic tools", "Visualiser"};

template <std::size_t size>
std::string textAt(const char* const (&table)[size], int index, const char* otherwise = "")
{
    return index >= 0 && index < static_cast<int>(size) ? table[index] : otherwise;
}

std::string monthText(int month)
{
    const std::string name = textAt(kMonthTexts, month);
    return name.empty() ? "Month" + std::to_string(month) : name;
}

std::string dayText(int day)
{
    constexpr int firstWeekday = 32;
    if (day == 0) return "";
    const std::string weekday = textAt(kWeekdayTexts, day - firstWeekday);
    return weekday.empty() ? "Day" + std::to_string(day) : weekday;
}

std::string& storedFontPath()
{
    static auto* path = new std::string("font.ttc");
    return *path;
}

} // namespace

namespace VAK_Tables {

std::string productTypeName(int productType)
{
    return textAt(kProductTypeNames, productType, kProductTypeNames[Unknown]);
}

std::string busTypeName(int busType)
{
    return textAt(kBusTypeNames, busType);
}

std::string ethernetModelName(int modelCode)
{
    return textAt(kEthernetModelNames, modelCode, "Unkown Device");
}

std::string dayMonthText(std::uint16_t value)
{
    return monthText(value / 100) + " " + dayText(value % 100);
}

const std::vector<TimeZone>& timeZones()
{
    static const auto& zones = *new std::vector<TimeZone>{
        {"GMT", "Greenwich Mean Time", "GMT", 0},
        {"UTC", "Universal Coordinated Time", "GMT", 0},
        {"ECT", "European Central Time", "GMT+1:00", 60},
        {"EET", "Eastern European Time", "GMT+2:00", 120},
        {"ART", "(Arabic) Egypt Standard Time", "GMT+2:00", 120},
        {"EAT", "Eastern African Time", "GMT+3:00", 180},
        {"MET", "Middle East Time", "GMT+3:30", 210},
        {"NET", "Near East Time", "GMT+4:00", 240},
        {"PLT", "Pakistan Lahore Time", "GMT+5:00", 300},
        {"IST", "India Standard Time", "GMT+5:30", 330},
        {"BST", "Bangladesh Standard Time", "GMT+6:00", 360},
        {"VST", "Vietnam Standard Time", "GMT+7:00", 420},
        {"CTT", "China Taiwan Time", "GMT+8:00", 480},
        {"JST", "Japan Standard Time", "GMT+9:00", 540},
        {"ACT", "Australia Central Time", "GMT+9:30", 570},
        {"AET", "Australia Eastern Time", "GMT+10:00", 600},
        {"SST", "Solomon Standard Time", "GMT+11:00", 660},
        {"NST", "New Zealand Standard Time", "GMT+12:00", 720},
        {"MIT", "Midway Islands Time", "GMT-11:00", -660},
        {"HST", "Hawaii Standard Time", "GMT-10:00", -600},
        {"AST", "Alaska Standard Time", "GMT-9:00", -540},
        {"PST", "Pacific Standard Time", "GMT-8:00", -480},
        {"PNT", "Phoenix Standard Time", "GMT-7:00", -420},
        {"MST", "Mountain Standard Time", "GMT-7:00", -420},
        {"CST", "Central Standard Time", "GMT-6:00", -360},
        {"EST", "Eastern Standard Time", "GMT-5:00", -300},
        {"IET", "Indiana Eastern Standard Time", "GMT-5:00", -300},
        {"PRT", "Puerto Rico and US Virgin Islands Time", "GMT-4:00", -240},
        {"CNT", "Canada Newfoundland Time", "GMT-3:30", -210},
        {"AGT", "Argentina Standard Time", "GMT-3:00", -180},
        {"BET", "Brazil Eastern Time", "GMT-3:00", -180},
        {"CAT", "Central African Time", "GMT-1:00", -60},
    };
    return zones;
}

int findTimeZone(int minutes)
{
    const std::vector<TimeZone>& zones = timeZones();
    const auto zone =
        std::find_if(zones.begin(), zones.end(), [minutes](const TimeZone& row) { return row.minutes == minutes; });
    return zone != zones.end() ? static_cast<int>(zone - zones.begin()) : -1;
}

const std::vector<DmxTimingPreset>& dmxTimingPresets()
{
    static const auto& presets = *new std::vector<DmxTimingPreset>{
        {"Fast", 0, 90, 8, 0},
        {"Standard (recommended)", 1000, 176, 12, 4},
        {"Slow", 12000, 176, 30, 14},
    };
    return presets;
}

std::string firmwareTypeName(int channel)
{
    return textAt(kFirmwareTypeNames, channel);
}

std::string bront3AFirmwareTypeName(int channel)
{
    return textAt(kBront3AFirmwareTypeNames, channel);
}

const std::string& fontPath()
{
    return storedFontPath();
}

void setFontPath(const std::string& path)
{
    storedFontPath() = path;
}

const std::vector<std::string>& bront3AKeyNames()
{
    static const auto& names = *new std::vector<std::string>{"Set",    "OnOff", "Right",  "Scene", "Speed", "Hand",
                                                             "Cancel", "Left",  "Dimmer", "Color", "Slider"};
    return names;
}

const std::vector<std::string>& bront3AStatusNames()
{
    static const auto& names = *new std::vector<std::string>{"Version",
                                                             "SceneNumber",
                                                             "SceneName",
                                                             "ZoneNumber",
                                                             "ZoneName",
                                                             "DimmerValue",
                                                             "ColorValueR",
                                                             "ColorValueG",
                                                             "ColorValueB",
                                                             "SpeedValue",
                                                             "isSpeedIconVisible",
                                                             "isColorIconVisible",
                                                             "isDimmerIconVisible",
                                                             "RemoteClientCount",
                                                             "LiveModeIsActive",
                                                             "ScreenCurrent",
                                                             "LedStatusBin",
                                                             "ZoneCount",
                                                             "SceneState",
                                                             "SceneImgDisplayed",
                                                             "SceneImgFullScreen",
                                                             "ColorValue_1",
                                                             "ColorValue_2",
                                                             "ColorValue_3"};
    return names;
}

const std::vector<std::string>& kavel7CKeyNames()
{
    static const auto& names = *new std::vector<std::string>{"Next", "Preview", "Zone"};
    return names;
}

const std::vector<std::string>& kavel7CStatusNames()
{
    static const auto& names = *new std::vector<std::string>{
        "Version",     "SceneNumber", "ZoneNumber",        "DimmerValue",      "ColorValueR",   "ColorValueG",
        "ColorValueB", "SpeedValue",  "RemoteClientCount", "LiveModeIsActive", "ScreenCurrent", "ZoneCount"};
    return names;
}

std::string artNetPortKind(int code)
{
    return textAt(kArtNetPortKinds, code);
}

std::string artNetNodeKind(int code)
{
    return textAt(kArtNetNodeKinds, code);
}

} // namespace VAK_Tables
