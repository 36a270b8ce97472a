/*
 * Exchanges one part of a colour for that of another. withPartOf() reads it with partOf() and
 * writes it with setPart(), each in HSV or RGB as the part demands; a whole colour is handled
 * before either is called.
 */
#include "Core/patch/MovedPart.h"

#include <algorithm>

int partOf(const QColor& color, ColorPart part)
{
    switch (part) {
    case ColorPart::Hue:
        return std::max(0, color.hsvHue());
    case ColorPart::Saturation:
        return color.hsvSaturation();
    case ColorPart::Brightness:
    case ColorPart::Light:
        return color.value();
    case ColorPart::Red:
        return color.red();
    case ColorPart::Green:
        return color.green();
    case ColorPart::Blue:
        return color.blue();
    case ColorPart::Whole:
        break;
    }
    return 0;
}

void setPart(QColor& color, ColorPart part, int value)
{
    switch (part) {
    case ColorPart::Hue:
        color = QColor::fromHsv(value, color.hsvSaturation(), color.value());
        break;
    case ColorPart::Saturation:
        // Qt shows hue -1 as grey at any saturation; partOf() turns it into 0.
        color = QColor::fromHsv(partOf(color, ColorPart::Hue), value, color.value());
        break;
    case ColorPart::Brightness:
    case ColorPart::Light:
        // Black that was never a colour isn't to look like white that was dimmed.
        if (color.value() != value) color = QColor::fromHsv(color.hsvHue(), color.hsvSaturation(), value);
        break;
    case ColorPart::Red:
        color = QColor(value, color.green(), color.blue());
        break;
    case ColorPart::Green:
        color = QColor(color.red(), value, color.blue());
        break;
    case ColorPart::Blue:
        color = QColor(color.red(), color.green(), value);
        break;
    case ColorPart::Whole:
        break;
    }
}

QColor withPartOf(const QColor& other, ColorPart part, QColor color)
{
    if (part == ColorPart::Whole) return other;
    // A QColor made from HSV keeps its hue at saturation 0: grey 128 with a part of (240, 255)
    // becomes (240, 0, 128), then (240, 255, 128).
    if (part == ColorPart::Saturation && color.hsvHue() < 0)
        setPart(color, ColorPart::Hue, partOf(other, ColorPart::Hue));
    setPart(color, part, partOf(other, part));
    return color;
}
