/*
 * Turns palette entries into presets and inserts them into a channel. insertPendingPresets checks
 * the room, has initFromPending fill one new preset for each entry, and then hands them all over
 * together. initFromPending copies the entry, adds the start values of its function, settles which
 * rotation is meant and picks the target channel last. That order matters, because the later steps
 * read the function that the earlier ones have set.
 */
#include "editor/controls/presets/PendingPresets.h"

#include "editor/context/DocumentBase.h"
#include "editor/controls/presets/PresetDialogs.h"
#include "editor/controls/presets/PresetRanges.h"
#include "editor/model/CMode.h"
#include "editor/model/ColorTemperature.h"
#include "editor/model/PresetTargets.h"
#include "editor/support/Words.h"
#include "support/dialogs/Dialogs.h"

#include <optional>

namespace zephora {
namespace {

using F = PresetFunction;

bool isAnyOf(PresetFunction function, std::initializer_list<PresetFunction> functions)
{
    return std::find(functions.begin(), functions.end(), function) != functions.end();
}

// What isn't given stays as it is.
struct StartValues
{
    std::optional<int> paramMin = {};
    std::optional<int> paramMax = {};
    bool proportional = false;
};

// The braces fill paramMin, paramMax and proportional in this order: {50} sets the first parameter
// and leaves the second as it is, {} leaves both. The last line serves whatever no case has named,
// so Gobo gets 0 and 100 as a step. It relies on the order of PresetFunction: from RotationOff on,
// nothing becomes proportional there, which matters when a function is added to the enum.
StartValues startValues(PresetFunction function, int beamOpening)
{
    if (isAnyOf(function, {F::Color, F::HalfColor, F::ShutterOpen})) return {};
    if (isAnyOf(function, {F::DimmerFix, F::IrisFix, F::FocusFix, F::FrostFix, F::SpeedFix, F::SmokeFix})) return {50};
    if (isAnyOf(function, {F::GoboIndex, F::PrismIndex})) return {0, 720, true};
    if (isAnyOf(function, {F::LampOn, F::LampOff})) return {10, 10};
    if (isAnyOf(function, {F::Strobe, F::Flash})) return {0, 250, true};
    if (function == F::Zoom) return {0, beamOpening, true};
    if (function == F::ZoomFix) return {beamOpening / 2};
    if (function == F::Filter) return {1, 22, true};
    if (function == F::FilterFix) return {7};
    const bool isStep = isAnyOf(function, {F::Undefined, F::Gobo, F::Prism, F::ShutterClosed, F::BlackoutMoving});
    return {0, 100, !isStep && function < F::RotationOff};
}

void applyStartValues(CPreset& preset, const CCurPreset& entry, int beamOpening)
{
    // Must come first, because the filter colours are derived from these parameters. A Filter
    // starts with 1 and 22 and gets filterColor(1) and filterColor(22) in place of the entry's
    // colours; a FilterFix starts with 7 and replaces the first colour alone.
    applyFunctionDefaults(preset, beamOpening);
    if (preset.isRotation() ||
        isAnyOf(preset.function, {F::DimmerPulse, F::IrisPulse, F::RollerRotation, F::FrostPulse}))
        preset.effect = entry.parameter != 0;
    if (preset.isPrism()) preset.prismType = entry.parameter;
    if (isAnyOf(preset.function, {F::Filter, F::FilterFix})) preset.color = filterColor(preset.paramMin);
    if (preset.function == F::Filter) preset.color2 = filterColor(preset.paramMax);
}

bool askRotationType(const PresetSite& site, CPreset& preset, bool indexed)
{
    Dialogs::warning(site.window, getWordText(Word::Warning), getWordText(Word::SelectRotationType));
    return runRotationTypeDialog(site, preset, indexed);
}

// The palette has one entry for all rotations and one for all indexations; the channel tells what it is that turns.
bool resolveRotation(const PresetSite& site, CPreset& preset)
{
    if (!preset.isRotation() || preset.function == F::GoboShake || isSpeed(preset.function)) return true;
    // The start values were set for the entry's own function and aren't set again here. An index
    // entry on a PrismIndex channel becomes PrismIndex, and both index functions start with 0 and
    // 720. On a GoboRot channel no indexed row matches, so the user is asked.
    const bool indexed = isAnyOf(preset.function, {F::GoboIndex, F::PrismIndex});
    preset.function = linkedPresetKind(site.channel.type, indexed);
    return preset.function != F::Undefined || askRotationType(site, preset, indexed);
}

void reportNoRoom(const PresetSite& site)
{
    Dialogs::warning(site.window, getWordText(Word::Warning), getWordText(Word::NotEnoughSpace));
}

} // namespace

PresetFunction linkedPresetKind(ChannelType type, bool indexed)
{
    constexpr struct
    {
        ChannelType type;
        bool indexed;
        PresetFunction function;
    } kKinds[] = {
        {ChannelType::ColorRot, false, F::ColorRotation},
        {ChannelType::GoboRot, false, F::GoboRotation},
        {ChannelType::GoboIndex, true, F::GoboIndex},
        {ChannelType::Shake, false, F::GoboShake},
        {ChannelType::GoboWheelRot, false, F::GoboWheelRotation},
        {ChannelType::PrismRot, false, F::PrismRotation},
        {ChannelType::PrismIndex, true, F::PrismIndex},
    };
    for (const auto& kind : kKinds)
        if (kind.type == type && kind.indexed == indexed) return kind.function;
    return F::Undefined;
}

void applyFunctionDefaults(CPreset& preset, int beamOpening)
{
    const StartValues values = startValues(preset.function, beamOpening);
    preset.paramMin = values.paramMin.value_or(preset.paramMin);
    preset.paramMax = values.paramMax.value_or(preset.paramMax);
    // Switches proportional on but never off: a preset that is proportional already stays so when
    // its new function is a step.
    if (values.proportional) preset.showDimmer = true;
}

bool initFromPending(const PresetSite& site, CPreset& preset, const CCurPreset& entry)
{
    preset.function = entry.kind;
    preset.name = entry.name;
    preset.icon = entry.iconPath;
    preset.color = entry.color;
    preset.color2 = entry.color2;
    preset.catalogueGroup = int(entry.family);
    preset.cataloguePosition = entry.position;
    applyStartValues(preset, entry, site.document.library.beamOpening);
    // Comes before the choice of the target, since it may replace the function. A target that the
    // preset already has is kept if the function can act on it.
    const bool isAnswered = resolveRotation(site, preset);

    // The user says what a speed acts on.
    if (!preset.targetChannel || !canBeTarget(preset.function, *preset.targetChannel))
        preset.targetChannel = isSpeed(preset.function) ? nullptr : usualTarget(site.mode, preset.function);
    return isAnswered;
}

bool insertPendingPresets(const PresetSite& site, const QVector<CCurPreset>& entries, int after, bool shareEqually)
{
    if (entries.isEmpty()) return false;
    // Checked before a preset is made, so that a full channel raises no question about rotations
    // and stays as it was.
    if (!hasRoomFor(site.channel, after, entries.size())) {
        reportNoRoom(site);
        return false;
    }
    NewPresets presets;
    for (const CCurPreset& entry : entries) {
        CPreset& preset = *presets.emplace_back(std::make_unique<CPreset>());
        initFromPending(site, preset, entry);
    }
    // Asked before the insertion, which changes the ranges that the question is about.
    const bool sharesAnew = shareEqually && hasSharedRanges(site.channel);
    insertPresets(site.channel, after, std::move(presets));
    // The presets are in the channel by now, so a failure here gives a message but still counts as
    // an insertion.
    if (sharesAnew && !shareRangesEqually(site.channel)) reportNoRoom(site);
    return true;
}

} // namespace zephora
