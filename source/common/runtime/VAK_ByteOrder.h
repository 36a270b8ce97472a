#pragma once

#include <cstdint>

// 16-bit values in the byte order that a device's memory asks for; another order than these two gives 0.
enum VAK_ByteOrder : int { LowByteFirst = 0, HighByteFirst = 1 };

constexpr uint8_t firstByteOf(uint16_t value, int order)
{
    return order == LowByteFirst ? value & 0xFF : order == HighByteFirst ? value >> 8 : 0;
}

constexpr uint8_t secondByteOf(uint16_t value, int order)
{
    return order == LowByteFirst ? value >> 8 : order == HighByteFirst ? value & 0xFF : 0;
}

constexpr uint16_t wordFromBytes(uint8_t first, uint8_t second, int order)
{
    return order == LowByteFirst ? second << 8 | first : order == HighByteFirst ? first << 8 | second : 0;
}
