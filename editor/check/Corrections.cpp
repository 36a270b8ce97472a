#include "editor/check/Corrections.h"

#include "editor/check/PresetQueries.h"
#include "editor/model/CZFLMode.h"
#include "editor/model/IconFunctions.h"
#include "editor/model/TypePresets.h"
#include "editor/support/IconFiles.h"

#include <QSet>

#include <algorithm>

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;

bool isUsualDefault(const CZFLPreset& preset, const TypePresets& row)
{
    if (row.type == T::Undef) return true;
    if (preset.function != row.function) return false;
    if (row.type == T::Color) return preset.color == kWhite;
    // Rotations have many icons, none of them more usual than another.
    const bool anyIcon = row.type == T::RollerY || (needsTarget(row.type) && row.type != T::Speed);
    return anyIcon || iconFileName(preset.icon) == iconFileName(row.icon);
}

EnumSet<T> targetTypesOf(F function)
{
    switch (function) {
    case F::ColorRotation:
        return {T::Color};
    case F::GoboRotation:
    case F::GoboIndex:
    case F::GoboShake:
    case F::GoboWheelRotation:
        return {T::Gobo};
    case F::Speed:
    case F::SpeedTracking:
    case F::SpeedFix:
        return {T::Pan, T::Tilt};
    case F::PrismRotation:
    case F::PrismIndex:
        return {T::Prism};
    default:
        return {};
    }
}

void aimAtFirst(const CZFLMode& mode, CZFLPreset& preset, EnumSet<T> types)
{
    for (int i = 0; i < mode.channelCount(); ++i) {
        if (!types.contains(mode.channels[i]->type)) continue;
        preset.target = i;
        preset.targetChannel = mode.channelAt(i);
        return;
    }
}

int lastIndexOfType(const CZFLMode& mode, T type)
{
    int index = mode.channelCount() - 1;
    while (index >= 0 && mode.channels[index]->type != type)
        --index;
    return index;
}

bool completeWithPlainChannels(CZFLMode& mode, T first)
{
    return completeColorMix(mode, first, [&mode](int position, T type) {
        CZFLChannel& channel = mode.insertChannel(position);
        channel.type = type;
        setNameFromType(channel);
    });
}

// Whether `half` forms a sound pair with a channel other than `channel`.
bool isPairedElsewhere(const CZFLMode& mode, const CZFLChannel& half, const CZFLChannel& channel)
{
    const CZFLChannel* const partner = mode.channelAt(half.index16);
    return partner && partner != &channel && partner->type == half.type && partner->index16 == half.index &&
           (half.msb ? partner->lsb : partner->msb);
}

QString takeUnusedGroupId(CZFLChannel& channel)
{
    QSet<QString> used;
    for (const auto& preset : channel.presets)
        used += preset->id;
    int number = 0;
    while (used.contains(presetGroupId(number)))
        ++number;
    // Groups that the user makes afterwards must not get this label either.
    channel.minPresetId = std::max(channel.minPresetId, number + 1);
    return presetGroupId(number);
}

} // namespace

bool setDefaultPreset(CZFLChannel& channel)
{
    const TypePresets* const row = typePresets(channel.type);
    if (!channel.takesPresets() || !row) return true;
    if (channel.presets.empty()) return false;
    CZFLPreset* chosen = findPreset(channel, [row](const CZFLPreset& preset) { return isUsualDefault(preset, *row); });
    if (!chosen) chosen = findFunction(channel, row->defaultFamily);
    if (!chosen) chosen = channel.presets.front().get();
    chosen->isDefault = true;
    return true;
}

bool setNameFromType(CZFLChannel& channel)
{
    if (!isKnownType(channel.type)) return false;
    channel.name = (channel.lsb ? "micro " : "") + channelTypeName(channel.type);
    return true;
}

