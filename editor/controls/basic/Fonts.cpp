/*
 * Builds fonts from cell heights, either given directly or looked up by slot in a fixed table.
 */
#include "editor/controls/basic/Fonts.h"

#include <array>

namespace zephora {
namespace {

constexpr double kLettersPerCell = 0.88;

struct FontRow
{
    int height;
    QFont::Weight weight;
    FontFace face = FontFace::Arial;
};

// The position is the slot: slot 5, for titles, is 18 high and bold. Inserting a row shifts those
// after it.
constexpr std::array<FontRow, kSharedFontCount> kSharedFonts = {{
    {14, QFont::Normal},
    {12, QFont::Normal, FontFace::Default},
    {14, QFont::Bold}, // the bold of the default face is hardly heavier than its regular
    {16, QFont::Bold},
    {12, QFont::Normal, FontFace::Default},
    {18, QFont::Bold},
    {18, QFont::Bold},
    {14, QFont::Normal},
    {16, QFont::Bold},
    {14, QFont::Normal},
    {14, QFont::Normal},
    {18, QFont::Bold},
    {18, QFont::Bold},
    {12, QFont::Normal},
    {18, QFont::Bold},
    {20, QFont::Bold},
}};

} // namespace

QFont cellFont(int height, QFont::Weight weight, FontFace face)
{
    QFont font;
    // Liberation Sans has the measures of Arial.
    if (face == FontFace::Arial) font.setFamily(QStringLiteral("Liberation Sans"));
    // Rounded down: a cell of 14 gives 12.32 and so 12 pixels. At least 1, because Qt rejects a
    // pixel size of 0.
    font.setPixelSize(qMax(1, int(height * kLettersPerCell)));
    font.setWeight(weight);
    return font;
}

QFont sharedFont(int slot)
{
    // at() throws for a slot outside 0 to 15.
    const FontRow& row = kSharedFonts.at(slot);
    return cellFont(row.height, row.weight, row.face);
}

} // namespace zephora
