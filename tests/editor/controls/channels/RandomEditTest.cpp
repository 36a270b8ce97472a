// Thousands of random gestures on the strip and the preset editor. Whatever they were, the modes stay sound, a gesture
// changes only what it touches, and all is as before when something is added and deleted again, when a dialog is closed
// without a change, or when the library is saved and opened.
#include "editor/controls/basic/PanelTabBar.h"
#include "editor/controls/channels/ChannelCommands.h"
#include "editor/controls/channels/StripButton.h"
#include "editor/controls/presets/PresetCommands.h"
#include "editor/formats/LibraryFile.h"
#include "editor/formats/ModeContent.h"
#include "editor/model/ChannelLinks.h"
#include "editor/model/CopiedObjects.h"
#include "tests/editor/StripTest.h"

#include <QComboBox>
#include <QRandomGenerator>

namespace zephora {
namespace {

// Runs a test once per seed. Gestures, menus and dialogs draw from the same generator, so one more
// or one less call of below changes everything that follows for a seed.
class RandomEdit : public StripTest, public testing::WithParamInterface<int>
{
protected:
    RandomEdit()
    {
        // The entry is drawn from whatever menu a gesture opens, so right clicks reach the
        // commands of tiles and presets.
        user.onMenu = [this](QMenu& menu) { return menu.actions().at(below(menu.actions().size())); };
        user.onDialog = [this](QDialog& dialog) {
            // An empty list is skipped, since there is no index to draw from it.
            if (auto* list = dialog.findChild<QComboBox*>(); list && list->count())
                list->setCurrentIndex(below(list->count()));
            // A separate mouse makes the click, so that the one whose gesture opened the dialog
            // keeps its state.
            if (auto* picker = dialog.findChild<CDrawEffects*>()) TestMouse().click(*picker, anyRow());
            // Three dialogs in four are confirmed, the others cancelled.
            return below(4) > 0;
        };
    }

    // Gives 0 to limit - 1, so the limit must be at least 1.
    int below(int limit) { return random_.bounded(limit); }
    QPoint within(const QRect& rect) { return rect.topLeft() + QPoint(below(rect.width()), below(rect.height())); }
    QPoint anyRow() { return cell(below(kChannelTypeRowCount)); }
    QPoint onStrip() { return within(strip.stripLayout().area()); }

    // Mostly on a part of a tile that does something.
    QPoint onEditor()
    {
        const int count = editor.channel()->presetCount();
        if (count == 0) return within(editor.rect());
        const PresetZones zones = editor.zones(below(count));
        const QRect parts[] = {zones.tile,  zones.icon,  zones.name,
                               zones.flags, zones.track, zones.defaultValue,
                               zones.end,   zones.start, boundaryBand(zones.tile)};
        const QPoint point = within(parts[below(std::size(parts))]);
        return editor.rect().contains(point) ? point : within(editor.rect());
    }

    // One to four presets, mixed from all families. A family without a catalogue gives a color
    // instead.
    QVector<CCurPreset> anyPresets()
    {
        QVector<CCurPreset> presets;
        for (int count = 1 + below(4); count > 0; --count) {
            const auto family = PresetFamily(below(kPresetFamilyCount));
            const int size = context.catalogues.presets(family).size();
            presets += size ? fromCatalogue(family, below(size)) : color("Color", below(kWhite));
        }
        return presets;
    }

    void editChannels()
    {
        // Four cases in ten fall to the right click, whose menu offers many commands of its own.
        switch (below(10)) {
        case 0:
            return appendRow(below(kChannelTypeRowCount));
        case 1:
            return mouse.drag(effects, anyRow(), strip, onStrip());
        case 2:
            // The end may lie up to 59 pixels lower than a point on the tiles, so some of these
            // drags end beside the strip.
            return mouse.drag(strip, onStrip(), strip, onStrip() + QPoint(0, below(60)));
        case 3:
            return mouse.doubleClick(strip, onStrip());
        case 4:
            return mouse.turnWheel(strip, onStrip(), below(9) - 4);
        case 5:
            mouse.moveTo(strip, onStrip());
            return pressKey(strip, Qt::Key_Delete);
        default:
            return mouse.click(strip, onStrip(), Qt::RightButton);
        }
    }

    void editPresets()
    {
        // Without a channel in the editor, onEditor has nothing to aim at. The click on a tile may
        // open one for the next step.
        if (!editor.channel()) return mouse.click(strip, onStrip());
        mouse.modifiers = below(4) ? Qt::NoModifier : Qt::ControlModifier;
        const QPoint point = onEditor();
        switch (below(10)) {
        case 0:
        case 1:
            // The presets are in the hand without a press on the palette, so a move and a release
            // complete the drop.
            pickUp(anyPresets());
            mouse.moveTo(editor, point);
            return mouse.release();
        case 2:
            return mouse.drag(editor, point, editor, onEditor());
        case 3:
            // Goes from 50 pixels left to 149 right and up to 200 up or down, so the end is often
            // outside the editor.
            return mouse.drag(editor, point, editor, point + QPoint(below(200) - 50, below(400) - 200));
        case 4:
            return mouse.click(editor, point);
        case 5:
            return mouse.doubleClick(editor, point);
        case 6:
            mouse.turnWheel(editor, point, below(9) - 4);
            // Over the scroll bar, a real mouse would tell the strip that it has left its tile.
            return pressKey(strip, editor.hoverIndex() < 0 || below(3) ? Qt::Key_A : Qt::Key_Delete);
        default:
            return mouse.click(editor, point, Qt::RightButton);
        }
    }

