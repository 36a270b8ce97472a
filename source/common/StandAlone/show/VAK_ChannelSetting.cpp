/*
 * Packs a channel's settings into an option byte or a wider record, and reads the option byte
 * back. The colour shares that byte as one bit for each of three types, so other types can't be
 * told from it.
 */
#include "StandAlone/show/VAK_ChannelSetting.h"

namespace {

constexpr std::uint8_t kFadeBit = 0x80;
constexpr std::uint8_t kIntensityBit = 0x40;
constexpr std::uint8_t kOption2Bit = 0x04;

constexpr struct
{
    int type;
    std::uint8_t bit;
} kColorBits[] = {{VAK_ChannelSetting::Red, 0x20}, {VAK_ChannelSetting::Green, 0x10}, {VAK_ChannelSetting::Blue, 0x08}};

} // namespace

std::uint8_t VAK_ChannelSetting::toOptionByte() const
{
    std::uint8_t byte = (fade ? kFadeBit : 0) | (intensity ? kIntensityBit : 0) | (option2 ? kOption2Bit : 0);
    for (const auto& color : kColorBits)
        if (type == color.type) byte |= color.bit;
    return byte;
}

void VAK_ChannelSetting::setOptionByte(std::uint8_t byte)
{
    fade = byte & kFadeBit;
    intensity = byte & kIntensityBit;
    option2 = byte & kOption2Bit;
    for (const auto& color : kColorBits) {
        // Red is tested first and wins if several bits are set. With none set, the type stays as
        // it was.
        if (byte & color.bit) {
            type = color.type;
            return;
        }
    }
}

std::uint64_t VAK_ChannelSetting::toRecord() const
{
    // The type has its own byte, so the colour bits are masked out. Both flags, type 2 and table 5
    // give 0x502C0.
    return (toOptionByte() & (kFadeBit | kIntensityBit)) | (type & 0xFF) << 8 | std::uint64_t(tableIndex) << 16;
}
