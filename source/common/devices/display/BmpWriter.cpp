/*
 * Builds the complete file in one byte vector: the constructor writes headers and colour table,
 * each addRow appends one padded row, and writeTo hands everything to a stream. The headers
 * already state the final size, so the caller must add exactly as many rows as the height it gave.
 * packed and tableColour belong together: the first makes an index from a colour, the second the
 * colour that this index stands for.
 */
#include "devices/display/BmpWriter.h"

#include "devices/display/BmpFormat.h"

#include <ostream>

using namespace Bmp;

namespace {

constexpr std::size_t kInfoHeaderSize = 108; // version 4

} // namespace

BmpWriter::BmpWriter(int width, int height, int bits) : width(width), bits(bits), stride(rowSize(width, bits))
{
    const std::size_t colourCount = bits <= 8 ? std::size_t{1} << bits : 0;
    // The pixels start right after the table: with 8 bits at 14 + 108 + 4 * 256 = 1146.
    const std::size_t dataOffset = kFileHeaderSize + kInfoHeaderSize + 4 * colourCount;
    addHeaders(height, dataOffset);
    for (unsigned i = 0; i < colourCount; ++i)
        add(bits == 4 ? tableColour(i, 2, 1, 1) : tableColour(i, 3, 3, 2), 4);
}

void BmpWriter::addRow(const std::uint32_t* row)
{
    // Fixed before the pixels are added, so that the resize at the end fills the row with zeros up
    // to the stride. Three pixels of 4 bits take 2 bytes and get 2 more.
    const std::size_t end = bytes.size() + stride;
    for (int x = 0; x < width; ++x) {
        const std::uint32_t value = packed(row[x]);
        // Two pixels share a byte at 4 bits: the even one opens it in the high half, the odd one
        // is merged into the low half.
        if (bits != 4)
            add(value, bits / 8);
        else if (x % 2 == 0)
            add(value << 4, 1);
        else
            bytes.back() = static_cast<char>(bytes.back() | value);
    }
    bytes.resize(end);
}

bool BmpWriter::writeTo(std::ostream& stream) const
{
    return static_cast<bool>(stream.write(bytes.data(), static_cast<std::streamsize>(bytes.size())));
}

// Appends the low bytes of the value, lowest first; size must not exceed 4, the width of the
// value.
void BmpWriter::add(std::uint32_t value, int size)
{
    for (int i = 0; i < size; ++i)
        bytes.push_back(static_cast<char>(value >> 8 * i));
}

void BmpWriter::addHeaders(int height, std::size_t dataOffset)
{
    constexpr std::uint32_t kPixelsPerMetre = 3780; // 96 an inch
    const auto imageSize = static_cast<std::uint32_t>(stride * static_cast<std::size_t>(height));
    add('B' | 'M' << 8, 2);
    add(static_cast<std::uint32_t>(dataOffset) + imageSize, 4);
    add(0, 4);
    add(static_cast<std::uint32_t>(dataOffset), 4);

    add(kInfoHeaderSize, 4);
    add(static_cast<std::uint32_t>(width), 4);
    // A positive height announces the bottom row first, the order in which addRow expects them.
    add(static_cast<std::uint32_t>(height), 4);
    add(1, 2); // planes
    add(static_cast<std::uint32_t>(bits), 2);
    add(bits == 16 || bits == 32 ? BitFields : Plain, 4);
    add(imageSize, 4);
    add(kPixelsPerMetre, 4);
    add(kPixelsPerMetre, 4);
    add(0, 4); // colours used: all
    add(0, 4); // colours important: all
    constexpr std::uint32_t masks32[] = {pixel(255, 0, 0, 0), pixel(0, 255, 0, 0), pixel(0, 0, 255, 0),
                                         pixel(0, 0, 0, 255)};
    // Must match the shifts in packed: 5 bits red, 6 green, 5 blue.
    constexpr std::uint32_t masks16[] = {0xF800, 0x07E0, 0x001F, 0};
    for (int i = 0; i < 4; ++i)
        add(bits == 32 ? masks32[i] : bits == 16 ? masks16[i] : 0, 4);
    // The fields above end at byte 70; the zeros up to 122 complete the header, so that the table
    // follows at the right place.
    bytes.resize(kFileHeaderSize + kInfoHeaderSize); // no colour space
}

std::uint32_t BmpWriter::tableColour(unsigned index, int redBits, int greenBits, int blueBits)
{
    // Takes its bits off the low end of index, so the three calls below must stay in this order.
    // Of 3 bits, 0 gives 0, 1 gives 2 * 32 - 1 = 63 and 7 gives 255; shifting a level back down in
    // packed yields the same bits again.
    const auto level = [&index](int levelBits) {
        const unsigned value = index & ((1U << levelBits) - 1);
        index >>= levelBits;
        return value == 0 ? 0 : (value + 1) * (256U >> levelBits) - 1;
    };
    const unsigned red = level(redBits);
    const unsigned green = level(greenBits);
    const unsigned blue = level(blueBits);
    return blue | green << 8 | red << 16 | 0xFF000000;
}

// Drops the low bits without rounding: red 200 at 8 bits a pixel becomes 200 >> 5 = 6, which the
// table shows as 223.
std::uint32_t BmpWriter::packed(std::uint32_t colour) const
{
    const unsigned red = channel(colour, 0);
    const unsigned green = channel(colour, 1);
    const unsigned blue = channel(colour, 2);
    switch (bits) {
    case 4:
        return red >> 6 | green >> 7 << 2 | blue >> 7 << 3;
    case 8:
        return red >> 5 | green >> 5 << 3 | blue >> 6 << 6;
    case 16:
        return red >> 3 << 11 | green >> 2 << 5 | blue >> 3;
    case 24:
        return blue | green << 8 | red << 16;
    default:
        return colour;
    }
}
