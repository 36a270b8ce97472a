// The commands of the preset editor's menus and check boxes. Each changes the editor's channel and then tells the
// editor. Made on the stack for one command; the editor must show a channel.
#pragma once

#include "editor/controls/presets/PresetEditing.h"
#include "editor/controls/presets/PresetLayout.h"
#include "editor/controls/presets/PresetSite.h"

namespace zephora {

class CChannelPresets;
class CommandMenu;

class PresetCommands
{
public:
    explicit PresetCommands(CChannelPresets& editor);

    void showPresetMenu(const QPoint& globalPoint, int index);
    void showEmptyAreaMenu(const QPoint& globalPoint);

    void toggleFlag(int index, PresetFlag flag, Qt::KeyboardModifiers modifiers);
    // Inserts a copy of the copied preset behind the one at `after`. With -1 it goes into an empty channel only.
    void pastePreset(int after);
    void deletePreset(int index);
    void modifyPreset(CPreset& preset);
    void editProperties(CPreset& preset);
    void chooseColor(CPreset& preset);

private:
    void addEditEntries(CommandMenu& menu, int index);
    void addPasteEntry(CommandMenu& menu, int after);
    void addSimilarEntries(CommandMenu& menu, int index);
    void addFlagEntry(CommandMenu& menu, int word, int index, PresetFlag flag);
    void addStepEntries(CommandMenu& menu, int index);
    bool runPropertiesDialog(CPreset& preset);

    CChannelPresets& editor_;
    const PresetSite site_;
    CChannel& channel_;
};

} // namespace zephora
