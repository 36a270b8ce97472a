#include "devices/kor/VAK_MakerData.h"

#include <atomic>
#include <cstddef>

namespace {

std::atomic<bool> standInsAccepted{false};

constexpr bool kInfraredTableIsStandIn = true;
constexpr bool kFirmwareIsStandIn = true;
constexpr std::size_t kLongestFirmware = 470152;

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

const unsigned char* firmwareImage(int, int)
{
    static const auto& image = *new std::vector<unsigned char>(kLongestFirmware, 0x5A);
    return image.data();
}

bool mayWriteFirmware()
{
    return !kFirmwareIsStandIn || standInsAccepted;
}

} // namespace VAK_MakerData
