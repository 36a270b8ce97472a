/*
 * Finds the preset function that an icon stands for, together with the channel types on which it
 * may be applied. The lookup goes by file name only, so the folder of the icon has no influence,
 * and it changes no preset itself.
 */
#include "editor/model/IconFunctions.h"

#include "editor/support/IconFiles.h"

#include <QStringList>

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;

// Where a row has one set of types, it serves for both assigning and repairing. Two rows differ:
// GoboWheelRotRight also repairs a preset on a GoboRot channel, where it would not fill in a
// missing function. RotOff is assigned on ten types but replaces another function only on the
// three named last.
constexpr IconFunction kIconFunctions[] = {
    {"DimClose DimOpen DimRandom", F::DimmerPulse, {T::Dimmer}},
    {"Dimmer", F::Dimmer, {T::Dimmer}},
    {"DimmerFix", F::DimmerFix, {T::Dimmer}},
    {"filter", F::Filter, {T::Filter}},
    {"filterfix", F::FilterFix, {T::Filter}},
    {"focus", F::Focus, {T::Focus}},
    {"focusfix", F::FocusFix, {T::Focus}},
    {"frost", F::Frost, {T::Frost}},
    {"frostfix", F::FrostFix, {T::Frost}},
    {"frostpulscl frostpulsop", F::FrostPulse, {T::Frost}},
    {"iris", F::Iris, {T::Iris}},
    {"IrisFix", F::IrisFix, {T::Iris}},
    {"IrisPulsCl IrisPulsOp IrisPulsRd", F::IrisPulse, {T::Iris}},
    {"LampOn", F::LampOn, {T::Lamp}},
    {"LampOff", F::LampOff, {T::Lamp}},
    {"Reset", F::LampReset, {T::Lamp}},
    {"POpen prism2F prism3f prism3FC prism3FL prism4F prism4FC prism4FL prism5F prism5FC prism5FCL prism5FL",
     F::Prism,
     {T::Prism}},
    {"RollerLeft RollerRight", F::RollerRotation, {T::RollerY}},
    {"GoboIndex", F::GoboIndex, {T::Gobo, T::GoboIndex}},
    {"GoboRotLeft GoboRotRight", F::GoboRotation, {T::Gobo, T::GoboRot}},
    {"GoboShake", F::GoboShake, {T::Gobo, T::Shake}},
    {"GoboWheelRotRight GoboWheelRotLeft",
     F::GoboWheelRotation,
     {T::Gobo, T::GoboWheelRot},
     {T::Gobo, T::GoboRot, T::GoboWheelRot}},
    {"ColorRotLeft ColorRotRight", F::ColorRotation, {T::Color, T::ColorRot}},
    {"PrismRotLeft PrismRotRight", F::PrismRotation, {T::Prism, T::PrismRot}},
    {"PrismIndex", F::PrismIndex, {T::Prism, T::PrismIndex}},
    {"RotOff",
     F::RotationOff,
     {T::Color, T::ColorRot, T::Gobo, T::GoboRot, T::GoboIndex, T::Shake, T::GoboWheelRot, T::Prism, T::PrismRot,
      T::PrismIndex},
     {T::ColorRot, T::GoboRot, T::PrismRot}},
    {"BlackOutMoving", F::BlackoutMoving, {T::Shutter}},
    {"ShutterStrobOff", F::StrobeOff, {T::Shutter}},
    {"ShutterOpen", F::ShutterOpen, {T::Shutter}},
    {"ShutterClose", F::ShutterClosed, {T::Shutter}},
    {"ShutterStrob", F::Strobe, {T::Shutter}},
    {"ShutterStrobFlash", F::Flash, {T::Shutter}},
    {"Smoke smokeOff", F::Smoke, {T::Smoke}},
    {"smokeFix", F::SmokeFix, {T::Smoke}},
    {"Speed", F::Speed, {T::Speed}},
    {"SpeedFix", F::SpeedFix, {T::Speed}},
    {"SpeedTracking", F::SpeedTracking, {T::Speed}},
    {"Zoom", F::Zoom, {T::Zoom}},
    {"zoomfix", F::ZoomFix, {T::Zoom}},
};

} // namespace

const IconFunction* findIconFunction(const QString& icon, Qt::CaseSensitivity sensitivity)
{
    const QString fileName = iconFileName(icon);
    // Whole names are compared, so "Dimmer" does not find the row of "DimmerFix". The case of the
    // names in the table matters when the caller asks for a case-sensitive search: "irisfix" then
    // finds nothing. Names must be separated by single blanks, or an empty file name would match.
    // The result points into the static table and stays valid.
    for (const IconFunction& row : kIconFunctions)
        if (QString(row.fileNames).split(' ').contains(fileName, sensitivity)) return &row;
    return nullptr;
}

} // namespace zephora