    void editModes()
    {
        QTabBar& tabs = strip.modeBar().tabs();
        const int what = below(8);
        // The numbers from 0 up to the last button press that button. The 5 reaches the checker
        // only as long as there are no more than five buttons.
        if (what < ModeBar::ButtonCount)
            mouse.click(strip.modeBar().button(ModeBar::Button(what)), {10, 10});
        else if (what == 5)
            checker.correct();
        else
            mouse.click(tabs, tabs.tabRect(below(tabs.count())).center());
    }

    // A box that is open gets a text, and is sometimes left open for the next gesture.
    void fillOpenBox()
    {
        for (QLineEdit* box : strip.findChildren<QLineEdit*>()) {
            if (!box->isVisible()) continue;
            // The numbers go up to 279, beyond the 255 of a DMX value, so that input out of range
            // is tried as well.
            box->setText(QString::number(below(280)));
            if (below(3)) pressKey(*box, Qt::Key_Return);
        }
    }

    // The ranges must cover 0 to 255 without gap or overlap: with 0-85, 86-170 and 171-255, next
    // goes from 0 to 86, 171 and 256. Without presets it stays 0. A second group of presets is
    // held to the same rule.
    static void expectSoundRanges(const CZFLChannel& group)
    {
        int next = 0;
        for (const auto& preset : group.presets) {
            ASSERT_EQ(preset->dmxStart, next) << ranges(group);
            ASSERT_TRUE(preset->dmxDefault >= preset->dmxStart && preset->dmxDefault <= preset->dmxEnd)
                << ranges(group) << " with " << defaults(group);
            next = preset->dmxEnd + 1;
        }
        ASSERT_EQ(next, group.presets.empty() ? 0 : 256) << ranges(group);
        if (group.secondPresets) expectSoundRanges(*group.secondPresets);
    }

    // Links exist twice, as a pointer and as an index, and both must name the same channel or
    // none. A failed assertion leaves only this function, so the caller has to ask for failures
    // itself.
    static void expectSound(CMode& mode)
    {
        for (const auto& channel : mode.channels) {
            expectSoundRanges(*channel);
            ASSERT_EQ(channel->partner16, mode.channelAt(channel->index16));
            // Only the two halves of a 16-bit pair have a partner, and each must be that of the
            // other.
            ASSERT_EQ(channel->partner16 != nullptr, channel->msb || channel->lsb);
            ASSERT_TRUE(!channel->partner16 || channel->partner16->partner16 == channel.get());
            ASSERT_TRUE(!channel->twoPresets || channel->masterChannel == mode.channelAt(channel->masterIndex));
            forEachPreset(*channel,
                          [&](CZFLPreset& preset) { ASSERT_EQ(preset.targetChannel, mode.channelAt(preset.target)); });
        }
    }

    // A snapshot of the modes as they are being edited, taken before and after a step to find any
    // difference.
    QVector<QByteArray> contents() const
    {
        QVector<QByteArray> contents;
        for (const CZFLMode* edited : view.editedModes())
            // A file keeps no mode without channels.
            if (edited->channelCount() > 0) contents += modeContent(*edited);
        return contents;
    }

    // With -1 no channel is left out, as no channel has that index.
    std::vector<QByteArray> otherChannels(int edited) const
    {
        std::vector<QByteArray> contents;
        for (const auto& channel : mode().channels)
            if (channel->index != edited) contents.push_back(channelContent(*channel));
        return contents;
    }

    // Checks that a gesture in the editor leaves the other channels of the mode alone. The pending
    // name is committed first, so that it is already part of the snapshot.
    void editPresetsOfOneChannel()
    {
        // The next press would finish the renaming of another channel.
        for (QLineEdit* box : strip.findChildren<QLineEdit*>(QString(), Qt::FindDirectChildrenOnly))
            if (box->isVisible()) strip.commitPendingEdits();
        const CChannel* const shown = editor.channel();
        // The index is kept, because the gesture may close the editor.
        const int edited = shown ? shown->index : -1;
        const auto others = otherChannels(edited);
        editPresets();
        fillOpenBox();
        // Without an editor the gesture was a click on the strip, and there is no edited channel
        // to compare around.
        if (!shown) return;
        // Comparing inside ASSERT_TRUE keeps the raw bytes out of the failure message.
        ASSERT_TRUE(otherChannels(edited) == others);
    }

