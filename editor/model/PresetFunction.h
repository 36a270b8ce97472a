// What a preset does. The numbers are those of the library files, which may also hold others.
#pragma once

#include <QString>

namespace zephora {

enum class PresetFunction : int {
    Undefined = 0,
    Color = 1,
    HalfColor = 2,
    ColorRotation = 3,
    Dimmer = 4,
    DimmerFix = 5,
    DimmerPulse = 6,
    Gobo = 7,
    GoboRotation = 8,
    GoboIndex = 9,
    GoboShake = 10,
    GoboWheelRotation = 11,
    Iris = 12,
    IrisFix = 13,
    IrisPulse = 14,
    Zoom = 15,
    ZoomFix = 16,
    LampOn = 17,
    LampOff = 18,
    ShutterOpen = 19,
    ShutterClosed = 20,
    Strobe = 21,
    Flash = 22,
    BlackoutMoving = 23,
    Focus = 24,
    FocusFix = 25,
    Frost = 26,
    FrostFix = 27,
    Speed = 28,
    SpeedTracking = 29,
    SpeedFix = 30,
    Prism = 31,
    PrismRotation = 32,
    PrismIndex = 33,
    Filter = 34,
    FilterFix = 35,
    RollerRotation = 36,
    Smoke = 37,
    SmokeFix = 38,
    FrostPulse = 39,
    RotationOff = 40,
    LampReset = 41,
    StrobeOff = 42,
};
constexpr int kPresetFunctionCount = 43;

// The rotation, index, shake and speed functions, which act on another channel.
bool needsTarget(PresetFunction function);
bool isSpeed(PresetFunction function);

// "Half color", "Dimmer fix" ...: the name that the checker shows. Empty for an unknown function.
QString presetFunctionDisplayName(PresetFunction function);

} // namespace zephora
