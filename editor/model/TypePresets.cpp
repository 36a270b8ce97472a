/*
 * Holds the preset data of each channel type that has presets of its own, and the fixed
 * counterpart of each linear function that has one. Both lookups walk a constant table and return
 * a pointer to the row, which callers must not delete and which stays valid while the program
 * runs. In each row but Undef, the row's own function is also in its first set of functions, and
 * the second set contains at least the first. ColorRot, for example, adds RotationOff in the
 * second, and Iris adds IrisPulse. A new row should keep to this.
 */
#include "editor/model/TypePresets.h"

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;

// clang-format off
constexpr TypePresets kTypePresets[] = {
    {T::Undef, F::Undefined, "Undef", R"(Zephora\icon\Presets\Undef\Undef)", false, 16, 0,
     {}, {}, ""},
    {T::RollerY, F::RollerRotation, "Clockwise Roller", R"(Zephora\icon\Presets\Roller\RollerRight)", true, 14, 0,
     {F::RollerRotation}, {F::RollerRotation}, "a roller rot type"},
    {T::Color, F::Color, "White", "", false, -1, 0,
     {F::Color, F::HalfColor}, {F::Color, F::HalfColor}, "a color type"},
    {T::ColorRot, F::ColorRotation, "Clockwise Rotation", R"(Zephora\icon\Presets\Rotation\RotRight)", true, 10, 0,
     {F::ColorRotation}, {F::ColorRotation, F::RotationOff}, "a color rot type"},
    {T::Dimmer, F::Dimmer, "Dimmer linear", R"(Zephora\icon\Presets\Dimmer\Dimmer)", true, 2, 0,
     {F::Dimmer, F::DimmerFix, F::DimmerPulse}, {F::Dimmer, F::DimmerFix, F::DimmerPulse}, "a dimmer type"},
    {T::Gobo, F::Gobo, "Open", R"(Zephora\icon\GOpen)", false, 3, 0,
     {F::Gobo}, {F::Gobo}, "a gobo type"},
    {T::GoboRot, F::GoboRotation, "Clockwise Rotation", R"(Zephora\icon\Presets\Rotation\RotRight)", true, 10, 0,
     {F::GoboRotation}, {F::GoboRotation, F::RotationOff}, "a gobo rot"},
    {T::GoboIndex, F::GoboIndex, "Rotation Index", R"(Zephora\icon\Presets\Rotation\RotIndex)", true, 10, 2,
     {F::GoboIndex}, {F::GoboIndex, F::RotationOff}, "a gobo index type"},
    {T::Shake, F::GoboShake, "Gobo Shake", R"(Zephora\icon\Presets\Rotation\GoboShake)", true, 10, 4,
     {F::GoboShake}, {F::GoboShake}, "a gobo shake type"},
    {T::GoboWheelRot, F::GoboWheelRotation, "Clockwise Rotation", R"(Zephora\icon\Presets\Rotation\RotRight)", true, 10, 0,
     {F::GoboWheelRotation}, {F::GoboWheelRotation, F::RotationOff}, "a gobo wheel rot type"},
    {T::Iris, F::Iris, "Iris linear", R"(Zephora\icon\Presets\Iris\iris)", true, 4, 0,
     {F::Iris, F::IrisFix}, {F::Iris, F::IrisFix, F::IrisPulse}, "an iris type"},
    {T::Zoom, F::Zoom, "Zoom linear", R"(Zephora\icon\Presets\Zoom\Zoom)", true, 5, 0,
     {F::Zoom, F::ZoomFix}, {F::Zoom, F::ZoomFix}, "a zoom type"},
    {T::Shutter, F::ShutterOpen, "Shutter open", R"(Zephora\icon\Presets\Shutter\ShutterOpen)", false, 6, 0,
     {F::ShutterOpen, F::ShutterClosed, F::Strobe, F::Flash, F::StrobeOff}, {F::ShutterOpen, F::ShutterClosed, F::Strobe, F::Flash, F::BlackoutMoving, F::StrobeOff},
     "a shutter type"},
    {T::Focus, F::Focus, "Focus linear", R"(Zephora\icon\Presets\Focus\focus)", true, 7, 0,
     {F::Focus, F::FocusFix}, {F::Focus, F::FocusFix}, "a focus type"},
    {T::Frost, F::Frost, "Frost linear", R"(Zephora\icon\Presets\Frost\frost)", true, 8, 0,
     {F::Frost, F::FrostFix, F::FrostPulse}, {F::Frost, F::FrostFix, F::FrostPulse}, "a frost type"},
    {T::Speed, F::Speed, "Speed", R"(Zephora\icon\Presets\Speed\Speed)", true, 11, 0,
     {F::Speed, F::SpeedTracking, F::SpeedFix}, {F::Speed, F::SpeedTracking, F::SpeedFix}, "a speed type"},
    {T::Prism, F::Prism, "No Prism", R"(Zephora\icon\Presets\Prism\POpen)", false, 9, 0,
     {F::Prism}, {F::Prism}, "a prism type"},
    {T::PrismRot, F::PrismRotation, "Clockwise Rotation", R"(Zephora\icon\Presets\Rotation\RotRight)", true, 10, 0,
     {F::PrismRotation}, {F::PrismRotation, F::RotationOff}, "a prism rot type"},
    {T::PrismIndex, F::PrismIndex, "Rotation Index", R"(Zephora\icon\Presets\Rotation\RotIndex)", true, 10, 2,
     {F::PrismIndex}, {F::PrismIndex, F::RotationOff}, "a prism index type"},
    {T::Lamp, F::LampOn, "Lamp On", R"(Zephora\icon\Presets\Lamp\LampOn)", false, 12, 1,
     {F::LampOn, F::LampOff, F::LampReset}, {F::LampOn, F::LampOff, F::LampReset}, "a lamp type"},
    {T::Filter, F::Filter, "Filter linear", R"(Zephora\icon\Presets\Filter\filter)", true, 13, 0,
     {F::Filter, F::FilterFix}, {F::Filter, F::FilterFix}, "a filter type"},
    {T::Smoke, F::Smoke, "Smoke linear", R"(Zephora\icon\Presets\Smoke\Smoke)", true, 15, 1,
     {F::Smoke, F::SmokeFix}, {F::Smoke, F::SmokeFix}, "a smoke type"},
};
// clang-format on

