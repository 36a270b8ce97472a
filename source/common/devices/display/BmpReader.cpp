/*
 * Turns a BMP file held in memory into 32-bit pixels. readHeaders must succeed first: it copies
 * the fields into the members and has isPlausible compare the announced picture with the bytes
 * that are there. readPixels relies on that check and walks plain rows without testing bounds
 * again; run lengths are tested while they are decoded, as their extent shows only then. Rows come
 * out in the order of the file, and topRowFirst tells the caller which one that is.
 */
#include "devices/display/BmpReader.h"

#include "devices/display/BmpFormat.h"
#include "runtime/VAK_ByteOrder.h"

#include <algorithm>
#include <cstdlib>
#include <initializer_list>

using namespace Bmp;

namespace {

constexpr std::size_t kMinimumInfoHeader = 40; // version 3, the oldest that we read
// The 40 bytes above plus four masks of 4 bytes; a shorter header does not reach the end of the
// alpha mask.
constexpr std::size_t kHeaderWithAlphaMask = 56;

// Where a file has its fields. All numbers have their low byte first.
enum Field : std::size_t {
    DataOffsetField = 10,
    HeaderSizeField = 14,
    WidthField = 18,
    HeightField = 22,
    BitsField = 28,
    CompressionField = 30,
    ColoursUsedField = 46,
    // Directly behind a 40-byte header (14 + 40), or at the same place inside a longer one.
    MasksField = 54 // of red, green, blue and alpha
};

// Does not check the length: the caller must know that the bytes exist, and more than 4 would not
// fit the result.
std::uint32_t readNumber(const std::uint8_t* bytes, std::size_t size)
{
    return static_cast<std::uint32_t>(readLowByteFirst(bytes, size));
}

} // namespace

bool BmpReader::readHeaders()
{
    if (file.size() < kFileHeaderSize + kMinimumInfoHeader || file[0] != 'B' || file[1] != 'M') return false;
    dataOffset = number(DataOffsetField, 4);
    headerSize = number(HeaderSizeField, 4);
    // Widened before abs, because the lowest 32-bit number has no positive counterpart in 32 bits.
    width = std::abs(std::int64_t{static_cast<std::int32_t>(number(WidthField, 4))});
    const auto signedHeight = static_cast<std::int32_t>(number(HeightField, 4));
    height = std::abs(std::int64_t{signedHeight});
    topRowFirst = signedHeight < 0;
    bits = number(BitsField, 2);
    compression = number(CompressionField, 4);
    // The offset is compared first, since isPlausible subtracts it from the file size in unsigned
    // numbers.
    return headerSize >= kMinimumInfoHeader && dataOffset <= file.size() && isPlausible();
}

// The caller must have sized the vector to width * height.
bool BmpReader::readPixels(std::vector<std::uint32_t>& pixels)
{
    // isPlausible accepts an empty picture without looking at depth or compression, so nothing
    // below may run for one.
    if (pixels.empty()) return true; // a side of 0 goes with any other one
    readColourTable();
    if (compression == RunLength8) return readRunLengths(pixels);
    // Channel(0) gives 0 for every pixel, so a file with masks but no alpha mask gets alpha 0.
    const auto maskOf = [this](int colour) { return Channel(number(MasksField + 4 * colour, 4)); };
    const PackedFormat format{maskOf(0), maskOf(1), maskOf(2),
                              headerSize >= kHeaderWithAlphaMask ? maskOf(3) : Channel(0)};
    const std::uint8_t* row = file.data() + dataOffset;
    for (std::uint64_t y = 0; y < height; ++y, row += rowSize(width, bits))
        for (std::uint64_t x = 0; x < width; ++x)
            pixels[y * width + x] =
                compression == BitFields ? format(readNumber(row + x * bits / 8, bits / 8)) : plainPixel(row, x);
    return true;
}

// A number that is only partly inside the file is 0 as a whole. The 64-bit offset keeps the sum
// from wrapping.
std::uint32_t BmpReader::number(std::uint64_t offset, std::size_t size) const
{
    return offset + size <= file.size() ? readNumber(file.data() + offset, size) : 0;
}

