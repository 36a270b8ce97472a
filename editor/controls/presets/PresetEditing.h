// What the preset editor does to the presets of a channel besides their ranges: names, flags, the multiple selection
// and groups of similar presets. No window is involved.
#pragma once

#include "editor/model/CChannel.h"

namespace zephora {

// Replaces "&", "+" and "%", and appends a number if another preset of the channel has the name.
void makeNameUnique(const CChannel& channel, CPreset& preset);
// The letters of the rotary, index and shake flags that stand before a preset's name: "R-", "RIS-"; empty without one.
QString flagMark(const CPreset& preset);
// After the flags were changed: replaces the mark that they gave the name before. The rest of the name stays.
void updateFlagMark(const CChannel& channel, CPreset& preset, const QString& formerMark);

int selectedCount(const CChannel& channel);
void clearSelection(CChannel& channel);

// How far a flag that is toggled on one preset reaches. With two or more presets selected, it reaches those.
struct ToggleScope
{
    bool wholeChannel = false;   // without such a selection: every preset gets the new value
    bool keepsSelection = false; // with one: it stays
};

// A preset that becomes the default takes the flag from all others.
void toggleDefault(CChannel& channel, int index);
void toggleProportional(CChannel& channel, int index, ToggleScope scope);
void toggleRotary(CChannel& channel, int index, ToggleScope scope);
void toggleShake(CChannel& channel, int index, ToggleScope scope);
void toggleIndex(CChannel& channel, int index, ToggleScope scope);

// Whether all selected presets belong to one group.
bool selectionSharesId(const CChannel& channel);
// Makes a group of the selected presets. If one of them has a group, they all join that.
void setSimilarPresets(CChannel& channel);
// Takes the preset, and the selected ones of its group, out of the group.
void removeFromSimilar(CChannel& channel, int index);
// Dissolves the preset's group.
void removeAllSimilar(CChannel& channel, int index);
// Gives a preset that is new in a group the group's colour, and a new group a free one.
void colorSimilarGroups(CChannel& channel);

} // namespace zephora
