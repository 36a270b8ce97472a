// The colour model of the colour picker. Every result is truncated, not rounded.
#pragma once

#include "editor/support/ColorRef.h"

namespace zephora {

struct Hsv
{
    int hue = 0;        // 0 to 359 degrees
    int saturation = 0; // 0 to 255
    int value = 0;      // 0 to 255
};

Hsv rgbToHsv(ColorRef color);
ColorRef hsvToRgb(const Hsv& hsv);

} // namespace zephora
