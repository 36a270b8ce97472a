#pragma once

#include "StandAlone/show/VAK_ByteArray.h"

// CRC-16/CCITT-FALSE, by which an interface checks a file that it is sent.
class VAK_CRC
{
public:
    static constexpr std::uint16_t kStart = 0xFFFF;

    static std::uint16_t updateByte(std::uint8_t byte, std::uint16_t crc);
    // For data that comes in pieces, pass the result of the piece before.
    static std::uint16_t compute(const void* data, std::size_t length, std::uint16_t crc = kStart);
    static std::uint16_t compute(const VAK_ByteArray& bytes) { return compute(bytes.data(), bytes.size()); }
};
