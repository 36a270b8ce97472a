#pragma once

#include <cstddef>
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

// Numbers of up to eight bytes, the lowest first, as devices and their files keep them.
constexpr uint64_t readLowByteFirst(const uint8_t* bytes, std::size_t size)
{
    uint64_t number = 0;
    while (size > 0)
        number = number << 8 | bytes[--size];
    return number;
}

constexpr void writeLowByteFirst(uint8_t* bytes, std::size_t size, uint64_t number)
{
    for (std::size_t i = 0; i < size; ++i)
        bytes[i] = static_cast<uint8_t>(number >> 8 * i);
}
