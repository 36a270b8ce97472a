/*
 * Derives the unit, the strip picture and the number of value rows from the preset's function, and
 * builds the dialog from them. formOf() makes that decision for the constructor, and store() reads
 * the controls back. random_ and pulse_ stay null for functions that don't have them.
 */
#include "editor/dialogs/preset/CPresetPropertiesDlg.h"

#include "editor/model/CPreset.h"
#include "editor/model/ColorTemperature.h"

namespace zephora {
namespace {

using F = PresetFunction;

struct Form
{
    ValueScale scale;
    QPixmap strip;
    bool singleValue = false;
};

Form formOf(const CPreset& preset, int beamOpening)
{
    const F function = preset.function;
    // Serves a pair of functions that share a strip: the Fix one gets a single value, the other a
    // minimum and a maximum.
    const auto level = [&](const char* strip, F fixed) {
        return Form{ValueScale::percent(), effectStrip(strip), function == fixed};
    };
    const auto cycle = [&](const char* strip) {
        return Form{ValueScale::frequency(), effectStrip(strip, preset.effect)};
    };
    switch (function) {
    case F::Iris:
    case F::IrisFix:
        return level("iris", F::IrisFix);
    case F::Focus:
    case F::FocusFix:
        return level("focus", F::FocusFix);
    case F::Frost:
    case F::FrostFix:
        return level("frost", F::FrostFix);
    case F::Smoke:
    case F::SmokeFix:
        return level("smoke", F::SmokeFix);
    case F::Zoom:
    case F::ZoomFix:
        // The opening is held within 0 to 360 before it goes into the scale, so 400 counts as 360
        // and -5 as 0.
        return {{ValueScale::Unit::Opening, qBound(0, beamOpening, 360)}, effectStrip("zoom"), function == F::ZoomFix};
    case F::Filter:
    case F::FilterFix:
        return {{ValueScale::Unit::KiloKelvin, 22}, temperatureStrip(), function == F::FilterFix};
    case F::Strobe:
    case F::Flash:
        return {ValueScale::frequency(250), effectStrip("strobe")};
    case F::DimmerPulse:
        return cycle("dimmer");
    case F::IrisPulse:
        return cycle("iris");
    case F::FrostPulse:
        return cycle("frost");
    case F::RollerRotation:
        return cycle("roller");
    // A function without a case of its own is edited like a dimmer level, with two values.
    default:
        return level("dimmer", F::DimmerFix);
    }
}

} // namespace

CPresetPropertiesDlg::CPresetPropertiesDlg(CPreset& preset, int beamOpening, QWidget* parent)
    : PropertiesDialog(preset, parent)
{
    const Form form = formOf(preset, beamOpening);
    addHelpText();
    if (form.scale.isFrequency()) {
        random_ = add(new EitherOr(Word::Linear, Word::Random, preset.random));
        // For a roller, the priority flag holds the choice between classic and pulse.
        if (preset.function == F::RollerRotation)
            pulse_ = add(new EitherOr(Word::Classic, Word::Pulse, preset.priority));
        addSeparator();
    }
    addValueRows(form.scale, form.strip, form.singleValue);
    addButtons();
}

void CPresetPropertiesDlg::store(CZFLPreset& preset) const
{
    storeValues(preset);
    // Where the control wasn't built, the field keeps the preset's value.
    if (random_) preset.random = random_->isSecond();
    if (pulse_) preset.priority = pulse_->isSecond();
    // The colours follow from the values, so storeValues() must have run before. FilterFix has one
    // value only and leaves color2 as it is.
    if (preset.function == F::Filter || preset.function == F::FilterFix) preset.color = filterColor(preset.paramMin);
    if (preset.function == F::Filter) preset.color2 = filterColor(preset.paramMax);
}

} // namespace zephora
