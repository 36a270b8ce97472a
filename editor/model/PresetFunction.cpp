#include "editor/model/PresetFunction.h"

namespace zephora {

bool needsTarget(PresetFunction function)
{
    switch (function) {
    case PresetFunction::ColorRotation:
    case PresetFunction::GoboRotation:
    case PresetFunction::GoboIndex:
    case PresetFunction::GoboShake:
    case PresetFunction::GoboWheelRotation:
    case PresetFunction::Speed:
    case PresetFunction::SpeedTracking:
    case PresetFunction::SpeedFix:
    case PresetFunction::PrismRotation:
    case PresetFunction::PrismIndex:
        return true;
    default:
        return false;
    }
}

bool isSpeed(PresetFunction function)
{
    return function >= PresetFunction::Speed && function <= PresetFunction::SpeedFix;
}

QString presetFunctionDisplayName(PresetFunction function)
{
    // In the order of PresetFunction.
    static constexpr const char* kNames[kPresetFunctionCount] = {"Undefined",
                                                                 "Color",
                                                                 "Half color",
                                                                 "Color rotation",
                                                                 "Dimmer",
                                                                 "Dimmer fix",
                                                                 "Dimmer pulse",
                                                                 "Gobo",
                                                                 "Gobo rotation",
                                                                 "Gobo indexation",
                                                                 "Gobo shake",
                                                                 "Gobo wheel rotation",
                                                                 "Iris",
                                                                 "Iris fix",
                                                                 "Iris pulse",
                                                                 "Zoom",
                                                                 "Zoom fix",
                                                                 "Lamp on",
                                                                 "Lamp off",
                                                                 "Shutter open",
                                                                 "Shutter closed",
                                                                 "Shutter strob",
                                                                 "Shutter flash",
                                                                 "Blackout moving",
                                                                 "Focus",
                                                                 "Focus fix",
                                                                 "Frost",
                                                                 "Frost fix",
                                                                 "Speed",
                                                                 "Speed tracking",
                                                                 "Speed fix",
                                                                 "Prism",
                                                                 "Prism rotation",
                                                                 "Prism indexation",
                                                                 "Filter",
                                                                 "Filter fix",
                                                                 "Roller rotation",
                                                                 "Smoke",
                                                                 "Smoke fix",
                                                                 "Frost pulse",
                                                                 "Rotation off",
                                                                 "Lamp reset",
                                                                 "Shutter strob off"};
    const int code = int(function);
    return code >= 0 && code < kPresetFunctionCount ? kNames[code] : "";
}

} // namespace zephora
