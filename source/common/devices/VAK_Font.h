#pragma once

#include "runtime/VAK_Object.h"

#include <cstdint>
#include <memory>
#include <string>

class VAK_WString;
struct FT_FaceRec_;
struct FT_LibraryRec_;

// A font face that measures texts, and draws them into a VAK_Bitmap, for interfaces with a display. Loaded once and
// used only on the thread that made it: any other gets error 63, and error 24 stands for a font without a face.
class VAK_Font : public VAK_Object
{
public:
    VAK_Font();
    ~VAK_Font() override;
    VAK_Font(const VAK_Font&) = delete;
    VAK_Font& operator=(const VAK_Font&) = delete;

    bool loadFontFile(const std::string& path);
    // The height in pixels, at least 1.
    bool setPixelSize(int height);
    // In 1/64 of a pixel at the present size. Characters that the face lacks take no room.
    std::uint32_t getTextWidth(const VAK_WString& text);
    bool isUsable() const;

    // A rendered glyph: 8-bit coverage, and where it goes relative to the pen.
    struct Glyph
    {
        const std::uint8_t* coverage; // the font's own, until the next glyph
        int width, height;
        int stride;
        int left, top; // from the pen to the left edge, from the baseline up to the first row
        int advance;   // 1/64 pixel
    };
    // The glyph with the pen moved by a fraction of a pixel or more (1/64); false when the face lacks it.
    bool renderGlyph(wchar_t character, int pen, Glyph& glyph);

private:
    bool reportFailure(const char* message, int error) const;

    const std::uint32_t creatingThread;
    FT_LibraryRec_* library = nullptr;
    FT_FaceRec_* face = nullptr;
};
