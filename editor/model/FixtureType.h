// The kind of a fixture. The numbers are those of the library files; any other number counts as Other.
#pragma once

#include <QString>

namespace zephora {

enum class FixtureType : int {
    Head = 0,
    Scan = 1,
    Conventional = 2,
    Led = 3,
    Roller = 4,
    MultiBeam = 5,
    Panel = 6,
    ColoredObject = 7,
    Laser = 8,
    Other = 9,
};
constexpr int kFixtureTypeCount = 10;

enum class FixtureFamily : int { Fixture = 0, Panel = 1, Laser = 2, Object = 3 };

// The type itself, or Other for an unknown number.
constexpr FixtureType knownOrOther(FixtureType type)
{
    return type >= FixtureType::Head && type <= FixtureType::Other ? type : FixtureType::Other;
}

// The name in the current language.
QString fixtureTypeText(FixtureType type);
// "Zephora\icon\Fixtures\_Generic\Head.ico" and so on.
QString genericFixtureIcon(FixtureType type);

} // namespace zephora