constexpr FixedVariant kFixedVariants[] = {
    {F::Dimmer, F::DimmerFix, R"(Zephora\icon\Presets\Dimmer\DimmerFix)"},
    {F::Iris, F::IrisFix, R"(Zephora\icon\Presets\Iris\IrisFix)"},
    {F::Zoom, F::ZoomFix, R"(Zephora\icon\Presets\Zoom\zoomfix)"},
    {F::Focus, F::FocusFix, R"(Zephora\icon\Presets\Focus\focusfix)"},
    {F::Frost, F::FrostFix, R"(Zephora\icon\Presets\Frost\frostfix)"},
    {F::Speed, F::SpeedFix, R"(Zephora\icon\Presets\Speed\SpeedFix)"},
    {F::Filter, F::FilterFix, R"(Zephora\icon\Presets\Filter\filterfix)"},
    {F::Smoke, F::SmokeFix, R"(Zephora\icon\Presets\Smoke\smokeFix)"},
};

} // namespace

// Callers must be ready for null: the position types Pan, Tilt and RollerX, the colour mixing
// types from Red to WhiteAmber and numbers unknown to ChannelType have no row. RollerY does have
// one, although its neighbours in the enumeration do not.
const TypePresets* typePresets(ChannelType type)
{
    // Rows are found by comparing the type, not by indexing, because the types without presets
    // leave gaps. The Color row is third in the table, while its type has the number 5.
    for (const TypePresets& row : kTypePresets)
        if (row.type == type) return &row;
    return nullptr;
}

// Works in one direction only. Dimmer leads to the row with DimmerFix, but DimmerFix itself gives
// null, as does a function without a fixed form, such as Gobo or FrostPulse. Null therefore does
// not tell whether a function is already fixed.
const FixedVariant* fixedVariant(PresetFunction function)
{
    // The file names of the icons in these rows also appear in the table of IconFunctions, spelled
    // the same, where they lead back to the same fixed function. Renaming one here means renaming
    // it there, or findIconFunction no longer recognises the icon.
    for (const FixedVariant& row : kFixedVariants)
        if (row.linear == function) return &row;
    return nullptr;
}

} // namespace zephora