bool BmpReader::isPlausible() const
{
    if (width == 0 || height == 0) return true;
    const std::uint64_t available = file.size() - dataOffset;
    if (compression == RunLength8) {
        // Bounds the memory that a short file can make the caller reserve: 1000 bytes of data
        // allow at most 128000 pixels.
        constexpr std::uint64_t mostPixelsPerByte = 128; // two bytes tell 255 pixels
        return bits == 8 && width * height <= available * mostPixelsPerByte;
    }
    const auto oneOf = [this](std::initializer_list<std::uint32_t> known) {
        return std::find(known.begin(), known.end(), bits) != known.end();
    };
    if (!(compression == Plain ? oneOf({1, 4, 8, 16, 24, 32}) : compression == BitFields && oneOf({16, 32})))
        return false;
    const std::uint64_t lastRow = (bits * width + 7) / 8; // its padding may be missing
    // Three pixels of 24 bits take 9 bytes, padded to 12, so two rows need 12 + 9 = 21. The depth
    // is known to be valid here, so the divisor is not 0.
    return lastRow <= available && height - 1 <= (available - lastRow) / rowSize(width, bits);
}

void BmpReader::readColourTable()
{
    if (bits > 8) return;
    const std::uint32_t most = 1U << bits;
    const std::uint32_t used = number(ColoursUsedField, 4);
    // Limited by the depth, so that a larger number in the file cannot lead past the end of
    // colours.
    const std::uint32_t count = used == 0 ? most : std::min(used, most);
    for (std::uint32_t i = 0; i < count; ++i) {
        const std::uint32_t entry = number(kFileHeaderSize + std::uint64_t{headerSize} + 4 * i, 4);
        // An entry holds blue, green and red from its lowest byte up; the fourth byte becomes
        // alpha.
        colours[i] = pixel(channel(entry, 2), channel(entry, 1), channel(entry, 0), channel(entry, 3));
    }
}

std::uint32_t BmpReader::plainPixel(const std::uint8_t* row, std::uint64_t x) const
{
    if (bits <= 8) { // indexes, the first in a byte's highest bits
        const std::uint64_t bit = x * bits;
        // With 4 bits, pixel 0 is shifted down by 4 and pixel 1 by 0, both from byte 0.
        return colours[row[bit / 8] >> (8 - bits - bit % 8) & ((1U << bits) - 1)];
    }
    const std::uint32_t packed = readNumber(row + x * bits / 8, bits / 8);
    // Five bits a colour, moved to the top of the byte: 0x7C00 becomes red 0xF8.
    if (bits == 16) return pixel(packed >> 7 & 0xF8, packed >> 2 & 0xF8, packed << 3 & 0xF8, 255);
    return pixel(channel(packed, 2), channel(packed, 1), channel(packed, 0), bits == 24 ? 255 : channel(packed, 3));
}

bool BmpReader::readRunLengths(std::vector<std::uint32_t>& pixels) const
{
    std::uint64_t at = dataOffset;
    std::uint64_t column = 0, row = 0;
    const auto put = [&](std::uint8_t index) {
        // Counts through the whole picture, so a run that passes the end of a row continues in the
        // next one.
        const std::uint64_t position = row * width + column++;
        if (position >= pixels.size()) return false;
        pixels[position] = colours[index];
        return true;
    };
    while (at + 2 <= file.size()) {
        const std::uint8_t count = file[at];
        const std::uint8_t code = file[at + 1];
        at += 2;
        if (count > 0) {
            for (int i = 0; i < count; ++i)
                if (!put(code)) return false;
        } else if (code == 0) { // end of line
            column = 0;
            ++row;
        } else if (code == 1) { // end of picture
            return true;
        } else if (code == 2) { // move on
            // Skipped pixels keep the value that the vector came with.
            column += number(at, 1);
            row += number(at + 1, 1);
            at += 2;
        } else { // that many single pixels, filled up to an even position
            if (at + code > file.size()) return false;
            for (int i = 0; i < code; ++i)
                if (!put(file[at + i])) return false;
            at += code;
            at += at % 2;
        }
    }
    // Without an end mark the picture must be complete: 4 by 2 pixels need a position of 8, which
    // an end of line after the second row gives too.
    return row * width + column >= pixels.size();
}
