/*
 * Classifies preset functions and names them for display. Both functions depend on the numeric
 * order of the enumeration, so a change to that order has to be followed here.
 */
#include "editor/model/PresetFunction.h"

namespace zephora {

// PresetTargets uses this to tell speeds, which act on movement or colour mixing, from functions
// that act on a wheel.
bool isSpeed(PresetFunction function)
{
    // Compares a range, which takes in SpeedTracking between the two ends. The speed functions
    // must therefore stay next to each other, and any function numbered between them would count
    // as a speed.
    return function >= PresetFunction::Speed && function <= PresetFunction::SpeedFix;
}

// The number of the function is the index into the table, so 0 gives "Undefined", 28 "Speed" and
// 42 "Shutter strob off". A new name belongs at the position of its number, and
// kPresetFunctionCount must grow with it. Too many names do not compile, but too few do: the
// entries left over at the end are null pointers.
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
    // Converted to a signed number, so that a negative value from a file can be caught below as
    // well as one that is too high.
    const int code = int(function);
    // A function numbered 43 or above, or below 0, gives an empty text instead of a read outside
    // the table.
    return code >= 0 && code < kPresetFunctionCount ? kNames[code] : "";
}

} // namespace zephora
