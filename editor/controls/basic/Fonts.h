// The fonts of the drawn controls. A height is that of a line's cell in pixels, not that of the letters.
#pragma once

#include <QFont>

namespace zephora {

enum class FontFace { Default, Arial };

QFont cellFont(int height, QFont::Weight weight = QFont::Normal, FontFace face = FontFace::Arial);

constexpr int kSharedFontCount = 16;
constexpr int kTitleFontSlot = 5;
// One of the fonts that the controls share; the table is in the source file.
QFont sharedFont(int slot);

} // namespace zephora
