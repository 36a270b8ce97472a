// What the reader and the writer of BMP files share: the layout of the file, and pixels packed by bit masks.
#pragma once

#include <cstddef>
#include <cstdint>

namespace Bmp {

constexpr std::size_t kFileHeaderSize = 14;

enum Compression : std::uint32_t { Plain = 0, RunLength8 = 1, BitFields = 3 };

// Rows are padded to four bytes.
constexpr std::uint64_t rowSize(std::uint64_t width, unsigned bits)
{
    return (bits * width + 31) / 32 * 4;
}

constexpr std::uint32_t pixel(unsigned red, unsigned green, unsigned blue, unsigned alpha)
{
    return red | green << 8 | blue << 16 | alpha << 24;
}

constexpr std::uint8_t channel(std::uint32_t colour, int index)
{
    return static_cast<std::uint8_t>(colour >> 8 * index);
}

// Where one colour sits in a packed pixel, and how it becomes 8 bits.
class Channel
{
public:
    explicit Channel(std::uint32_t mask)
        : mask(mask), shift(mask ? __builtin_ctz(mask) : 0), bits(__builtin_popcount(mask))
    {
    }

    unsigned operator()(std::uint32_t packed) const
    {
        const std::uint32_t value = (packed & mask) >> shift;
        if (bits > 8) return value >> (bits - 8) & 0xFF;
        return value == 0 ? 0 : (value << (8 - bits) | ((1U << (8 - bits)) - 1)) & 0xFF;
    }

private:
    std::uint32_t mask;
    int shift;
    int bits;
};

struct PackedFormat
{
    Channel red, green, blue, alpha;
    std::uint32_t operator()(std::uint32_t packed) const
    {
        return pixel(red(packed), green(packed), blue(packed), alpha(packed));
    }
};

} // namespace Bmp
