#include "devices/kor/VAK_MakerData.h"

#include <atomic>
#include <map>
#include <mutex>
#include <tuple>

namespace {

std::atomic<bool> standInsAccepted{false};

constexpr bool kInfraredTableIsStandIn = true;
constexpr bool kKeysAreStandIns = true;
constexpr bool kFirmwareIsStandIn = true;

// Each record: 0x00 0x2C, then 31 timing codes out of 0x05, 0x06, 0x10 and 0x11. Here the codes spell the record's
// number.
std::vector<unsigned char> standInInfraredTable()
{
    constexpr int records = 41;
    constexpr int timingCodes = 31;
    constexpr unsigned char codes[] = {0x05, 0x06, 0x10, 0x11};
    std::vector<unsigned char> table;
    for (int record = 0; record < records; ++record) {
        table.insert(table.end(), {0x00, 0x2C});
        for (int code = 0; code < timingCodes; ++code)
            table.push_back(codes[record >> 2 * (code % 3) & 3]);
    }
    return table;
}

VAK_MakerData::KeyNumber smallNumber(unsigned bits, std::uint32_t value)
{
    VAK_MakerData::KeyNumber number(bits / 32);
    number.front() = value;
    return number;
}

// 2^bits - distance
VAK_MakerData::KeyNumber largeNumber(unsigned bits, std::uint32_t distance)
{
    VAK_MakerData::KeyNumber number(bits / 32, UINT32_MAX);
    number.front() -= distance - 1;
    return number;
}

// Differs from model to model and from page to page, so that a simulator can tell what was written where.
const std::vector<unsigned char>& standInFirmware(int productType, int channel, std::size_t size)
{
    static std::mutex mutex;
    static auto& made = *new std::map<std::tuple<int, int, std::size_t>, std::vector<unsigned char>>;
    const std::lock_guard<std::mutex> guard(mutex);
    std::vector<unsigned char>& bytes = made[{productType, channel, size}];
    for (std::size_t index = bytes.size(); index < size; ++index)
        bytes.push_back(static_cast<unsigned char>(3 * productType + channel + index % 251));
    return bytes;
}

} // namespace

namespace VAK_MakerData {

void acceptStandIns(bool accept)
{
    standInsAccepted = accept;
}

const std::vector<unsigned char>& infraredTable()
{
    static const auto& table = *new std::vector<unsigned char>(standInInfraredTable());
    return table;
}

bool mayWriteInfraredTable()
{
    return !kInfraredTableIsStandIn || standInsAccepted;
}

// The stand-ins are the two largest primes of each size and the curve's generator, so they keep nothing secret.
KeyGroup keyGroup(unsigned bits)
{
    return {largeNumber(bits, bits == 512 ? 629 : 179), smallNumber(bits, 2), smallNumber(bits, 65537)};
}

KeyNumber keyModulus(int, unsigned bits)
{
    return largeNumber(bits, bits == 512 ? 569 : 105);
}

const std::array<std::uint8_t, 33>& publicKey(int)
{
    static constexpr std::array<std::uint8_t, 33> key = {
        0x03, 0x6B, 0x17, 0xD1, 0xF2, 0xE1, 0x2C, 0x42, 0x47, 0xF8, 0xBC, 0xE6, 0xE5, 0x63, 0xA4, 0x40, 0xF2,
        0x77, 0x03, 0x7D, 0x81, 0x2D, 0xEB, 0x33, 0xA0, 0xF4, 0xA1, 0x39, 0x45, 0xD8, 0x98, 0xC2, 0x96};
    return key;
}

bool mayUseKeys()
{
    return !kKeysAreStandIns || standInsAccepted;
}

const std::vector<unsigned char>& firmwareImage(int productType, int channel, std::size_t expectedSize)
{
    return standInFirmware(productType, channel, expectedSize);
}

const std::vector<unsigned char>& firmwareHeader(int productType, int channel, std::size_t expectedSize)
{
    return standInFirmware(productType, channel, expectedSize);
}

bool mayWriteFirmware()
{
    return !kFirmwareIsStandIn || standInsAccepted;
}

} // namespace VAK_MakerData
