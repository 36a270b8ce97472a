/*
 * Gives the display name and generic icon of a fixture type from one table.
 */
#include "editor/model/FixtureType.h"

#include "editor/support/Words.h"

namespace zephora {
namespace {

struct TypeRow
{
    Word::Id word;
    const char* icon;
};

// In the order of FixtureType.
constexpr TypeRow kTypes[kFixtureTypeCount] = {
    {Word::Head, "Head"},     {Word::Scan, "Scan"},       {Word::Conventional, "Par"}, {Word::Led, "Led"},
    {Word::Roller, "Roller"}, {Word::MultiBeam, "Multi"}, {Word::Panel, "Panel"},      {Word::ColoredObjects, "Object"},
    {Word::Laser, "Laser"},   {Word::Other, "Smoke"},
};

} // namespace

QString fixtureTypeText(FixtureType type)
{
    // knownOrOther keeps the index within the table: type 42 becomes Other, row 9.
    return getWordText(kTypes[int(knownOrOther(type))].word);
}

QString genericFixtureIcon(FixtureType type)
{
    // For Other, and so for unknown numbers too, the path ends in Smoke.ico.
    return QString(R"(Zephora\icon\Fixtures\_Generic\%1.ico)").arg(kTypes[int(knownOrOther(type))].icon);
}

} // namespace zephora
