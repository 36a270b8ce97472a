// The colours in which lamps and colour-temperature filters are shown.
#pragma once

#include "editor/support/ColorRef.h"

#include <array>

namespace zephora {

// Entry k is the colour of k thousand kelvin.
extern const std::array<ColorRef, 22> temperatureColors;

// The colour of a filter preset's parameter: entry value - 1, held within the table.
ColorRef filterColor(int value);
// The filter parameter whose colour is nearest to the given one.
int nearestFilterValue(ColorRef color);

} // namespace zephora
