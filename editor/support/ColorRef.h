// A colour as library files store it: 0x00BBGGRR, red in the low byte.
#pragma once

#include <QColor>

namespace zephora {

using ColorRef = quint32;

constexpr ColorRef kWhite = 0xFFFFFF;
constexpr ColorRef kAmber = 0x00BEFF;

constexpr ColorRef makeColorRef(quint8 red, quint8 green, quint8 blue)
{
    return ColorRef(red) | ColorRef(green) << 8 | ColorRef(blue) << 16;
}

// From 0xRRGGBB; higher bits are ignored.
constexpr ColorRef colorRefFromRgb(QRgb rgb)
{
    return makeColorRef(qRed(rgb), qGreen(rgb), qBlue(rgb));
}

inline ColorRef toColorRef(const QColor& color)
{
    return colorRefFromRgb(color.rgb());
}

inline QColor toQColor(ColorRef color)
{
    return QColor(color & 0xFF, color >> 8 & 0xFF, color >> 16 & 0xFF);
}

// The sum of the differences in red, green and blue.
constexpr int colorDistance(ColorRef a, ColorRef b)
{
    int sum = 0;
    for (int shift = 0; shift < 24; shift += 8)
        sum += qAbs(int(a >> shift & 0xFF) - int(b >> shift & 0xFF));
    return sum;
}

} // namespace zephora
