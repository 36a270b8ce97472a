/*
 * Holds a picture as one vector of 32-bit pixels and converts it from and to other forms. Loaders
 * go through create, which sizes the vector, then fill it in the order of the source and call flip
 * if the top row came first. Saving passes the rows on as they are stored. Both text methods set
 * the font size, work out baselines and leave the glyphs to drawLine, which blends them in through
 * setPixel. Width, height and the length of the vector have to change together, since the loops
 * over rows rely on it.
 */
#include "devices/display/VAK_Bitmap.h"

#include "devices/display/BmpFormat.h"
#include "devices/display/BmpReader.h"
#include "devices/display/BmpWriter.h"
#include "devices/display/VAK_Font.h"
#include "runtime/VAK_ByteOrder.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_WString.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <fstream>

using namespace Bmp;

namespace {

constexpr int kLineSpace = 2; // pixels of a line's height that the type leaves free

// Mixes each of the four bytes separately, alpha included; coverage runs from 0, all background,
// to 255, all text. Text 100 on background 200 with coverage 51 gives (100 * 51 + 200 * 204) / 255
// = 180.
std::uint32_t blend(std::uint32_t text, std::uint32_t background, unsigned coverage)
{
    std::uint32_t result = 0;
    for (int i = 0; i < 4; ++i)
        result |= (channel(text, i) * coverage + channel(background, i) * (255 - coverage)) / 255 << 8 * i;
    return result;
}

// Ends at a read error, where a stream iterator would throw.
std::vector<std::uint8_t> readAll(std::istream& stream)
{
    // The last block is usually short and sets the stream's fail state, so the loop asks for the
    // count instead: 5000 bytes come as 4096, 904 and then 0.
    std::vector<std::uint8_t> bytes;
    char block[4096];
    while (stream.read(block, sizeof block).gcount() > 0)
        bytes.insert(bytes.end(), block, block + stream.gcount());
    return bytes;
}

} // namespace

VAK_Bitmap::VAK_Bitmap() : VAK_Object("VAK_Bitmap") {}

// A failed load is not reported here; the caller can tell by the size.
VAK_Bitmap::VAK_Bitmap(const std::string& path) : VAK_Bitmap()
{
    loadFromFile(path);
}

bool VAK_Bitmap::create(int newWidth, int newHeight)
{
    // Emptying first makes resize set every pixel to 0 instead of keeping old ones, and leaves the
    // picture empty on each failure below.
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
    // Set only after the memory is there, so that the sides never promise pixels that the vector
    // lacks.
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
    // The array begins with the bottom row: with a height of 64, y = 0 lies in row 63. Nothing is
    // checked, so a position outside would write beyond the vector or into another row.
    pixels[static_cast<std::size_t>(height - 1 - y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)] =
        colour;
}

// The copy begins with the bottom row and ends at the shorter of both sizes; bytes is not changed
// by it. Asking for the size returns false when there are no pixels.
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
    // Swaps rows from both ends towards the middle; of 5 rows, 0 and 4 change places, then 1 and
    // 3, and row 2 stays. Without the test of the width, an empty picture would loop for ever.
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
    // The pixel size follows from the bits that the masks cover together: 5 + 6 + 5 bits are 2
    // bytes, and 15 bits are rounded up to 2 as well. The source must hold width * height pixels
    // of that size.
    const auto bits = static_cast<std::size_t>(__builtin_popcount(redMask | greenMask | blueMask | alphaMask));
    const std::size_t size = (bits + 7) / 8;
    const auto* at = static_cast<const std::uint8_t*>(source);
    for (std::uint32_t& pixel : pixels) {
        pixel = format(static_cast<std::uint32_t>(readLowByteFirst(at, size)));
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
    BmpReader reader(readAll(stream));
    // The headers are checked against the file before create reserves memory. A side of 2^31 turns
    // negative in the cast, and create refuses it.
    if (!reader.readHeaders() || !create(static_cast<int>(reader.width), static_cast<int>(reader.height))) return false;
    // Decoding may stop halfway, so the pixels written until then are discarded.
    if (!reader.readPixels(pixels)) {
        clear();
        return false;
    }
    if (reader.topRowFirst) flip();
    // After create, which has set 32.
    bitCount = static_cast<std::uint16_t>(reader.bits);
    return true;
}

bool VAK_Bitmap::writeToStream(std::ostream& stream, int bits) const
{
    if (bits != 4 && bits != 8 && bits != 16 && bits != 24 && bits != 32) return false;
    BmpWriter file(width, height, bits);
    // Ends exactly at the end because the vector holds whole rows. With a width of 0 it is empty,
    // and only the headers are written.
    for (auto row = pixels.begin(); row != pixels.end(); row += width)
        file.addRow(&*row);
    return file.writeTo(stream);
}

bool VAK_Bitmap::saveToFile(const std::string& path, int bits) const
{
    std::ofstream stream(path, std::ios::binary);
    // Flushed here so that an error in writing the buffered rest still reaches the result; the
    // destructor would not report it.
    return stream && writeToStream(stream, bits) && stream.flush();
}

bool VAK_Bitmap::drawText(const VAK_WString& text, std::uint32_t textColour, std::uint32_t backgroundColour,
                          VAK_Font& font)
{
    // Serves as type size and as baseline: a picture 16 high gets size 14, and rows 14 and 15
    // remain for what hangs below the baseline.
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
        // Widths are in 64ths of a pixel, so 128 pixels allow 8192. The size must be set before
        // measuring; the lines are the method's own copy and may be shortened.
        while (!line.empty() && font.getTextWidth(line) > std::uint64_t{64} * static_cast<unsigned>(width))
            line.pop_back();
        // Multiplying before dividing spreads the remainder over the lines: 3 lines in a height of
        // 50 start at 0, 16 and 33, and with size 14 have their baselines at 14, 30 and 47.
        drawLine(line, static_cast<int>(std::int64_t{height} * i / count) + size, {textColour, backgroundColour}, font);
    }
    return true;
}

void VAK_Bitmap::drawLine(const VAK_WString& text, int baseline, const Colours& colours, VAK_Font& font)
{
    // Half the picture minus half the text, in 64ths: a width of 128 and a text of 2560 give 4096
    // - 1280 = 2816, or 44 pixels on the left. Text that is too wide starts at a negative
    // position.
    std::int64_t penX = std::int64_t{width} * 32 - font.getTextWidth(text) / 2;
    VAK_Font::Glyph glyph;
    for (const wchar_t character : text) {
        // A character that cannot be rendered is left out and takes no space.
        if (!font.renderGlyph(character, penX, glyph)) continue;
        for (int row = 0; row < glyph.height; ++row) {
            // glyph.top counts upwards from the baseline to the glyph's first row. Rows and
            // columns outside the picture are skipped here because setPixel does not check.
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
