// What a preset of a text library does: a code and up to six parameters, written as "12|0|100".
#pragma once

#include <QString>

#include <array>

namespace zephora {

enum class FunctionCode2002 : int {
    Undefined = 0,
    ColorIcon = 1, // the colour is that of the icon
    ColorValue = 2,
    HalfColor = 3,
    ColorRotation = 4,
    Gobo = 5,
    GoboWheelRotation = 6,
    GoboIndex = 7,
    GoboRotation = 8,
    GoboShake = 9,
    Prism = 10,
    PrismRotation = 11,
    Dimmer = 12,
    DimmerPulse = 13,
    Zoom = 14,
    ShutterClosed = 15,
    Strobe = 16,
    Iris = 17,
    IrisPulse = 18,
    Speed = 19,
    Frost = 20,
    Focus = 21,
    Lamp = 22,
    Filter = 23,
    Smoke = 24,
    ShutterOpen = 25,
};

struct zflFunction2002
{
    static constexpr int kAbsent = -1;

    FunctionCode2002 code = FunctionCode2002::Undefined;
    std::array<int, 6> parameters = {kAbsent, kAbsent, kAbsent, kAbsent, kAbsent, kAbsent};
};

// Writes the parameters up to the last one that is present.
QString formatFunction2002(const zflFunction2002& function);
// Parameters that are absent or negative get the defaults of the code.
zflFunction2002 parseFunction2002(const QString& text);
// Sets the code and the parameters that a new function starts with. An unknown code changes nothing.
void setFunction2002Defaults(zflFunction2002& function, FunctionCode2002 code);

} // namespace zephora
