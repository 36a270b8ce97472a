#pragma once

#include "runtime/VAK_WString.h"

#include <cstdint>

// What an interface knows about one channel of its show: whether it fades, whether it is an intensity, and which colour
// it mixes. A value.
class VAK_ChannelSetting
{
public:
    // The colour types, numbered as in the fixture library.
    enum Type : int { NoColor = 0, Red = 25, Green, Blue, Cyan, Magenta, Yellow, WhiteOrAmber };

    int channelType() const { return type; }
    void setChannelType(int value) { type = value; }
    // The channel follows the fade of a step; otherwise it jumps.
    bool flag7() const { return fade; }
    void setFlag7(bool value) { fade = value; }
    // The channel is scaled by the dimmer.
    bool flag6() const { return intensity; }
    void setFlag6(bool value) { intensity = value; }
    // Kept as it was read.
    bool flag2() const { return option2; }
    void setFlag2(bool value) { option2 = value; }

    // For WhiteOrAmber: the colours at both ends of the channel (red in the lowest byte), its name, and their place in
    // the show's colour table.
    std::uint32_t colorMin() const { return minimumColor; }
    void setColorMin(std::uint32_t color) { minimumColor = color; }
    std::uint32_t colorMax() const { return maximumColor; }
    void setColorMax(std::uint32_t color) { maximumColor = color; }
    const VAK_WString& name() const { return colorName; }
    void setName(const VAK_WString& name) { colorName = name; }
    std::uint16_t colorIndex() const { return tableIndex; }
    void setColorIndex(std::uint16_t index) { tableIndex = index; }

    // The option byte knows red, green and blue only; a byte without them leaves the type as it is.
    std::uint8_t toOptionByte() const;
    void setOptionByte(std::uint8_t byte);
    // The longer form of file-set version 3.
    std::uint64_t toRecord() const;

private:
    int type = NoColor;
    bool fade = false;
    bool intensity = false;
    bool option2 = false;
    std::uint16_t tableIndex = 0;
    std::uint32_t minimumColor = 0;
    std::uint32_t maximumColor = 0;
    VAK_WString colorName;
};
