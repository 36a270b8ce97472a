#pragma once

#include "runtime/VAK_Object.h"

#include <cstdint>
#include <string>

class VAK_WString;
struct FT_FaceRec_;
struct FT_LibraryRec_;

// A font face that measures texts and draws them into a VAK_Bitmap, for interfaces with a display. It is loaded once
// and used only on the thread that made it: other threads get VAK_WrongThread. A font without a face fails with
// VAK_UsageError.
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

    // A rendered glyph and the box that it fills, the pen's place included.
    struct Glyph
    {
        const std::uint8_t* coverage; // rows of 8-bit coverage, the font's own until the next glyph
        int stride;
        int width, height;
        int left;             // of the box, in the picture
        int top;              // rows from the baseline up to the box's first
        std::int64_t advance; // how far the pen moves on, in 1/64 of a pixel
    };
    // The glyph with the pen at x (1/64 of a pixel); false when the face lacks it. The caller has asked isUsable.
    bool renderGlyph(wchar_t character, std::int64_t penX, Glyph& glyph);

private:
    void release();
    bool reportFailure(const std::string& message, int error) const;

    const std::uint32_t creatingThread;
    FT_LibraryRec_* library = nullptr;
    FT_FaceRec_* face = nullptr;
};
