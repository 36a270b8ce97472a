/*
 * Edits presets, channels and modes in place to cure findings of the library check. Most
 * corrections search the channel or mode themselves, while those for targets and group labels work
 * on lists that a rule has filled, whose pointers must still lead into the same model. A link to a
 * partner or target is kept twice, as an index and as a pointer, and the corrections that make one
 * set both together.
 */
#include "editor/check/Corrections.h"

#include "editor/check/PresetQueries.h"
#include "editor/model/CZFLMode.h"
#include "editor/model/ChannelLinks.h"
#include "editor/model/IconFunctions.h"
#include "editor/model/PresetTargets.h"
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
    // Every preset suits an Undef channel, so its first one becomes the default.
    if (row.type == T::Undef) return true;
    if (preset.function != row.function) return false;
    // For colours the value decides, not the icon.
    if (row.type == T::Color) return preset.color == kWhite;
    // Rotations have many icons, none of them more usual than another.
    const bool anyIcon = row.type == T::RollerY || (needsTarget(row.type) && row.type != T::Speed);
    return anyIcon || iconFileName(preset.icon) == iconFileName(row.icon);
}

// Without `orFine` the coarse half stands for a 16-bit pair. Returns -1 if there is no such channel.
int lastIndexOfType(const CZFLMode& mode, T type, bool orFine)
{
    const auto matches = [&](const CZFLChannel& channel) { return channel.type == type && (orFine || !channel.lsb); };
    int index = mode.channelCount() - 1;
    while (index >= 0 && !matches(*mode.channels[index]))
        --index;
    return index;
}

// Whether `half` forms a sound pair with a channel other than `channel`.
bool isPairedElsewhere(const CZFLMode& mode, const CZFLChannel& half, const CZFLChannel& channel)
{
    // The link must lead back as well. If half 3 names 4 but 4 names 7, half 3 is still free. A
    // half that is paired with `channel` itself also counts as free.
    const CZFLChannel* const partner = mode.channelAt(half.index16);
    return partner && partner != &channel && partner->type == half.type && partner->index16 == half.index &&
           (half.msb ? partner->lsb : partner->msb);
}

QString takeUnusedGroupId(CZFLChannel& channel)
{
    QSet<QString> used;
    for (const auto& preset : channel.presets)
        used += preset->id;
    // Takes the lowest free number. With the labels of 0 and 1 in use it returns that of 2 and
    // raises minPresetId to 3; a higher minPresetId stays.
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
    // Three attempts, from the best match to the weakest: the usual function with its usual look,
    // then a function of the type's default family, then simply the first preset.
    CZFLPreset* chosen = findPreset(channel, [row](const CZFLPreset& preset) { return isUsualDefault(preset, *row); });
    if (!chosen) chosen = findFunction(channel, row->defaultFamily);
    if (!chosen) chosen = channel.presets.front().get();
    chosen->isDefault = true;
    return true;
}

bool setNameFromType(CZFLChannel& channel)
{
    // Tested before the name is touched, so a failure leaves the old name.
    if (!isKnownType(channel.type)) return false;
    channel.name = (channel.lsb ? "micro " : "") + channelTypeName(channel.type);
    return true;
}

