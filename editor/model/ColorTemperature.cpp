/*
 * Maps filter parameters, which count from 1, to a fixed table of colours and back.
 */
#include "editor/model/ColorTemperature.h"

#include <algorithm>

namespace zephora {

const std::array<ColorRef, 22> temperatureColors = {
    colorRefFromRgb(0xFF0000), colorRefFromRgb(0xFF6905), colorRefFromRgb(0xFF9B31), colorRefFromRgb(0xFFC266),
    colorRefFromRgb(0xFFE1A0), colorRefFromRgb(0xFFF2E1), colorRefFromRgb(0xFFFFFF), colorRefFromRgb(0xE2EBFF),
    colorRefFromRgb(0xCBDCFF), colorRefFromRgb(0xBBD1FF), colorRefFromRgb(0xAFC6FF), colorRefFromRgb(0xA4C0FF),
    colorRefFromRgb(0x9DB9FF), colorRefFromRgb(0x97B3FF), colorRefFromRgb(0x91AEFF), colorRefFromRgb(0x8EACFF),
    colorRefFromRgb(0x89A8FF), colorRefFromRgb(0x88A6FF), colorRefFromRgb(0x85A4FF), colorRefFromRgb(0x83A2FF),
    colorRefFromRgb(0x81A0FF), colorRefFromRgb(0x7E9DFF),
};

ColorRef filterColor(int value)
{
    // The value is clamped before 1 is taken off, so the index stays within 0 to 21: a value of 0
    // gives the first entry and 30 the last.
    return temperatureColors[std::clamp(value, 1, int(temperatureColors.size())) - 1];
}

int nearestFilterValue(ColorRef color)
{
    const auto nearer = [color](ColorRef a, ColorRef b) { return colorDistance(a, color) < colorDistance(b, color); };
    // Of several equally near colours the first is taken, which gives the lowest value.
    const auto nearest = std::min_element(temperatureColors.begin(), temperatureColors.end(), nearer);
    // Undoes the offset in filterColor: white is at index 6 and belongs to value 7.
    return int(nearest - temperatureColors.begin()) + 1;
}

} // namespace zephora