bool addDefaultPreset(CZFLChannel& channel)
{
    if (!channel.takesPresets()) return true;
    const TypePresets* const row = typePresets(channel.type);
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

bool pairMicroChannel(CZFLMode& mode, CZFLChannel& channel)
{
    bool foundHalf = false;
    for (const auto& other : mode.channels) {
        if (other.get() == &channel || other->type != channel.type) continue;
        if (!(other->msb || other->lsb) || !(channel.msb || channel.lsb)) continue;
        if (isPairedElsewhere(mode, *other, channel)) continue;
        foundHalf = true;
        if ((channel.msb && other->lsb) || (channel.lsb && other->msb)) {
            channel.index16 = other->index;
            channel.partner16 = other.get();
            other->index16 = channel.index;
            other->partner16 = &channel;
            return true;
        }
    }
    if (foundHalf) return false;
    channel.msb = false;
    channel.lsb = false;
    channel.index16 = 0;
    channel.partner16 = nullptr;
    return true;
}

bool completeRgb(CZFLMode& mode)
{
    return completeWithPlainChannels(mode, T::Red);
}

bool completeCmy(CZFLMode& mode)
{
    return completeWithPlainChannels(mode, T::Cyan);
}

bool completeColorMix(CZFLMode& mode, ChannelType first, const std::function<void(int, ChannelType)>& insert)
{
    const T second = T(int(first) + 1);
    const T third = T(int(first) + 2);
    const auto last = [&mode](T type) { return lastIndexOfType(mode, type); };

    if (last(first) < 0) {
        const int position = last(second) >= 0 ? last(second) : last(third);
        if (position < 0) return true; // the mode has no such mix
        insert(position, first);
    }
    if (last(second) < 0) insert(last(first) + 1, second);
    if (last(third) < 0) insert(last(second) + 1, third);
    mode.renumberChannels();
    return true;
}

bool assignTargetChannels(CZFLMode& mode, PresetList& presets)
{
    PresetList remaining;
    for (CZFLPreset* preset : qAsConst(presets)) {
        aimAtFirst(mode, *preset, targetTypesOf(preset->function));
        if (!preset->targetChannel) remaining += preset;
    }
    presets = remaining;
    return presets.isEmpty();
}

bool clampZoomToBeamOpening(CZFLChannel& channel, int limit)
{
    if (channel.type != T::Zoom) return true;
    for (const auto& preset : channel.presets)
        preset->paramMax = std::min(preset->paramMax, limit);
    return true;
}

bool setShutterOpenDefault(CZFLChannel& channel)
{
    CZFLPreset* const open = findPreset(channel, [](const CZFLPreset& preset) {
        return preset.function == F::Undefined && iconFileName(preset.icon).toLower() == "shutteropen";
    });
    if (channel.type != T::Shutter || !open) return false;
    open->function = F::ShutterOpen;
    for (const auto& preset : channel.presets)
        preset->isDefault = preset.get() == open;
    return true;
}

bool nameSimilarGroups(CZFLChannel& channel, const SimilarGroups& groups)
{
    QSet<const CZFLPreset*> named;
    for (const CZFLSimilarPresets& group : groups) {
        // Groups overlap when some of their presets shared a label before; they become one.
        const auto shared = std::find_if(group.begin(), group.end(), [&](auto* p) { return named.contains(p); });
        const QString id = shared != group.end() ? (*shared)->id : takeUnusedGroupId(channel);
        for (CZFLPreset* preset : group) {
            preset->id = id;
            named += preset;
        }
    }
    return true;
}

bool assignFunctionsFromIcons(CZFLChannel& channel)
{
    if (!channel.takesPresets()) return true;
    // A wheel that carries its own rotation presets is their target.
    const bool isWheel = EnumSet<T>{T::Color, T::Gobo, T::Prism}.contains(channel.type);
    bool changed = false;
    for (const auto& preset : channel.presets) {
        if (preset->function != F::Undefined || preset->name == kNoFunction) continue;
        const IconFunction* const row = findIconFunction(preset->icon, Qt::CaseInsensitive);
        if (!row || !row->assignedOn.contains(channel.type)) continue;
        preset->function = row->function;
        if (isWheel && row->function != F::Prism) {
            preset->target = channel.index;
            preset->targetChannel = &channel;
        }
        changed = true;
    }
    return changed;
}

bool repairFunctionsFromIcons(CZFLChannel& channel)
{
    if (!channel.takesPresets()) return false;
    bool changed = false;
    for (const auto& preset : channel.presets) {
        const IconFunction* const row = findIconFunction(preset->icon, Qt::CaseInsensitive);
        if (!row || preset->function == row->function || preset->function == F::Undefined) continue;
        preset->function = row->repairedOn.contains(channel.type) ? row->function : F::Undefined;
        changed = true;
    }
    return changed;
}

bool fixDefaultValues(const PresetList& presets)
{
    bool changed = false;
    for (CZFLPreset* preset : presets) {
        const quint8 expected = expectedDefaultValue(*preset);
        changed |= preset->dmxDefault != expected;
        preset->dmxDefault = expected;
    }
    return changed;
}

bool makeFixPreset(CZFLChannel& channel)
{
    CZFLPreset* const preset = findLinearPresetWithoutRange(channel);
    if (!preset) return true;
    const FixedVariant& variant = *fixedVariant(preset->function);
    preset->function = variant.fixed;
    preset->icon = variant.icon;
    return false;
}

bool repairBeamAssign(CZFLChannel& channel, int beamCount)
{
    const int unknown = indexOfUnknownBeam(channel, beamCount);
    if (unknown >= 0) channel.beams.remove(unknown);
    return unknown < 0;
}

} // namespace zephora