bool pairMicroChannel(CZFLMode& mode, CZFLChannel& channel)
{
    bool foundHalf = false;
    for (const auto& other : mode.channels) {
        if (other.get() == &channel || other->type != channel.type) continue;
        if (!(other->msb || other->lsb) || !(channel.msb || channel.lsb)) continue;
        if (isPairedElsewhere(mode, *other, channel)) continue;
        // Also set by a free half of the same kind. If two coarse halves are all there is, the
        // call fails and the flags stay; they are cleared only if no free half was seen.
        foundHalf = true;
        if ((channel.msb && other->lsb) || (channel.lsb && other->msb)) {
            // Both channels are updated at once, since checkMicroChannel() follows the link from
            // either side.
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

bool completeColorMix(CZFLMode& mode, ChannelType first, const std::function<void(int, ChannelType)>& insert)
{
    // Relies on the three colours of a mix following one another in ChannelType.
    const T second = T(int(first) + 1);
    const T third = T(int(first) + 2);
    const auto last = [&mode](T type) { return lastIndexOfType(mode, type, true); };

    if (last(first) < 0) {
        // The coarse half is wanted here, because the new channel goes in front of it and must not
        // split a 16-bit pair.
        const int position = lastIndexOfType(mode, last(second) >= 0 ? second : third, false);
        if (position < 0) return true; // the mode has no such mix
        insert(position, first);
    }
    // Positions are looked up again after each insertion, as the channels behind it have moved.
    // With only a 16-bit Green at 2 and 3, Red goes to 2, Green moves to 3 and 4, and Blue goes to
    // 5.
    if (last(second) < 0) insert(last(first) + 1, second);
    if (last(third) < 0) insert(last(second) + 1, third);
    // Until here only list positions were used; the insertions have left the stored indices
    // behind.
    mode.renumberChannels();
    return true;
}

bool assignTargetChannels(CZFLMode& mode, PresetList& presets)
{
    PresetList remaining;
    for (CZFLPreset* preset : qAsConst(presets)) {
        if (CZFLChannel* const target = usualTarget(mode, preset->function)) {
            preset->target = target->index;
            preset->targetChannel = target;
        }
        // A preset that had a target before keeps it and leaves the list, even if its function has
        // no usual target in this mode.
        if (!preset->targetChannel) remaining += preset;
    }
    presets = remaining;
    return presets.isEmpty();
}

bool clampZoomToBeamOpening(CZFLChannel& channel, int limit)
{
    forEachPreset(channel, [limit](CZFLPreset& preset) {
        if (!isZoom(preset)) return;
        // Both ends are limited, as either may be the larger. With a limit of 30, 10 to 45 becomes
        // 10 to 30, and 40 to 50 becomes 30 to 30.
        preset.paramMin = std::min(preset.paramMin, limit);
        preset.paramMax = std::min(preset.paramMax, limit);
    });
    return true;
}

bool setShutterOpenDefault(CZFLChannel& channel)
{
    CZFLPreset* const open = findPreset(channel, [](const CZFLPreset& preset) {
        return preset.function == F::Undefined && iconFileName(preset.icon).toLower() == "shutteropen";
    });
    if (channel.type != T::Shutter || !open) return false;
    open->function = F::ShutterOpen;
    // Marks this preset and clears all other marks in one pass.
    for (const auto& preset : channel.presets)
        preset->isDefault = preset.get() == open;
    return true;
}

bool nameSimilarGroups(CZFLChannel& channel, const SimilarGroups& groups)
{
    for (const CZFLSimilarPresets& group : groups) {
        // Presets of one name are never reported as alike, but a label that some lack would be reported for ever.
        const auto isOfGroup = [&](const CZFLPreset& preset) { return haveSameEffect(preset, *group.first()); };
        const CZFLPreset* const labelled =
            findPreset(channel, [&](const CZFLPreset& preset) { return isOfGroup(preset) && !preset.id.isEmpty(); });
        // An existing label is reused, and the first one found wins: with "", "x" and "y" all
        // three get "x".
        const QString id = labelled ? labelled->id : takeUnusedGroupId(channel);
        for (const auto& preset : channel.presets)
            if (isOfGroup(*preset)) preset->id = id;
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
        // An icon's function is given only on the channel types listed for it; elsewhere the
        // preset stays as it is.
        if (!row || !row->assignedOn.contains(channel.type)) continue;
        preset->function = row->function;
        // The Prism function gets no target here, even on a prism wheel.
        if (isWheel && row->function != F::Prism) {
            preset->target = channel.index;
            preset->targetChannel = &channel;
        }
        changed = true;
    }
    return changed;
}

bool makeFixPreset(CZFLChannel& channel)
{
    CZFLPreset* const preset = findLinearPresetWithoutRange(channel);
    if (!preset) return true;
    // Needs a fixed variant for each linear function that the search can return.
    const FixedVariant& variant = *fixedVariant(preset->function);
    preset->function = variant.fixed;
    preset->icon = variant.icon;
    // False asks the caller to call again, because further presets may have the same fault.
    return false;
}

} // namespace zephora
