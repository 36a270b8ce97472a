/*
 * Builds the preset editor's context menus and carries out their commands. A menu entry holds a
 * lambda that calls a command; the command changes the channel, through the functions of
 * PresetEditing where flags and groups are concerned, and ends with finishEdit or finishInsertion
 * so that the editor catches up. Commands that open a dialog leave the preset alone and skip that
 * last step when the user cancels. Presets are addressed by index or by reference, and both hold
 * only until the channel's presets are inserted or removed.
 */
#include "editor/controls/presets/PresetCommands.h"

#include "editor/context/EditorContext.h"
#include "editor/controls/basic/CommandMenu.h"
#include "editor/controls/presets/CChannelPresets.h"
#include "editor/controls/presets/PendingPresets.h"
#include "editor/controls/presets/PresetDialogs.h"
#include "editor/controls/presets/PresetRanges.h"
#include "editor/model/CMode.h"
#include "editor/model/ChannelLinks.h"
#include "editor/model/CopiedObjects.h"
#include "editor/support/Words.h"
#include "support/dialogs/Dialogs.h"

#include <QColorDialog>
#include <QGuiApplication>

namespace zephora {
namespace {

// Of a preset that gets another picture for the same function.
void keepSettings(const CPreset& former, CPreset& preset)
{
    // Without this the start values that initFromPending sets would replace what the user has
    // tuned. The name and the icon aren't listed, so they come from the new entry.
    preset.paramMin = former.paramMin;
    preset.paramMax = former.paramMax;
    preset.showDimmer = former.showDimmer;
    preset.color = former.color;
    preset.color2 = former.color2;
    preset.targetChannel = former.targetChannel;
}

} // namespace

// channel_ is taken from site_, so site_ must stay declared before it in the class.
PresetCommands::PresetCommands(CChannelPresets& editor) : editor_(editor), site_(editor.site()), channel_(site_.channel)
{
}

void PresetCommands::showPresetMenu(const QPoint& globalPoint, int index)
{
    CPreset& preset = channel_.preset(index);
    CommandMenu menu(&editor_);
    // Delete, rename, copy and paste concern a single preset, so they are left out while several
    // are selected.
    if (selectedCount(channel_) <= 1) addEditEntries(menu, index);
    menu.addSeparator();
    addSimilarEntries(menu, index);
    menu.addSeparator();
    addFlagEntry(menu, Word::DefaultPreset, index, PresetFlag::Default);
    addStepEntries(menu, index);
    menu.addSeparator();
    // Capturing by reference works here because the menu is run before this method returns. The
    // helpers that add entries return earlier, so their lambdas capture by value.
    menu.add(getWordText(Word::ModifyPreset), [&] { modifyPreset(preset); });
    if (preset.hasProperties()) menu.add(getWordText(Word::Properties), [&] { editProperties(preset); });
    if (preset.isGobo() || preset.isPrism()) {
        menu.addSeparator();
        addFlagEntry(menu, Word::RotatingGobo, index, PresetFlag::Rotary);
    }
    if (preset.isGobo()) {
        addFlagEntry(menu, Word::GoboShake, index, PresetFlag::Shake);
        addFlagEntry(menu, Word::GoboIndexation, index, PresetFlag::Index);
        menu.add(getWordText(Word::Color), [&] { chooseColor(preset); });
    }
    menu.exec(globalPoint);
}

void PresetCommands::showEmptyAreaMenu(const QPoint& globalPoint)
{
    CommandMenu menu(&editor_);
    addPasteEntry(menu, -1);
    menu.exec(globalPoint);
}

void PresetCommands::addEditEntries(CommandMenu& menu, int index)
{
    menu.add(getWordText(Word::Delete), [=] { deletePreset(index); });
    menu.add(getWordText(Word::Rename), [=] { editor_.beginRename(index); });
    // Keeps a pointer to the preset and not a snapshot: a later paste takes the values that the
    // preset has by then.
    menu.add(getWordText(Word::Copy), [=] { copiedObjects().copiedPreset = &channel_.preset(index); });
    addPasteEntry(menu, index);
}

void PresetCommands::addPasteEntry(CommandMenu& menu, int after)
{
    menu.add(getWordText(Word::Paste), [=] { pastePreset(after); }).setEnabled(copiedObjects().copiedPreset);
}

void PresetCommands::addSimilarEntries(CommandMenu& menu, int index)
{
    const QString id = channel_.preset(index).id;
    const auto addRemoval = [&](Word::Id word, void (*remove)(CChannel&, int)) {
        menu.add(getWordText(word) + " (" + id + ")", [=] {
            remove(channel_, index);
            editor_.finishEdit();
        });
    };
    // With at most one preset selected the entries concern the clicked one, and there are none if
    // it has no group. With several, a common group can be left, and anything else can be joined
    // into one group.
    if (selectedCount(channel_) <= 1) {
        if (id.isEmpty()) return;
        addRemoval(Word::RemoveFromSimilarPresets, removeFromSimilar);
        addRemoval(Word::RemoveAllSimilarPresets, removeAllSimilar);
    } else if (selectionSharesId(channel_)) {
        addRemoval(Word::RemoveFromSimilarPresets, removeFromSimilar);
    } else {
        menu.add(getWordText(Word::SetSimilarPresets), [=] {
            setSimilarPresets(channel_);
            editor_.finishEdit();
        });
    }
}

void PresetCommands::addFlagEntry(CommandMenu& menu, int word, int index, PresetFlag flag)
{
    // The modifier keys are read when the entry is chosen, not when the menu is built, so Ctrl can
    // be pressed while the menu is open.
    menu.addChecked(getWordText(word), isFlagSet(channel_.preset(index), flag),
                    [=] { toggleFlag(index, flag, QGuiApplication::keyboardModifiers()); });
}

void PresetCommands::addStepEntries(CommandMenu& menu, int index)
{
    // Two entries stand for one flag, like a pair of radio buttons. The command behind them
    // toggles, so the entry of the current state must do nothing: choosing Proportional on a
    // proportional preset would otherwise make it a step.
    for (const bool proportional : {false, true}) {
        const bool isCurrent = channel_.preset(index).showDimmer == proportional;
        menu.addChecked(getWordText(proportional ? Word::Proportional : Word::Step), isCurrent, [=] {
            if (!isCurrent) toggleFlag(index, PresetFlag::Proportional, QGuiApplication::keyboardModifiers());
        });
    }
}

void PresetCommands::toggleFlag(int index, PresetFlag flag, Qt::KeyboardModifiers modifiers)
{
    // Ctrl keeps the selection, and Ctrl with Shift also extends the change to the whole channel;
    // Shift alone has no effect. The default flag takes no scope, since a channel has at most one
    // default preset.
    ToggleScope scope;
    scope.keepsSelection = modifiers.testFlag(Qt::ControlModifier);
    scope.wholeChannel = scope.keepsSelection && modifiers.testFlag(Qt::ShiftModifier);
    switch (flag) {
    case PresetFlag::Default:
        toggleDefault(channel_, index);
        break;
    case PresetFlag::Proportional:
        toggleProportional(channel_, index, scope);
        break;
    case PresetFlag::Rotary:
        toggleRotary(channel_, index, scope);
        break;
    case PresetFlag::Shake:
        toggleShake(channel_, index, scope);
        break;
    case PresetFlag::Index:
        toggleIndex(channel_, index, scope);
        break;
    }
    editor_.finishEdit();
}

void PresetCommands::pastePreset(int after)
{
    const CPreset* const copied = copiedObjects().copiedPreset;
    // A negative position means the empty area, where pasting is meant for a channel without
    // presets.
    if (!copied || (after < 0 && !channel_.presets.empty())) return;
    CPreset* const copy = insertPresetCopy(channel_, after, *copied);
    if (!copy)
        return Dialogs::warning(&editor_, getWordText(Word::Warning),
                                untranslatedText("Not enough space to insert new preset(s)"));
    // The holder of a second group has the index of its channel.
    copyLinks(site_.mode, *copied, *copy, site_.mode.channel(channel_.index));
    // The copy lies right behind `after`; in an empty channel, -1 gives index 0.
    editor_.finishInsertion(after + 1);
}

void PresetCommands::deletePreset(int index)
{
    deleteFromMode(site_.mode, [&] { removePreset(channel_, index); });
    // The editor's indexes are stale now: after deleting the last of four presets, a hover index
    // of 3 would point past the end. They must be dropped before finishEdit works with them.
    editor_.forgetPointer();
    editor_.finishEdit();
}

void PresetCommands::modifyPreset(CPreset& preset)
{
    const QVector<CCurPreset>& chosen = site_.context.drag.curPresets;
    if (!runPresetSelectionDialog(site_, preset) || chosen.isEmpty()) return;
    // All changes go into a working copy first, so that cancelling the question about the rotation
    // leaves the preset untouched.
    CPreset modified(preset);
    modified.copyValues(preset);
    // The entry is copied because `chosen` refers to the context's own list, and initFromPending
    // may open another dialog while it still reads the entry.
    if (!initFromPending(site_, modified, CCurPreset(chosen.first()))) return;
    // A colour preset is excepted, because its new colours are the very thing that was chosen.
    if (modified.function == preset.function && !preset.isColor()) keepSettings(preset, modified);
    // This and the next value describe the former state, so they must be read before copyValues
    // overwrites it.
    const bool wasUsual = preset.hasUsualDefaultValue();
    const bool openedAtEnd = preset.opensAtEnd();
    preset.copyValues(modified);
    // "Correct" lets other presets rest at the start of their range, where a dimmer would stay dark.
    const bool wouldStayDark = !openedAtEnd && preset.opensAtEnd() && preset.dmxDefault == preset.dmxStart;
    // With a start and a default of 100, a change to a function that opens at the end resets the
    // default. A default of 120 that wasn't the usual one stays.
    if (wasUsual || wouldStayDark) preset.resetDefaultValue();
    preset.catalogueGroup = modified.catalogueGroup;
    preset.cataloguePosition = modified.cataloguePosition;
    preset.marked = false;
    editor_.finishEdit();
}

void PresetCommands::editProperties(CPreset& preset)
{
    if (preset.hasProperties() && runPropertiesDialog(preset)) editor_.finishEdit();
}

bool PresetCommands::runPropertiesDialog(CPreset& preset)
{
    if (preset.isRotation()) return runRotationPropertiesDialog(site_, preset);
    if (preset.isLamp()) return runLampPropertiesDialog(site_, preset);
    if (!preset.isGobo() && !preset.isPrism()) return runPresetPropertiesDialog(site_, preset);
    // Taken before the dialog, which may change the flags; updateFlagMark needs the old mark to
    // find it in the name and replace it.
    const QString formerMark = flagMark(preset);
    if (!runGoboPropertiesDialog(site_, preset)) return false;
    updateFlagMark(channel_, preset, formerMark);
    return true;
}

void PresetCommands::chooseColor(CPreset& preset)
{
    QColorDialog dialog(toQColor(preset.color), &editor_);
    if (Dialogs::exec(dialog) != QDialog::Accepted) return;
    preset.color = toColorRef(dialog.currentColor());
    editor_.finishEdit();
}

} // namespace zephora
