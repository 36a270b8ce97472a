#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The library's fixed vocabulary: names and texts that reach users, devices and stored ids. They stand as the devices
// and earlier versions of the program know them, misspellings included: correcting one breaks what was stored with it.
// (Error texts stand with VAK_Error.) The tables are constant and read from any thread.
namespace VAK_Tables {

// What a device reports as its product type. The `...Bootloader` types are the same product while it takes new
// firmware.
enum ProductType : int {
    Unknown = 0,
    Lnk1 = 3,
    Kavel5A = 6,
    Kavel5C = 7,
    Kavel6A = 8,
    Kavel6C = 9,
    Kavel6D = 10,
    Kavel7ABootloader = 11,
    Kavel7A = 12,
    Kavel7BBootloader = 13,
    Kavel7B = 14,
    Kavel7CBootloader = 15,
    Kavel7C = 16,
    Kavel8ABootloader = 17,
    Kavel8A = 18,
    Kavel8CBootloader = 19,
    Kavel8C = 20,
    Kavel9A = 21,
    Kavel9ABootloader = 22,
    Kavel9B = 23,
    Kavel9BBootloader = 24,
    Kavel9C = 25,
    Kavel9CBootloader = 26,
    Kavel9D = 27,
    Kavel9DBootloader = 28,
    Bront1A1K = 29,
    Bront1A1KBootloader = 30,
    Bront1A = 31,
    Bront1ABootloader = 32,
    Bront1B = 33,
    Bront1BBootloader = 34,
    Bront2A = 35,
    Bront2ABootloader = 36,
    Bront2B = 37,
    Bront2BBootloader = 38,
    Bront2C = 39,
    Bront2CBootloader = 40,
    Bront3A = 41,
    Bront3ABootloader = 42,
    ArtNetDevice = 43,
    Mokki1ABootloader = 44,
    Mokki1A = 45,
};

struct TimeZone
{
    const char* abbreviation;
    const char* name;
    const char* offsetText;
    int minutes; // east of Greenwich
};

// A label that the keypad with a display shows in place of its English one: a BMP file, 16 bits a pixel.
struct KeypadPicture
{
    const unsigned char* data;
    std::int32_t size;
    const char* fileName;
};

// Part of the devices' unique ids. Numbers outside the table read as product type 0.
std::string productTypeName(int productType);
std::string busTypeName(int busType);
// The model code of the Ethernet discovery; "Unkown Device" for a code that isn't known.
std::string ethernetModelName(int modelCode);

// Day and month of a time trigger, month * 100 + day: 332 is every Sunday (day 32) in March. A month or day
// without a name is given by its number.
std::string dayMonthText(std::uint16_t value);

const std::vector<TimeZone>& timeZones();
// Row of the first time zone with this offset, -1 when there is none.
int findTimeZone(int minutes);

// Timings of the DMX512 signal that a user can choose by name, in microseconds.
struct DmxTimingPreset
{
    const char* name;
    int frameSpacing;
    int breakTime;
    int markAfterBreak;
    int interSlotTime;
};
const std::vector<DmxTimingPreset>& dmxTimingPresets();

// Names of the firmware images that a model carries, by release channel (0 to 2; empty for others).
std::string firmwareTypeName(int channel);
std::string bront3AFirmwareTypeName(int channel);

// Files in a device's storage. The backslash is the device's own.
constexpr const char* kConfigurationFile = "Show1\\conf.ini";
constexpr const char* kInfraredFile = "ir.ini";

// The font for texts on device displays. The application sets it once at start-up, before any device is opened.
const std::string& fontPath();
void setFontPath(const std::string& path);

// Remote control: a key's number is its place in the list.
const std::vector<std::string>& bront3AKeyNames();
const std::vector<std::string>& bront3AStatusNames();
const std::vector<std::string>& kavel7CKeyNames();
const std::vector<std::string>& kavel7CStatusNames();

const std::vector<KeypadPicture>& keypadPictures();

// Names of published Art-Net codes; empty for a code that isn't known.
std::string artNetPortKind(int code);
std::string artNetNodeKind(int code);
// The manufacturer name that the virtual Art-Net node reports.
constexpr const char* kArtNetManufacturerCode = "ZQ";

} // namespace VAK_Tables
