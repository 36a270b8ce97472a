/*
 * Computes a 16-bit CRC with one table lookup per byte; the table is built at compile time, so
 * there is nothing to set up before a call.
 */
#include "StandAlone/transfer/VAK_CRC.h"

#include <array>

namespace {

constexpr std::uint16_t kPolynomial = 0x1021;

constexpr auto kTable = [] {
    std::array<std::uint16_t, 256> table{};
    for (unsigned byte = 0; byte < table.size(); ++byte) {
        std::uint16_t crc = byte << 8;
        for (int bit = 0; bit < 8; ++bit)
            crc = crc & 0x8000 ? crc << 1 ^ kPolynomial : crc << 1;
        table[byte] = crc;
    }
    return table;
}();

} // namespace

std::uint16_t VAK_CRC::updateByte(std::uint8_t byte, std::uint16_t crc)
{
    // The high byte of the register picks the entry, and the return type drops what is shifted
    // past 16 bits.
    return crc << 8 ^ kTable[byte ^ crc >> 8];
}

std::uint16_t VAK_CRC::compute(const void* data, std::size_t length, std::uint16_t crc)
{
    const auto* bytes = static_cast<const std::uint8_t*>(data);
    for (std::size_t i = 0; i < length; ++i)
        crc = updateByte(bytes[i], crc);
    return crc;
}
