#pragma once

#include "runtime/VAK_Object.h"

#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <vector>

class VAK_Font;
class VAK_WString;

// A picture for interfaces with a display: 32-bit pixels that are read from and written to BMP files, and into which
// texts are drawn. A pixel is red, green, blue, alpha from its lowest byte up; the array begins with the bottom row.
// Not locked; drawing needs the thread of the font.
class VAK_Bitmap : public virtual VAK_Object
{
public:
    VAK_Bitmap();
    // Stays empty when the file cannot be read.
    explicit VAK_Bitmap(const std::string& path);

    // All pixels 0. VAK_OutOfMemory without the memory, VAK_InvalidArgument for a negative side.
    bool create(int width, int height);
    void clear();
    void fill(std::uint32_t colour);
    // y counts from the top; the caller must stay inside the picture.
    void setPixel(int x, int y, std::uint32_t colour);

    int getWidth() const { return width; }
    int getHeight() const { return height; }
    // The depth of what was loaded or created, 0 when empty.
    std::uint16_t getBitCount() const { return bitCount; }
    const std::uint32_t* getPixels() const { return pixels.data(); }
    // Copies that many bytes of the pixels; without a destination or a count it returns the whole size in bytes.
    bool getPixelData(void* destination, std::size_t& bytes) const;

    // From pixels without gaps, bottom row first (top row first with a negative height), of as many bytes as the masks'
    // bits need.
    bool loadFromPixels(const void* source, int width, int height, std::uint32_t redMask, std::uint32_t greenMask,
                        std::uint32_t blueMask, std::uint32_t alphaMask);

    // A file that does not open leaves the picture as it was; one that is damaged or of an unknown kind leaves it
    // empty.
    bool loadFromFile(const std::string& path);
    // With 4, 8, 16, 24 or 32 bits a pixel.
    bool writeToStream(std::ostream& stream, int bits) const;
    bool saveToFile(const std::string& path, int bits) const;

    // Draws one centred line over the whole height; what is too wide is cut off at both sides. Glyphs bring their
    // background along. False, and nothing drawn, without a usable font or with a picture too low for text.
    virtual bool drawText(const VAK_WString& text, std::uint32_t textColour, std::uint32_t backgroundColour,
                          VAK_Font& font);
    // Each line gets an equal share of the height, and loses characters from its end until it fits the width.
    virtual bool drawTextLines(std::vector<VAK_WString> lines, std::uint32_t textColour, std::uint32_t backgroundColour,
                               VAK_Font& font);

private:
    struct Colours
    {
        std::uint32_t text, background;
    };
    void drawLine(const VAK_WString& text, int baseline, const Colours& colours, VAK_Font& font);
    void flip();

    int width = 0;
    int height = 0;
    std::uint16_t bitCount = 0;
    std::vector<std::uint32_t> pixels;
};