    // What comes and goes leaves everything else as it was.
    void addAndDelete()
    {
        strip.commitPendingEdits();
        const auto before = contents();
        const int beams = document.library.beamCount();
        const int count = mode().channelCount();
        const int source = count ? below(count) : -1;
        // Halves of a pair are left out: deleting or toggling one of them would affect its
        // partner, too.
        const bool isSingle = source >= 0 && !mode().channel(source).msb && !mode().channel(source).lsb;
        ChannelCommands commands(strip);
        if (isSingle && below(2)) {
            copiedObjects().copiedChannel = &mode().channel(source);
            commands.pasteChannel(source);
            // The paste went behind its source, hence the + 1.
            commands.deleteChannel(source + 1);
        } else if (isSingle && below(2)) {
            commands.toggleFine(source);
            commands.toggleFine(source);
        } else {
            commands.insertTemplate(channelTemplate(below(kChannelTypeRowCount)), count);
            // A template can bring several channels. They were added at the end, so the first of
            // them is at index count until all are gone.
            while (mode().channelCount() > count)
                commands.deleteChannel(count);
        }
        ASSERT_TRUE(contents() == before);
        ASSERT_EQ(document.library.beamCount(), beams);
    }

    // A dialog that is closed as it was opened changes nothing, with OK or without.
    void openDialogs(bool confirm)
    {
        strip.commitPendingEdits();
        if (mode().channels.empty()) return;
        const auto before = contents();
        // For the time of this check, dialogs are answered without touching them. The early return
        // above comes before the exchange, so it has nothing to put back.
        const auto usual = std::exchange(user.onDialog, [=](QDialog&) { return confirm; });
        CChannel& channel = mode().channel(below(mode().channelCount()));
        SCOPED_TRACE(channel.name.toStdString() + (confirm ? ", OK" : ", Cancel"));
        ChannelCommands commands(strip);
        // A 16-bit pair cannot be given another type, and its menu does not offer that either.
        if (!channel.msb && !channel.lsb) commands.modifyChannel(channel);
        ASSERT_TRUE(contents() == before) << "type";
        if (channel.twoPresets) commands.editTwoPresets(channel);
        if (channel.type == ChannelType::WhiteAmber) commands.editWhiteAmber(channel);
        commands.editChannelBeams(channel);
        ASSERT_TRUE(contents() == before) << "properties";

        strip.openPresetEditor(channel.index);
        // Not all types of channel open the editor, and a channel may have no presets.
        if (editor.channel() && editor.channel()->presetCount() > 0) {
            CPreset& preset = editor.channel()->preset(below(editor.channel()->presetCount()));
            SCOPED_TRACE(preset.name.toStdString() + ' ' + std::to_string(int(preset.function)));
            PresetCommands(editor).editProperties(preset);
            ASSERT_TRUE(contents() == before) << "preset's properties";
            if (preset.isGobo()) PresetCommands(editor).chooseColor(preset);
            ASSERT_TRUE(contents() == before) << "preset's colour";
            PresetCommands(editor).modifyPreset(preset);
            ASSERT_TRUE(contents() == before) << "preset";
        }
        user.onDialog = usual;
    }

    void saveAndReopen()
    {
        view.exportModes();
        const auto edited = contents();
        // The bytes are complete before the reading starts, so the library can be written and read
        // back into itself.
        ASSERT_TRUE(readZfl2(document.library, writeZfl2(document.library)));
        // Makes the view build its modes anew from the library. Without it, the comparison would
        // see the old ones.
        view.reloadDocument();
        ASSERT_TRUE(contents() == edited);
    }

private:
    // The seed is the parameter of the test, so a failing run can be repeated.
    QRandomGenerator random_{quint32(GetParam())};
};

TEST_P(RandomEdit, KeepsTheModesSoundAndChangesOnlyWhatItTouches)
{
    // An assertion in a helper ends only that helper, so the loop itself has to stop at the first
    // failure.
    for (int step = 1; step <= 1500 && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        const int what = below(40);
        // An earlier step may have left the Control key down.
        mouse.modifiers = {};
        // Of 40 steps, on average one goes to the modes, nine to the channels and thirty to the
        // presets.
        what == 0 ? editModes() : what < 10 ? editChannels() : editPresetsOfOneChannel();
        fillOpenBox();
        expectSound(mode());
        const DragState& drag = context.drag;
        // Whatever the gesture was, nothing may still be held once it is complete.
        ASSERT_FALSE(drag.dragChannelType || drag.dragPendingPresets || drag.dragTileOut || drag.dragPresetOut);
        // Painting at once lets the drawing code meet the random states, too.
        if (step % 20 == 0) strip.repaint();
        // The extra checks are spread: adding and deleting at 50, 100 and so on, dialogs at 25, 75
        // and so on, saving at each multiple of 300, after the other check due there.
        if (step % 50 == 0) addAndDelete();
        if (step % 50 == 25) openDialogs(below(2));
        if (step % 300 == 0) saveAndReopen();
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomEdit, testing::Values(1, 2, 3));

} // namespace
} // namespace zephora
