/*
 * Changes the flags, names, selection and groups of a channel's presets, without dialogs or
 * painting. The toggles read the new state from the clicked preset and let applyInScope spread it
 * to the selection or the whole channel. Groups exist only as equal ids on presets, so the group
 * functions collect the members by id each time. The marks in front of a name follow the effect
 * flags through flagMark and updateFlagMark.
 */
#include "editor/controls/presets/PresetEditing.h"

#include "editor/controls/channels/UniqueName.h"

namespace zephora {
namespace {

// The result is a finished list in channel order, so callers may change the very property that
// they searched by while they walk through it.
template <typename Predicate>
QVector<CPreset*> presetsWhere(const CChannel& channel, Predicate matches)
{
    QVector<CPreset*> found;
    for (int i = 0; i < channel.presetCount(); ++i)
        if (matches(channel.preset(i))) found += &channel.preset(i);
    return found;
}

QVector<CPreset*> selectedPresets(const CChannel& channel)
{
    return presetsWhere(channel, [](const CPreset& preset) { return preset.marked; });
}

// An empty id matches the presets that belong to no group.
QVector<CPreset*> groupOf(const CChannel& channel, const QString& id)
{
    return presetsWhere(channel, [&](const CPreset& preset) { return preset.id == id; });
}

// Calls `apply` for the preset at `index`, then for the others in the scope. Its second argument tells whether the
// selection is the scope.
template <typename Apply>
void applyInScope(CChannel& channel, int index, ToggleScope scope, Apply apply)
{
    CPreset& clicked = channel.preset(index);
    // From two selected presets on, the selection is the scope and wholeChannel is ignored. The
    // clicked preset is changed in either case, even if it isn't selected itself.
    const bool bySelection = selectedCount(channel) >= 2;
    const auto isReached = [&](const CPreset& other) {
        return &other != &clicked && (bySelection ? other.marked : scope.wholeChannel);
    };
    apply(clicked, bySelection);
    for (CPreset* other : presetsWhere(channel, isReached))
        apply(*other, bySelection);
    if (bySelection && !scope.keepsSelection) clearSelection(channel);
}

void toggleEffect(CChannel& channel, int index, ToggleScope scope, bool CZFLPreset::*flag)
{
    // Read once from the clicked preset, so that presets with mixed states all end up alike
    // instead of each being flipped.
    const bool on = !(channel.preset(index).*flag);
    applyInScope(channel, index, scope, [&](CPreset& preset, bool) {
        const QString formerMark = flagMark(preset);
        // The preset's own range sets the speed, so it can serve one effect only.
        if (preset.selfRotary) preset.rotary = preset.shake = preset.indexed = false;
        preset.*flag = on;
        updateFlagMark(channel, preset, formerMark);
    });
}

void clearOtherDefaults(CChannel& channel, int kept)
{
    for (int i = 0; i < channel.presetCount(); ++i)
        if (i != kept) channel.preset(i).isDefault = false;
}

void leaveGroup(CPreset& preset)
{
    // A palette colour of 0 means none; colorSimilarGroups would otherwise still have a colour to
    // pass on if the preset joined another group.
    preset.id.clear();
    preset.paletteColor = 0;
    preset.marked = false;
}

// The library check labels groups too, without advancing the channel's counter.
QString unusedGroupId(CChannel& channel)
{
    QString id = channel.nextPresetGroupId();
    while (!groupOf(channel, id).isEmpty())
        id = channel.nextPresetGroupId();
    return id;
}

} // namespace

void makeNameUnique(const CChannel& channel, CPreset& preset)
{
    makeUniqueAmong(channel.presets, preset, QLatin1String("&+%"));
}

QString flagMark(const CPreset& preset)
{
    // By the bits rotary 1, shake 2 and indexed 4.
    static const char* const kMarks[] = {"", "R-", "S-", "RS-", "I-", "RI-", "SI-", "RIS-"};
    // A rotating and indexed preset gives 1 + 4 = 5, hence "RI-".
    return kMarks[preset.rotary + 2 * preset.shake + 4 * preset.indexed];
}

void updateFlagMark(const CChannel& channel, CPreset& preset, const QString& formerMark)
{
    const QString mark = flagMark(preset);
    if (mark == formerMark) return;
    // Replaces the old mark or, if the user has removed it, puts the new one in front. When
    // "R-Star" also shakes, the mark goes from "R-" to "RS-": two characters are cut and the name
    // becomes "RS-Star". A plain "Star" ends up the same.
    const bool isMarked = preset.name.startsWith(formerMark);
    preset.name = mark + preset.name.mid(isMarked ? formerMark.size() : 0);
    makeNameUnique(channel, preset);
}

int selectedCount(const CChannel& channel)
{
    return selectedPresets(channel).size();
}

void clearSelection(CChannel& channel)
{
    for (CPreset* preset : selectedPresets(channel))
        preset->marked = false;
}

void toggleDefault(CChannel& channel, int index)
{
    CPreset& preset = channel.preset(index);
    preset.isDefault = !preset.isDefault;
    // Switching the flag off leaves the channel without a default preset, which is allowed.
    if (preset.isDefault) clearOtherDefaults(channel, index);
}

void toggleProportional(CChannel& channel, int index, ToggleScope scope)
{
    const bool on = !channel.preset(index).showDimmer;
    applyInScope(channel, index, scope, [=](CPreset& preset, bool bySelection) {
        preset.showDimmer = on;
        // In a selection, selfRotary follows for gobos and prisms alone; otherwise it follows for
        // each preset reached.
        if (!bySelection || preset.isGobo() || preset.isPrism()) preset.selfRotary = on;
    });
}

void toggleRotary(CChannel& channel, int index, ToggleScope scope)
{
    toggleEffect(channel, index, scope, &CZFLPreset::rotary);
}

void toggleShake(CChannel& channel, int index, ToggleScope scope)
{
    toggleEffect(channel, index, scope, &CZFLPreset::shake);
}

void toggleIndex(CChannel& channel, int index, ToggleScope scope)
{
    toggleEffect(channel, index, scope, &CZFLPreset::indexed);
}

// True for an empty selection as well, so callers check the count first.
bool selectionSharesId(const CChannel& channel)
{
    const auto selected = selectedPresets(channel);
    return std::all_of(selected.begin(), selected.end(),
                       [&](const CPreset* preset) { return !preset->id.isEmpty() && preset->id == selected[0]->id; });
}

void setSimilarPresets(CChannel& channel)
{
    const auto selected = selectedPresets(channel);
    QString id = unusedGroupId(channel);
    // The last selected preset with an id decides: with none, "A" and "B" in this order, all three
    // get "B". Presets of "A" that aren't selected stay in "A".
    for (const CPreset* preset : selected)
        if (!preset->id.isEmpty()) id = preset->id;
    for (CPreset* preset : selected) {
        preset->id = id;
        preset->marked = false;
    }
    // The whole group gets the new colour, including members that weren't selected, so that it
    // keeps a single one.
    const ColorRef color = channel.nextPaletteColor();
    for (CPreset* preset : groupOf(channel, id))
        preset->paletteColor = color;
}

void removeFromSimilar(CChannel& channel, int index)
{
    const CPreset& clicked = channel.preset(index);
    // Selected presets of other groups aren't touched. The list is complete before the loop clears
    // the id of the clicked preset, which it was searched by.
    for (CPreset* preset : groupOf(channel, clicked.id))
        if (preset == &clicked || preset->marked) leaveGroup(*preset);
}

void removeAllSimilar(CChannel& channel, int index)
{
    for (CPreset* preset : groupOf(channel, channel.preset(index).id))
        leaveGroup(*preset);
}

void colorSimilarGroups(CChannel& channel)
{
    const auto isColored = [](const CPreset& preset) { return !preset.id.isEmpty() && preset.paletteColor != 0; };
    // If members differ in colour, the first in channel order wins: its colour has overwritten the
    // others by the time their turn comes.
    for (const CPreset* colored : presetsWhere(channel, isColored))
        for (CPreset* member : groupOf(channel, colored->id))
            member->paletteColor = colored->paletteColor;
    channel.assignPresetColors();
}

} // namespace zephora
