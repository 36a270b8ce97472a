// What the library editor knows about the functions of presets.
#pragma once

#include "support/library/PresetFunction.h"

#include <QString>

namespace zephora {

constexpr int kPresetFunctionCount = 43;

bool isSpeed(PresetFunction function);

// "Half color", "Dimmer fix" ...: the name that the checker shows. Empty for an unknown function.
QString presetFunctionDisplayName(PresetFunction function);

} // namespace zephora
