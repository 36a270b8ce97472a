/*
 * Converts colours to hue, saturation and value and back, by the six sectors of 60 degrees in the
 * colour circle.
 */
#include "editor/controls/palette/Hsv.h"

#include <algorithm>

namespace zephora {

Hsv rgbToHsv(ColorRef color)
{
    const QColor rgb = toQColor(color);
    const int red = rgb.red(), green = rgb.green(), blue = rgb.blue();
    const int highest = std::max({red, green, blue});
    const double span = highest - std::min({red, green, blue});
    // A grey has no hue, and both divisions below would be by zero for black.
    if (span == 0) return {0, 0, highest};

    const double sector = red == highest     ? (green - blue) / span
                          : green == highest ? (blue - red) / span + 2
                                             : (red - green) / span + 4;
    const double degrees = sector * 60;
    // Hues between magenta and red come out negative: red 255, green 0, blue 128 gives -30.1
    // degrees, which becomes 329.
    return {int(degrees < 0 ? degrees + 360 : degrees) % 360, int(255 * span / highest), highest};
}

ColorRef hsvToRgb(const Hsv& hsv)
{
    const int hue = hsv.hue;
    const double top = hsv.value;
    // Hue 30, saturation 255 and value 200 give chroma 200, base 0 and sector 0.5, thus red 200,
    // green 100, blue 0.
    const double chroma = top * hsv.saturation / 255;
    const double base = top - chroma;
    const double sector = hue / 60.0;
    const auto color = [](double red, double green, double blue) {
        return makeColorRef(quint8(red), quint8(green), quint8(blue));
    };
    if (hue <= 60) return color(top, base + chroma * sector, base);
    if (hue < 120) return color(base + chroma * (2 - sector), top, base);
    if (hue < 180) return color(base, top, base + chroma * (sector - 2));
    if (hue < 240) return color(base, base + chroma * (4 - sector), top);
    if (hue <= 300) return color(base + chroma * (sector - 4), base, top);
    return color(top, base, base + chroma * (360 - hue) / 60);
}

} // namespace zephora
