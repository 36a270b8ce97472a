#include "devices/display/VAK_Bitmap.h"

#include "devices/display/VAK_Font.h"
#include "runtime/VAK_ByteOrder.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_WString.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <fstream>
#include <initializer_list>
#include <iterator>

namespace {

constexpr std::size_t kFileHeaderSize = 14;
constexpr std::size_t kInfoHeaderSize = 108;   // version 4, which we write
constexpr std::size_t kMinimumInfoHeader = 40; // version 3, the oldest that we read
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
    MasksField = 54 // of red, green, blue and alpha
};

constexpr int kLineSpace = 2; // pixels of a line's height that the type leaves free

enum Compression : std::uint32_t { Plain = 0, RunLength8 = 1, BitFields = 3 };

constexpr std::uint32_t pixel(unsigned red, unsigned green, unsigned blue, unsigned alpha)
{
    return red | green << 8 | blue << 16 | alpha << 24;
}

constexpr std::uint8_t channel(std::uint32_t colour, int index)
{
    return static_cast<std::uint8_t>(colour >> 8 * index);
}

std::uint32_t readNumber(const std::uint8_t* bytes, std::size_t size)
{
    return static_cast<std::uint32_t>(readLowByteFirst(bytes, size));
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

std::uint64_t rowSize(std::uint64_t width, unsigned bits)
{
    return (bits * width + 31) / 32 * 4;
}

// A BMP file in memory. Sizes and offsets in it are believed only as far as the file reaches.
class BmpReader
{
public:
    explicit BmpReader(std::vector<std::uint8_t> file) : file(std::move(file)) {}

    bool readHeaders()
    {
        if (file.size() < kFileHeaderSize + kMinimumInfoHeader || file[0] != 'B' || file[1] != 'M') return false;
        dataOffset = number(DataOffsetField, 4);
        headerSize = number(HeaderSizeField, 4);
        width = std::abs(std::int64_t{static_cast<std::int32_t>(number(WidthField, 4))});
        const auto signedHeight = static_cast<std::int32_t>(number(HeightField, 4));
        height = std::abs(std::int64_t{signedHeight});
        topRowFirst = signedHeight < 0;
        bits = number(BitsField, 2);
        compression = number(CompressionField, 4);
        return headerSize >= kMinimumInfoHeader && dataOffset <= file.size() && isPlausible();
    }

    bool readPixels(std::vector<std::uint32_t>& pixels)
    {
        if (pixels.empty()) return true; // a side of 0 goes with any other one
        readColourTable();
        if (compression == RunLength8) return readRunLengths(pixels);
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

    std::uint64_t width = 0, height = 0;
    bool topRowFirst = false;
    std::uint32_t bits = 0; // a pixel

private:
    // What lies beyond the end reads as 0.
    std::uint32_t number(std::uint64_t offset, std::size_t size) const
    {
        return offset + size <= file.size() ? readNumber(file.data() + offset, size) : 0;
    }

    // Whether the format is known and the file long enough for the picture that it announces.
    bool isPlausible() const
    {
        if (width == 0 || height == 0) return true;
        const std::uint64_t available = file.size() - dataOffset;
        if (compression == RunLength8) {
            constexpr std::uint64_t mostPixelsPerByte = 128; // two bytes tell 255 pixels
            return bits == 8 && width * height <= available * mostPixelsPerByte;
        }
        const auto oneOf = [this](std::initializer_list<std::uint32_t> known) {
            return std::find(known.begin(), known.end(), bits) != known.end();
        };
        if (!(compression == Plain ? oneOf({1, 4, 8, 16, 24, 32}) : compression == BitFields && oneOf({16, 32})))
            return false;
        const std::uint64_t lastRow = (bits * width + 7) / 8; // its padding may be missing
        return lastRow <= available && height - 1 <= (available - lastRow) / rowSize(width, bits);
    }

    void readColourTable()
    {
        if (bits > 8) return;
        const std::uint32_t most = 1U << bits;
        const std::uint32_t used = number(ColoursUsedField, 4);
        const std::uint32_t count = used == 0 ? most : std::min(used, most);
        for (std::uint32_t i = 0; i < count; ++i) {
            const std::uint32_t entry = number(kFileHeaderSize + std::uint64_t{headerSize} + 4 * i, 4);
            colours[i] = pixel(channel(entry, 2), channel(entry, 1), channel(entry, 0), channel(entry, 3));
        }
    }

    std::uint32_t plainPixel(const std::uint8_t* row, std::uint64_t x) const
    {
        if (bits <= 8) { // indexes, the first in a byte's highest bits
            const std::uint64_t bit = x * bits;
            return colours[row[bit / 8] >> (8 - bits - bit % 8) & ((1U << bits) - 1)];
        }
        const std::uint32_t packed = readNumber(row + x * bits / 8, bits / 8);
        if (bits == 16) return pixel(packed >> 7 & 0xF8, packed >> 2 & 0xF8, packed << 3 & 0xF8, 255);
        return pixel(channel(packed, 2), channel(packed, 1), channel(packed, 0), bits == 24 ? 255 : channel(packed, 3));
    }

    // False when a run leaves the picture, or the file ends before the picture does.
    bool readRunLengths(std::vector<std::uint32_t>& pixels) const
    {
        std::uint64_t at = dataOffset;
        std::uint64_t column = 0, row = 0;
        const auto put = [&](std::uint8_t index) {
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
        return row * width + column >= pixels.size();
    }

    const std::vector<std::uint8_t> file;
    std::uint32_t dataOffset = 0, headerSize = 0, compression = 0;
    std::array<std::uint32_t, 256> colours{}; // an index that the table lacks is black
};

// Builds a BMP file in memory: add the rows, the bottom one first.
class BmpWriter
{
public:
    BmpWriter(int width, int height, int bits) : width(width), bits(bits), stride(rowSize(width, bits))
    {
        const std::size_t colourCount = bits <= 8 ? std::size_t{1} << bits : 0;
        const std::size_t dataOffset = kFileHeaderSize + kInfoHeaderSize + 4 * colourCount;
        addHeaders(height, dataOffset);
        for (unsigned i = 0; i < colourCount; ++i)
            add(bits == 4 ? tableColour(i, 2, 1, 1) : tableColour(i, 3, 3, 2), 4);
    }

    void addRow(const std::uint32_t* row)
    {
        const std::size_t end = bytes.size() + stride;
        for (int x = 0; x < width; ++x) {
            const std::uint32_t value = packed(row[x]);
            if (bits != 4)
                add(value, bits / 8);
            else if (x % 2 == 0)
                add(value << 4, 1);
            else
                bytes.back() = static_cast<char>(bytes.back() | value);
        }
        bytes.resize(end);
    }

    bool writeTo(std::ostream& stream) const
    {
        return static_cast<bool>(stream.write(bytes.data(), static_cast<std::streamsize>(bytes.size())));
    }

private:
    void add(std::uint32_t value, int size)
    {
        for (int i = 0; i < size; ++i)
            bytes.push_back(static_cast<char>(value >> 8 * i));
    }

    void addHeaders(int height, std::size_t dataOffset)
    {
        constexpr std::uint32_t kPixelsPerMetre = 3780; // 96 an inch
        const auto imageSize = static_cast<std::uint32_t>(stride * static_cast<std::size_t>(height));
        add('B' | 'M' << 8, 2);
        add(static_cast<std::uint32_t>(dataOffset) + imageSize, 4);
        add(0, 4);
        add(static_cast<std::uint32_t>(dataOffset), 4);

        add(kInfoHeaderSize, 4);
        add(static_cast<std::uint32_t>(width), 4);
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
        constexpr std::uint32_t masks16[] = {0xF800, 0x07E0, 0x001F, 0};
        for (int i = 0; i < 4; ++i)
            add(bits == 32 ? masks32[i] : bits == 16 ? masks16[i] : 0, 4);
        bytes.resize(kFileHeaderSize + kInfoHeaderSize); // no colour space
    }

    // The colour of an index, in a table with that many red, green and blue bits from the lowest up.
    static std::uint32_t tableColour(unsigned index, int redBits, int greenBits, int blueBits)
    {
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

    // A pixel in the bits that the file has for one; up to 8 bits are an index of the colour table.
    std::uint32_t packed(std::uint32_t colour) const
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

    const int width;
    const int bits;
    const std::size_t stride;
    std::vector<char> bytes;
};

std::uint32_t blend(std::uint32_t text, std::uint32_t background, unsigned coverage)
{
    std::uint32_t result = 0;
    for (int i = 0; i < 4; ++i)
        result |= (channel(text, i) * coverage + channel(background, i) * (255 - coverage)) / 255 << 8 * i;
    return result;
}

} // namespace

VAK_Bitmap::VAK_Bitmap() : VAK_Object("VAK_Bitmap") {}

VAK_Bitmap::VAK_Bitmap(const std::string& path) : VAK_Bitmap()
{
    loadFromFile(path);
}

bool VAK_Bitmap::create(int newWidth, int newHeight)
{
    clear();
    if (newWidth < 0 || newHeight < 0) {
        createError(VAK_InvalidArgument);
        return false;
    }
    try {
        pixels.resize(static_cast<std::size_t>(newWidth) * static_cast<std::size_t>(newHeight));
    } catch (const std::exception&) { // too long for a vector, or for the memory
        createError(VAK_OutOfMemory);
        return false;
    }
    width = newWidth;
    height = newHeight;
    bitCount = 32;
    return true;
}

void VAK_Bitmap::clear()
{
    pixels = {};
    width = height = 0;
    bitCount = 0;
}

void VAK_Bitmap::fill(std::uint32_t colour)
{
    std::fill(pixels.begin(), pixels.end(), colour);
}

void VAK_Bitmap::setPixel(int x, int y, std::uint32_t colour)
{
    pixels[static_cast<std::size_t>(height - 1 - y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)] =
        colour;
}

bool VAK_Bitmap::getPixelData(void* destination, std::size_t& bytes) const
{
    const std::size_t available = pixels.size() * sizeof pixels[0];
    if (!destination || bytes == 0) {
        bytes = available;
        return !pixels.empty();
    }
    std::memcpy(destination, pixels.data(), std::min(bytes, available));
    return true;
}

// Puts the bottom row first where a source began with the top one.
void VAK_Bitmap::flip()
{
    for (auto top = pixels.begin(), bottom = pixels.end(); bottom - top >= 2 * width && width > 0; top += width) {
        bottom -= width;
        std::swap_ranges(top, top + width, bottom);
    }
}

bool VAK_Bitmap::loadFromPixels(const void* source, int sourceWidth, int sourceHeight, std::uint32_t redMask,
                                std::uint32_t greenMask, std::uint32_t blueMask, std::uint32_t alphaMask)
{
    if (!source || !create(std::abs(sourceWidth), std::abs(sourceHeight))) return false;
    const PackedFormat format{Channel(redMask), Channel(greenMask), Channel(blueMask), Channel(alphaMask)};
    const auto bits = static_cast<std::size_t>(__builtin_popcount(redMask | greenMask | blueMask | alphaMask));
    const std::size_t size = (bits + 7) / 8;
    const auto* at = static_cast<const std::uint8_t*>(source);
    for (std::uint32_t& pixel : pixels) {
        pixel = format(readNumber(at, size));
        at += size;
    }
    if (sourceHeight < 0) flip();
    return true;
}

bool VAK_Bitmap::loadFromFile(const std::string& path)
{
    std::ifstream stream(path, std::ios::binary);
    if (!stream) return false;
    clear();
    BmpReader reader({std::istreambuf_iterator<char>(stream), {}});
    if (!reader.readHeaders() || !create(static_cast<int>(reader.width), static_cast<int>(reader.height))) return false;
    if (!reader.readPixels(pixels)) {
        clear();
        return false;
    }
    if (reader.topRowFirst) flip();
    bitCount = static_cast<std::uint16_t>(reader.bits);
    return true;
}

bool VAK_Bitmap::writeToStream(std::ostream& stream, int bits) const
{
    if (bits != 4 && bits != 8 && bits != 16 && bits != 24 && bits != 32) return false;
    BmpWriter file(width, height, bits);
    for (auto row = pixels.begin(); row != pixels.end(); row += width)
        file.addRow(&*row);
    return file.writeTo(stream);
}

bool VAK_Bitmap::saveToFile(const std::string& path, int bits) const
{
    std::ofstream stream(path, std::ios::binary);
    return stream && writeToStream(stream, bits) && stream.flush();
}

bool VAK_Bitmap::drawText(const VAK_WString& text, std::uint32_t textColour, std::uint32_t backgroundColour,
                          VAK_Font& font)
{
    const int size = height - kLineSpace;
    if (!font.setPixelSize(size)) return false;
    drawLine(text, size, {textColour, backgroundColour}, font);
    return true;
}

bool VAK_Bitmap::drawTextLines(std::vector<VAK_WString> lines, std::uint32_t textColour, std::uint32_t backgroundColour,
                               VAK_Font& font)
{
    if (lines.empty()) return true;
    const int count = static_cast<int>(lines.size());
    const int size = height / count - kLineSpace;
    if (!font.setPixelSize(size)) return false;
    for (int i = 0; i < count; ++i) {
        VAK_WString& line = lines[static_cast<std::size_t>(i)];
        while (!line.empty() && font.getTextWidth(line) > std::uint64_t{64} * static_cast<unsigned>(width))
            line.pop_back();
        drawLine(line, static_cast<int>(std::int64_t{height} * i / count) + size, {textColour, backgroundColour}, font);
    }
    return true;
}

void VAK_Bitmap::drawLine(const VAK_WString& text, int baseline, const Colours& colours, VAK_Font& font)
{
    std::int64_t penX = std::int64_t{width} * 32 - font.getTextWidth(text) / 2;
    VAK_Font::Glyph glyph;
    for (const wchar_t character : text) {
        if (!font.renderGlyph(character, penX, glyph)) continue;
        for (int row = 0; row < glyph.height; ++row) {
            const int y = baseline - glyph.top + row;
            if (y < 0 || y >= height) continue;
            for (int column = 0; column < glyph.width; ++column) {
                const int x = glyph.left + column;
                if (x >= 0 && x < width)
                    setPixel(x, y,
                             blend(colours.text, colours.background, glyph.coverage[row * glyph.stride + column]));
            }
        }
        penX += glyph.advance;
    }
}
