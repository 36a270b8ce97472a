/*
 * Judges a channel's presets, beams and icons and a mode's colour mix by a few rules, and corrects
 * them in place. Default values and beams each have one helper that check and correction share.
 * checkPresetDefaultValues collects the presets that fixDefaultValues then works on, while the
 * beam and icon corrections search the channel again by themselves.
 */
#include "editor/check/OutsideOperations.h"

#include "editor/check/Corrections.h"
#include "editor/check/PresetQueries.h"
#include "editor/model/CZFLMode.h"
#include "editor/model/IconFunctions.h"
#include "editor/model/TypePresets.h"

namespace zephora {
namespace {

using F = PresetFunction;

// Functions outside kOpening get their own default back, so they pass every comparison. Otherwise
// the end with the larger parameter counts: a DMX range of 0 to 127 gives 127 if paramMax exceeds
// paramMin, and 0 if the two are equal or reversed.
quint8 expectedDefaultValue(const CZFLPreset& preset)
{
    constexpr EnumSet<F> kOpening{F::Dimmer, F::Iris, F::Zoom};
    if (!kOpening.contains(preset.function)) return preset.dmxDefault;
    return preset.paramMax > preset.paramMin ? preset.dmxEnd : preset.dmxStart;
}

// The place in the channel's list of the first beam that the fixture doesn't have, or -1.
int indexOfUnknownBeam(const CZFLChannel& channel, int beamCount)
{
    // Beams count from 0: with beamCount 2, the entries 0 and 1 pass and 2 is unknown.
    for (int i = 0; i < channel.beams.size(); ++i)
        if (channel.beams[i] >= beamCount) return i;
    return -1;
}

bool completeWithPlainChannels(CZFLMode& mode, ChannelType first)
{
    return completeColorMix(mode, first, [&mode](int position, ChannelType type) {
        CZFLChannel& channel = mode.insertChannel(position);
        channel.type = type;
        setNameFromType(channel);
    });
}

} // namespace

bool checkPresetDefaultValues(const CZFLChannel& channel, PresetList& failing, QString& message)
{
    if (!channel.takesPresets()) return true;
    for (const auto& preset : channel.presets) {
        if (preset->dmxDefault == expectedDefaultValue(*preset)) continue;
        failing += preset.get();
        message = "Error in preset default value\n";
    }
    // Entries that the caller left in the list count too, so it must arrive empty to judge this
    // channel alone.
    return failing.isEmpty();
}

bool fixDefaultValues(const PresetList& presets)
{
    bool changed = false;
    for (CZFLPreset* preset : presets) {
        const quint8 expected = expectedDefaultValue(*preset);
        // The comparison has to come before the assignment, which makes the two equal.
        changed |= preset->dmxDefault != expected;
        preset->dmxDefault = expected;
    }
    return changed;
}

bool checkIconFunctions(const CZFLChannel& channel, QString& message)
{
    const auto contradicts = [](const CZFLPreset& preset) {
        const IconFunction* const row = findIconFunction(preset.icon, Qt::CaseSensitive);
        return row && preset.function != F::Undefined && preset.function != row->function;
    };
    if (!channel.takesPresets() || !findPreset(channel, contradicts)) return false;
    message = "Incorrect preset type\n";
    return true;
}

bool repairFunctionsFromIcons(CZFLChannel& channel)
{
    if (!channel.takesPresets()) return false;
    bool changed = false;
    for (const auto& preset : channel.presets) {
        // Letter case is ignored here but not in checkIconFunctions, so this can also change
        // presets that the check passes.
        const IconFunction* const row = findIconFunction(preset->icon, Qt::CaseInsensitive);
        if (!row || preset->function == row->function || preset->function == F::Undefined) continue;
        // Either result satisfies checkIconFunctions: the function matches the row, or it is
        // Undefined, which both methods skip.
        preset->function = row->repairedOn.contains(channel.type) ? row->function : F::Undefined;
        changed = true;
    }
    return changed;
}

bool checkBeamAssign(const CZFLChannel& channel, int beamCount, QString& message)
{
    if (indexOfUnknownBeam(channel, beamCount) < 0) return true;
    message = "Error in beam assign\n";
    return false;
}

// Call this until it returns true. With beams 0, 2 and 3 and beamCount 2, the first call removes
// 2, the second removes 3 and still returns false, and the third finds nothing.
bool repairBeamAssign(CZFLChannel& channel, int beamCount)
{
    const int unknown = indexOfUnknownBeam(channel, beamCount);
    if (unknown >= 0) channel.beams.remove(unknown);
    return unknown < 0;
}

bool checkColorMixNorm(const CZFLMode& mode, QString& message)
{
    QString finding;
    if (checkRgbNorm(mode, finding) && checkCmyNorm(mode, finding)) return true;
    message = "Missing a channel in RGB/CMY norm\n";
    return false;
}

bool completeRgb(CZFLMode& mode)
{
    return completeWithPlainChannels(mode, ChannelType::Red);
}

bool completeCmy(CZFLMode& mode)
{
    return completeWithPlainChannels(mode, ChannelType::Cyan);
}

bool addDefaultPreset(CZFLChannel& channel)
{
    if (!channel.takesPresets()) return true;
    const TypePresets* const row = typePresets(channel.type);
    // Tested before appendPreset, so that a failure leaves the channel as it was.
    if (!row) return false;
    CZFLPreset& preset = channel.appendPreset();
    preset.function = row->function;
    preset.name = row->name;
    preset.icon = row->icon;
    preset.dmxEnd = 255;
    preset.isDefault = true;
    preset.showDimmer = row->variable;
    return true;
}

} // namespace zephora
