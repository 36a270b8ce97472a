/*
 * Converts presets through one table, kMappings, that is read in both directions. The import
 * parses the function text, picks a row by its code and its absent parameters, and lets the icon
 * decide between functions that share a row. The export picks a row by the preset's function and
 * fills the parameters of that row. A strobe from 2 to 5 is thus written with 20 and 50, which are
 * divided by 10 when read. Where several rows fit, the first wins, so the order of the rows is
 * part of the format.
 */
#include "editor/formats/text/PresetConversion2002.h"

#include "editor/formats/text/ColorIcons.h"
#include "editor/formats/text/IconNames2002.h"
#include "editor/model/CZFLPreset.h"
#include "editor/model/ColorTemperature.h"
#include "editor/model/EnumSet.h"
#include "editor/model/IconFunctions.h"
#include "support/AnsiText.h"

#include <algorithm>

namespace zephora {
namespace {

using C = FunctionCode2002;
using F = PresetFunction;

constexpr int kAbsent = zflFunction2002::kAbsent;
// Stands in for a missing icon.
constexpr char kQuestionIcon[] = "gquestion";

// What one parameter of a function text holds.
enum Parameter {
    // Must stay the first enumerator: the places that a row leaves out of its list are
    // zero-initialized and so become Unused.
    Unused, // keeps the default of the code
    Absent,
    Min,
    Max,
    MinTimes10,
    MaxTimes10,
    MinTimes100,
    MaxTimes100,
    TargetIndex,
    TargetNumber, // counted from 1
    Color1,
    Color2,
    LevelMin,
    LevelMax,
    PrismType,
    Effect,
    Random,
    Priority,
    Rotary,
    Shake,
};

// One way to write a function. Several rows may share a code; DimmerFix, IrisFix and ZoomFix are
// only exported, since an earlier row of their code takes every import.
struct Mapping
{
    C code;
    F function;
    // Entry i describes parameter i of the function text.
    std::array<Parameter, 6> parameters = {};
    EnumSet<F> alsoExports = {}; // functions that come back as `function`
    EnumSet<F> toldByIcon = {};  // of the same code; the icon tells them apart
};

// The import takes the first row of a code whose Absent parameters are absent, the export the first row of a function.
constexpr Mapping kMappings[] = {
    {C::Undefined, F::Undefined},
    {C::ColorValue, F::Color, {Color1}},
    {C::ColorIcon, F::Color},
    {C::HalfColor, F::HalfColor, {Color1, Color2}},
    {C::ColorRotation, F::ColorRotation, {TargetNumber, Effect, MinTimes10, MaxTimes10, LevelMin, LevelMax}},
    {C::GoboWheelRotation, F::GoboWheelRotation, {TargetNumber, Effect, MinTimes10, MaxTimes10, LevelMin, LevelMax}},
    {C::Gobo, F::Gobo, {Rotary, Shake}},
    {C::GoboRotation, F::GoboRotation, {TargetNumber, Effect, MinTimes10, MaxTimes10}},
    {C::GoboIndex, F::GoboIndex, {TargetNumber, Min, Max}},
    {C::GoboShake, F::GoboShake, {TargetNumber, MinTimes10, MaxTimes10}},
    {C::Prism, F::Prism, {PrismType, Rotary}},
    {C::PrismRotation, F::PrismRotation, {TargetNumber, Effect, MinTimes10, MaxTimes10}},
    {C::Dimmer, F::Dimmer, {Min, Max}},
    {C::Dimmer, F::DimmerFix, {Min, Min}},
    {C::DimmerPulse, F::DimmerPulse, {Effect, Random, MinTimes10, MaxTimes10}},
    {C::Iris, F::Iris, {Min, Max}},
    {C::Iris, F::IrisFix, {Min, Min}},
    {C::IrisPulse, F::IrisPulse, {Effect, Random, MinTimes10, MaxTimes10}},
    {C::Zoom, F::Zoom, {MinTimes100, MaxTimes100}},
    {C::Zoom, F::ZoomFix, {MinTimes100, MinTimes100}},
    {C::Lamp, F::LampOn, {Effect, Min}, {}, {F::LampOff, F::LampReset}},
    {C::ShutterOpen, F::ShutterOpen},
    {C::ShutterClosed, F::ShutterClosed, {}, {}, {F::BlackoutMoving, F::StrobeOff}},
    {C::Strobe, F::Strobe, {Random, MinTimes10, MaxTimes10}, {F::Flash}},
    {C::Focus, F::FocusFix, {Min, Absent}},
    {C::Focus, F::Focus, {Min, Max}},
    {C::Frost, F::FrostFix, {Min, Absent, Absent}},
    {C::Frost, F::Frost, {Min, Max, Absent}},
    {C::Frost, F::FrostPulse, {Random, MinTimes10, MaxTimes10}},
    {C::Speed, F::SpeedFix, {Min, TargetIndex, Priority, Absent, Absent}},
    {C::Speed, F::Speed, {Min, Max, TargetIndex, Priority, Absent}},
    {C::Speed, F::SpeedTracking, {Min, Max, TargetIndex, Priority}},
    {C::Filter, F::FilterFix, {Color1, Absent}},
    {C::Filter, F::Filter, {Color1, Color2}},
    {C::Smoke, F::SmokeFix, {Min, Absent}},
    {C::Smoke, F::Smoke, {Min, Max}},
};

// If no row fits, the result is the first row, so Undefined must stay at the top of the table.
template <typename Predicate>
const Mapping& findMapping(Predicate matches)
{
    const Mapping* const found = std::find_if(std::begin(kMappings), std::end(kMappings), matches);
    return found == std::end(kMappings) ? kMappings[0] : *found;
}

const Mapping& mappingForImport(const zflFunction2002& function)
{
    return findMapping([&function](const Mapping& row) {
        // A row is refused if the text has a value where the row says Absent. For Speed, a text
        // that ends after three values gives SpeedFix, one that ends after four gives Speed, and
        // one with five gives SpeedTracking. The stricter rows must therefore stand before the
        // looser ones.
        for (size_t i = 0; i < row.parameters.size(); ++i)
            if (row.parameters[i] == Absent && function.parameters[i] != kAbsent) return false;
        return row.code == function.code;
    });
}

// What a preset of the row is, read from its code and its icon.
F functionOf(const Mapping& row, const QString& icon)
{
    // An icon counts only if its function is listed in the row. A Lamp with an unknown icon, or
    // with the icon of some other function, becomes LampOn.
    const IconFunction* const told = findIconFunction(icon, Qt::CaseInsensitive);
    return told && row.toldByIcon.contains(told->function) ? told->function : row.function;
}

const Mapping& mappingForExport(const CZFLPreset& preset, ColorExport colors)
{
    return findMapping([&](const Mapping& row) {
        // Without this row, a colour falls through to the ColorIcon row, which carries the colour
        // in the icon alone.
        if (row.code == C::ColorValue && colors == ColorExport::NearestIcons) return false;
        // Such a function is lost unless the icon tells it, so the icon is taken through its
        // exported name and back, as a later import would do. If LampOff doesn't come out again,
        // no other row fits and the preset is written as Undefined.
        if (row.toldByIcon.contains(preset.function))
            return functionOf(row, translateIconFrom2002(iconNameFor2002(preset), row.code)) == preset.function;
        return row.function == preset.function || row.alsoExports.contains(preset.function);
    });
}

quint8 toDmx(int value)
{
    return quint8(std::clamp(value, 0, 255));
}

// clang-format off
qint64 exportParameter(const CZFLPreset& preset, Parameter parameter)
{
    // The scaled values are computed in 64 bits, since 300000000 times 10 no longer fits an int;
    // toZfl2002 narrows the result.
    switch (parameter) {
    case Unused:
    case Absent:       break;
    case Min:          return preset.paramMin;
    case Max:          return preset.paramMax;
    case MinTimes10:   return preset.paramMin * 10LL;
    case MaxTimes10:   return preset.paramMax * 10LL;
    case MinTimes100:  return preset.paramMin * 100LL;
    case MaxTimes100:  return preset.paramMax * 100LL;
    case TargetIndex:  return preset.target;
    case TargetNumber: return preset.target + 1LL;
    case Color1:       return int(preset.color);
    case Color2:       return int(preset.color2);
    case LevelMin:     return preset.levelMin;
    case LevelMax:     return preset.levelMax;
    case PrismType:    return preset.prismType;
    case Effect:       return preset.effect;
    case Random:       return preset.random;
    case Priority:     return preset.priority;
    case Rotary:       return preset.rotary;
    case Shake:        return preset.shake;
    }
    // toZfl2002 skips Unused places, so this value is written for Absent ones.
    return kAbsent;
}

void importParameter(CZFLPreset& preset, Parameter parameter, int value)
{
    switch (parameter) {
    case Unused:
    case Absent:       break;
    // A fixed function has no other value; for the rest, the maximum follows.
    case Min:          preset.paramMin = preset.paramMax = value; break;
    // Has to come after Min in a row, because Min sets both ends. If the text has no maximum, this
    // step is skipped and paramMax stays equal to paramMin.
    case Max:          preset.paramMax = value; break;
    // The division drops the remainder: 25 becomes 2 and would be exported as 20. Unlike Min, the
    // scaled minimum leaves paramMax alone.
    case MinTimes10:   preset.paramMin = value / 10; break;
    case MaxTimes10:   preset.paramMax = value / 10; break;
    case MinTimes100:  preset.paramMin = value / 100; break;
    case MaxTimes100:  preset.paramMax = value / 100; break;
    case TargetIndex:  preset.target = value; break;
    // Undoes the shift of the export: number 1 is target 0.
    case TargetNumber: preset.target = value - 1; break;
    case Color1:       preset.color = value; break;
    case Color2:       preset.color2 = value; break;
    case LevelMin:     preset.levelMin = toDmx(value); break;
    case LevelMax:     preset.levelMax = toDmx(value); break;
    case PrismType:    preset.prismType = value; break;
    case Effect:       preset.effect = value; break;
    case Random:       preset.random = value; break;
    case Priority:     preset.priority = value; break;
    case Rotary:       preset.rotary = value; break;
    case Shake:        preset.shake = value; break;
    }
}
// clang-format on

void importFunction(CZFLPreset& preset, const zflFunction2002& function)
{
    // The caller must have set preset.icon already, since both the function and the colour may
    // come from it.
    const Mapping& mapping = mappingForImport(function);
    preset.function = functionOf(mapping, preset.icon);
    // Parameters that the text lacks keep the values that the preset had before.
    for (size_t i = 0; i < mapping.parameters.size(); ++i)
        if (function.parameters[i] != kAbsent) importParameter(preset, mapping.parameters[i], function.parameters[i]);

    // The ColorIcon row has no parameters, so the icon is the only source of the colour.
    if (mapping.code == C::ColorIcon) preset.color = iconCornerColor(preset.icon);
    // Min has copied its value to paramMax, but a lamp function has no maximum.
    if (mapping.code == C::Lamp) preset.paramMax = 0;
    // The XML format keeps a filter's temperatures, not its colours.
    if (mapping.code == C::Filter) {
        // Runs after the loop, which has set the colours, and relies on preset.function to tell a
        // fixed filter from a range. A fixed one gets the same value at both ends.
        preset.paramMin = nearestFilterValue(preset.color);
        preset.paramMax = preset.function == F::Filter ? nearestFilterValue(preset.color2) : preset.paramMin;
    }
}

} // namespace

void fromZfl2002(CZFLPreset& preset, const zflPreset2002& slot)
{
    // Parsed first, because the translation of the icon name depends on the function code.
    const zflFunction2002 function = parseFunction2002(slot.function);
    preset.name = slot.name;
    preset.dmxStart = toDmx(slot.dmxStart);
    preset.dmxEnd = toDmx(slot.dmxEnd);
    preset.dmxDefault = toDmx(slot.level);
    preset.isDefault = slot.flags.contains('A');
    preset.showDimmer = slot.flags.contains('B');
    preset.icon = translateIconFrom2002(slot.icon.isEmpty() ? kQuestionIcon : slot.icon, function.code);
    importFunction(preset, function);
}

zflPreset2002 toZfl2002(const CZFLPreset& preset, ColorExport colors)
{
    const Mapping& mapping = mappingForExport(preset, colors);
    zflFunction2002 function;
    // The defaults go in before the loop, which passes over Unused places and so leaves them as
    // they are set here.
    setFunction2002Defaults(function, mapping.code);
    for (size_t i = 0; i < mapping.parameters.size(); ++i)
        if (mapping.parameters[i] != Unused)
            function.parameters[i] = saturatedInteger(exportParameter(preset, mapping.parameters[i]));

    // Both colours of a HalfColor are in its parameters, so the preset's own icon isn't written.
    QString icon = mapping.code == C::HalfColor ? "CColorSplit" : iconNameFor2002(preset);
    // This code has no colour parameter. A preset without a real icon gets the nearest colour
    // icon, or its colour would be lost; any other icon is kept.
    if (mapping.code == C::ColorIcon && (icon.isEmpty() || icon == kQuestionIcon))
        icon = nearestColorIcon(preset.color);
    // A preset with both marks gets "AB", one with neither an empty text.
    const QString flags = QString(preset.isDefault ? "A" : "") + (preset.showDimmer ? "B" : "");
    return {preset.dmxDefault, preset.dmxStart, preset.dmxEnd, preset.name, flags, icon, formatFunction2002(function)};
}

} // namespace zephora
