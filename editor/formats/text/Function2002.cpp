/*
 * Turns the function text of a preset into a code with parameters, and back. Reading fills absent
 * or negative parameters from a table of defaults, and a new function gets its first values from
 * the same table, where two codes differ by purpose. Writing adds no defaults and drops absent
 * parameters at the end.
 */
#include "editor/formats/text/Function2002.h"

#include "editor/support/ColorRef.h"
#include "support/AnsiText.h"

#include <QStringList>

#include <vector>

namespace zephora {
namespace {

using C = FunctionCode2002;

enum class Purpose { Building, Reading };

// At most six values per code, as fillDefaults uses their places as indexes into the six
// parameters. A place without a default stays as it was read: "24|50" keeps its second parameter
// at -1.
std::vector<int> defaultParameters(C code, Purpose purpose)
{
    const bool reading = purpose == Purpose::Reading;
    switch (code) {
    case C::ColorValue:
        return {kWhite};
    case C::HalfColor:
        return {kWhite, kWhite};
    case C::GoboWheelRotation:
        if (reading) return {0, 0, 0, 1000};
        [[fallthrough]];
    case C::ColorRotation:
    case C::GoboRotation:
        return {0, 0, 0, 1000, 0, 255};
    case C::GoboIndex:
        return {0, 0, 720};
    case C::GoboShake:
        return {0, 0, 1000};
    case C::Prism:
        return {2};
    case C::PrismRotation:
    case C::DimmerPulse:
    case C::IrisPulse:
        return {0, 0, 0, 1000};
    case C::Smoke:
        if (reading) return {}; // a missing second parameter marks the fixed variant
        [[fallthrough]];
    case C::Dimmer:
    case C::Iris:
        return {0, 100};
    case C::Zoom:
        return {0, 36000};
    case C::Strobe:
        return {0, 0, 2500};
    default:
        return {};
    }
}

void fillDefaults(zflFunction2002& function, Purpose purpose)
{
    const std::vector<int> defaults = defaultParameters(function.code, purpose);
    for (size_t i = 0; i < defaults.size(); ++i)
        if (function.parameters[i] < 0) function.parameters[i] = defaults[i];
}

} // namespace

QString formatFunction2002(const zflFunction2002& function)
{
    // An absent parameter before a present one is still written, as -1, so that the later ones
    // keep their places.
    size_t count = function.parameters.size();
    while (count > 0 && function.parameters[count - 1] == zflFunction2002::kAbsent)
        --count;
    QString text = QString::number(int(function.code));
    for (size_t i = 0; i < count; ++i)
        text += '|' + QString::number(function.parameters[i]);
    return text;
}

zflFunction2002 parseFunction2002(const QString& text)
{
    const QStringList pieces = text.split('|');
    zflFunction2002 function;
    function.code = C(leadingInteger(pieces.first()));
    // Piece 0 is the code, so piece i belongs to parameter i - 1. Pieces after the sixth parameter
    // are ignored.
    for (int i = 1; i < pieces.size() && i <= int(function.parameters.size()); ++i)
        function.parameters[i - 1] = leadingInteger(pieces[i]);
    fillDefaults(function, Purpose::Reading);
    return function;
}

void setFunction2002Defaults(zflFunction2002& function, FunctionCode2002 code)
{
    if (code > C::ShutterOpen) return;
    // The old parameters have to go first, because fillDefaults replaces nothing but negative
    // ones.
    function = {};
    function.code = code;
    fillDefaults(function, Purpose::Building);
}

} // namespace zephora
