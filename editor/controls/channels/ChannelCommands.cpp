/*
 * Runs the edits behind the strip's menus. A command that changes the list or type of channels
 * first calls releaseChannels on the strip, then changes the mode through the functions of
 * ChannelEditing, and ends with finishEdit. Questions to the user come before releaseChannels, so
 * cancelling leaves the open editors alone.
 */
#include "editor/controls/channels/ChannelCommands.h"

#include "editor/context/DocumentBase.h"
#include "editor/controls/basic/CommandMenu.h"
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/controls/channels/ChannelDialogs.h"
#include "editor/controls/channels/ChannelEditing.h"
#include "editor/controls/channels/ChannelTypeTable.h"
#include "editor/model/ChannelBeams.h"
#include "editor/model/CopiedObjects.h"
#include "editor/support/Words.h"
#include "support/dialogs/Dialogs.h"

namespace zephora {

// The mode is looked up once, here. The object must not be used further after the strip has
// switched to another mode or deleted this one.
ChannelCommands::ChannelCommands(CDrawChannels& strip)
    : strip_(strip), mode_(strip.currentMode()), fixture_(strip.document().library)
{
}

void ChannelCommands::showChannelMenu(const QPoint& globalPoint, int index)
{
    CChannel& channel = mode_.channel(index);
    const bool isPaired = channel.msb || channel.lsb;
    CommandMenu menu(&strip_);
    menu.add(getWordText(Word::Delete), [&] { deleteChannel(index); });
    menu.add(getWordText(Word::Rename), [&] { strip_.beginRename(index); });
    // Copy only keeps a pointer to the channel; the duplicate is made when pasting. Neither half
    // of a 16-bit pair can be copied or modified.
    menu.add(getWordText(Word::Copy), [&] { copiedObjects().copiedChannel = &channel; }).setEnabled(!isPaired);
    addPasteEntry(menu, index);
    menu.addSeparator();
    menu.add(getWordText(Word::ModifyChannel), [&] { modifyChannel(channel); }).setEnabled(!isPaired);
    if (!channel.lsb) addCoarseChannelEntries(menu, index);
    menu.exec(globalPoint);
}

void ChannelCommands::addCoarseChannelEntries(CommandMenu& menu, int index)
{
    CChannel& channel = mode_.channel(index);
    // The index is captured by value because this function has returned by the time the menu runs.
    // Capturing the channel by reference is fine, since it refers to the object in the mode. Fine
    // and two presets exclude each other: each entry is disabled while the other is on.
    menu.addChecked(getWordText(Word::Fine), channel.msb, [=] { toggleFine(index); }).setEnabled(!channel.twoPresets);
    if (channel.takesPresets())
        menu.addChecked(getWordText(Word::TwoPresetsMode), channel.twoPresets, [&] { toggleTwoPresets(channel); })
            .setEnabled(!channel.msb);
    if (channel.type == ChannelType::WhiteAmber) {
        menu.add(getWordText(Word::Properties), [&] { editWhiteAmber(channel); });
    } else if (channel.twoPresets) {
        menu.addSeparator();
        menu.add(getWordText(Word::Properties), [&] { editTwoPresets(channel); });
    }
    if (fixture_.beamCount() > 1) menu.add(getWordText(Word::LightBeam), [&] { editChannelBeams(channel); });
}

void ChannelCommands::showAreaMenu(const QPoint& globalPoint)
{
    CommandMenu menu(&strip_);
    addPasteEntry(menu, -1);
    menu.exec(globalPoint);
}

void ChannelCommands::addPasteEntry(CommandMenu& menu, int after)
{
    menu.add(getWordText(Word::Paste), [=] { pasteChannel(after); }).setEnabled(copiedObjects().copiedChannel);
}

// The components go in one behind the other: three of them at position 4 end up at 4, 5 and 6. The
// strip is released and refreshed once for the whole group.
void ChannelCommands::insertTemplate(const ChannelTemplate& row, int position)
{
    strip_.releaseChannels();
    for (const ChannelTemplate& single : componentsOf(row))
        insertChannel(mode_, position++, typeOf(single), single.name, fixture_);
    strip_.finishEdit();
}

void ChannelCommands::pasteChannel(int after)
{
    const CChannel* const copied = copiedObjects().copiedChannel;
    if (!copied) return;
    strip_.releaseChannels();
    // Pasting after channel 2 inserts at position 3; -1 becomes the channel count, which is the
    // end.
    insertChannelCopy(mode_, after < 0 ? mode_.channelCount() : after + 1, *copied, fixture_);
    strip_.finishEdit();
    strip_.scrollTo(0);
}

void ChannelCommands::deleteChannel(int index)
{
    strip_.releaseChannels();
    deleteFromMode(mode_, [&] { removeChannel(mode_, index); });
    strip_.modes().withdrawBeams(fixture_);
    strip_.finishEdit();
}

void ChannelCommands::moveChannel(int from, int to)
{
    strip_.releaseChannels();
    // Without the qualifier, the name would find this class's own two-argument method and the call
    // wouldn't compile.
    zephora::moveChannel(mode_, from, to);
    strip_.finishEdit();
}

void ChannelCommands::toggleFine(int index)
{
    strip_.releaseChannels();
    // The msb flag decides the direction. If it is set but no fine half is found, removeFine
    // changes nothing and the user is told.
    if (!mode_.channel(index).msb)
        addFine(mode_, index);
    else if (!removeFine(mode_, index))
        Dialogs::warning(&strip_, getWordText(Word::Error), getWordText(Word::CannotFindMicroChannel));
    strip_.finishEdit();
}

void ChannelCommands::toggleTwoPresets(CChannel& channel)
{
    // Only switching on asks for the properties, and cancelling there leaves the channel in single
    // mode. Switching off needs no dialog.
    if (!channel.twoPresets && !runTwoPresetsDialog(strip_, channel)) return;
    strip_.releaseChannels();
    setTwoPresets(channel, !channel.twoPresets);
    strip_.finishEdit();
}

void ChannelCommands::modifyChannel(CChannel& channel)
{
    const std::optional<ChannelTemplate> row = runChannelTypeDialog(strip_, channel);
    if (!row) return;
    // One channel can't become several, so a row that stands for more than one component is
    // refused before anything is released.
    if (componentsOf(*row).size() > 1)
        return Dialogs::warning(&strip_, getWordText(Word::Warning), getWordText(Word::CannotSetChannelType));
    strip_.releaseChannels();
    retypeChannel(mode_, channel, typeOf(*row), row->name, fixture_);
    strip_.modes().withdrawBeams(fixture_);
    strip_.finishEdit();
}

void ChannelCommands::editTwoPresets(CChannel& channel)
{
    // No releaseChannels is needed here, because the dialog writes into the channel and none is
    // added, removed or moved.
    if (runTwoPresetsDialog(strip_, channel)) strip_.finishEdit();
}

void ChannelCommands::editWhiteAmber(CChannel& channel)
{
    if (runWhiteAmberDialog(strip_, channel)) strip_.finishEdit();
}

void ChannelCommands::editChannelBeams(CChannel& channel)
{
    const std::optional<QVector<quint8>> beams = runChannelBeamsDialog(strip_, channel);
    // The dialog function compares the choice with what it showed at first, this line with what
    // the channel stores. The two can differ when a file names beams that the fixture lacks.
    if (!beams || *beams == channel.beams) return;
    assignBeams(mode_, channel, *beams, fixture_);
    strip_.finishEdit();
}

} // namespace zephora
