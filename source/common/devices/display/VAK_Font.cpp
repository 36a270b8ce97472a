/*
 * Wraps one FreeType library and one face to measure text and to render single glyphs as 8-bit
 * coverage. loadFontFile has to succeed first, and setPixelSize comes next, since measuring and
 * rendering both work at the size set on the face. setPixelSize and getTextWidth ask isUsable
 * before they touch the face; getTextWidth then goes through renderGlyph for each character.
 */
#include "devices/display/VAK_Font.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_WString.h"
#include "runtime/threads/VAK_Thread.h"

#include <ft2build.h>
#include FT_FREETYPE_H

VAK_Font::VAK_Font() : VAK_Object("VAK_Font"), creatingThread(callingThreadID()) {}

VAK_Font::~VAK_Font()
{
    release();
}

void VAK_Font::release()
{
    // The face goes first, because FT_Done_FreeType also destroys the faces that still belong to
    // the library. The null pointers make a second call do nothing.
    if (face) FT_Done_Face(face);
    if (library) FT_Done_FreeType(library);
    face = nullptr;
    library = nullptr;
}

bool VAK_Font::reportFailure(const std::string& message, int error) const
{
    logError(message + std::to_string(error));
    createError(VAK_UnknownError);
    return false;
}

bool VAK_Font::loadFontFile(const std::string& path)
{
    release();
    if (const FT_Error error = FT_Init_FreeType(&library))
        return reportFailure("[VAK_TextToBitmap::getTextWidth]FT_Init_FreeType failled: Error:", error);
    if (const FT_Error error = FT_New_Face(library, path.c_str(), 0, &face))
        return reportFailure("[VAK_TextToBitmap::drawText]FT_New_Face failled: Error:", error);
    return true;
}

bool VAK_Font::isUsable() const
{
    if (!face) {
        createError(VAK_UsageError);
        return false;
    }
    if (callingThreadID() != creatingThread) {
        createError(VAK_WrongThread);
        return false;
    }
    return true;
}

bool VAK_Font::setPixelSize(int height)
{
    if (!isUsable()) return false;
    // A width of 0 takes the value of the height. A negative height doesn't get to the cast, which
    // would make it a huge number.
    const FT_Error error =
        height > 0 ? FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(height)) : FT_Error{FT_Err_Invalid_Pixel_Size};
    return error == 0 || reportFailure("[VAK_Font::setPixelSize]FT_Set_Pixel_Sizes failled: Error:", error);
}

std::uint32_t VAK_Font::getTextWidth(const VAK_WString& text)
{
    if (!isUsable()) return 0;
    std::uint32_t width = 0;
    Glyph glyph;
    for (const wchar_t character : text)
        if (renderGlyph(character, 0, glyph)) width += static_cast<std::uint32_t>(glyph.advance);
    return width;
}

bool VAK_Font::renderGlyph(wchar_t character, std::int64_t penX, Glyph& glyph)
{
    // The shift stays set on the face, so it is set anew for each glyph. It moves left but not
    // advance: with penX 96 the outline is drawn one and a half pixels further right.
    FT_Vector pen{static_cast<FT_Pos>(penX), 0};
    FT_Set_Transform(face, nullptr, &pen);
    const FT_UInt index = FT_Get_Char_Index(face, static_cast<FT_ULong>(character));
    // Index 0 stands for a character that the font lacks; loading it would draw and measure a
    // placeholder.
    if (index == 0 || FT_Load_Glyph(face, index, FT_LOAD_RENDER) != 0) return false;

    const FT_GlyphSlot slot = face->glyph;
    if (slot->bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) return false;
    glyph.coverage = slot->bitmap.buffer;
    glyph.stride = slot->bitmap.pitch;
    glyph.width = static_cast<int>(slot->bitmap.width);
    glyph.height = static_cast<int>(slot->bitmap.rows);
    glyph.left = slot->bitmap_left;
    glyph.top = slot->bitmap_top;
    glyph.advance = slot->advance.x;
    return true;
}
