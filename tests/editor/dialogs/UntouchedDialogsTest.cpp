// Whoever opens a dialog or a box, touches nothing and confirms has changed nothing, whatever the library holds.
#include "editor/controls/channels/ChannelCommands.h"
#include "editor/controls/presets/PresetCommands.h"
#include "editor/formats/LibraryFile.h"
#include "editor/formats/ModeContent.h"
#include "editor/formats/TextLibraryFile.h"
#include "editor/model/ChannelLinks.h"
#include "tests/editor/StripTest.h"

#include <QDirIterator>

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;

// Opens dialogs on the library's fixture, confirms them and compares the stored content before and
// after. The handler set in the constructor answers each dialog; confirmDialogs walks through
// modes, channels and preset groups and leaves the comparison to expectNoChange. A test fills
// document.library first and then calls show, which brings the content into the view.
class UntouchedDialogs : public StripTest
{
protected:
    UntouchedDialogs()
    {
        user.onDialog = [this](QDialog& dialog) {
            const QStringList stops = tabStops(dialog);
            // OK has to be the last stop but one. For a dialog with fewer than two stops value()
            // returns an empty text, so the check fails instead of reading outside the list.
            EXPECT_EQ(stops.value(stops.size() - 2), "OK") << dialog.metaObject()->className();
            // The count starts at 0 and is raised before it is returned, so the result counts as
            // true and confirms the dialog.
            return ++dialogCount_;
        };
    }

    // The texts of the controls to which Tab comes, from the first one on.
    static QStringList tabStops(const QDialog& dialog)
    {
        QStringList texts;
        // The focus chain is a ring, so the walk ends when it is back at the dialog. A control
        // without a text property still adds an empty entry and keeps its position.
        for (QWidget* w = dialog.nextInFocusChain(); w != &dialog; w = w->nextInFocusChain())
            if (w->focusPolicy() & Qt::TabFocus && w->isVisibleTo(&dialog)) texts += w->property("text").toString();
        return texts;
    }

    void show()
    {
        view.reloadDocument();
        // Clears what filling and loading may have set, because expectNoChange takes a set flag
        // for a change made by the dialog.
        document.SetModifiedFlag(false);
    }

    // Does something that opens a dialog or a box; if it stays open, it is confirmed.
    void expectNoChange(const char* what, const std::function<void()>& edit)
    {
        SCOPED_TRACE(what);
        const QByteArray properties = propertiesContent(document.library);
        const QByteArray modeBefore = modeContent(mode());
        edit();
        // A rename takes place in an edit field that may still be open here. It has to be
        // committed before the comparison, or a change it makes would go unnoticed.
        strip.commitPendingEdits();
        storeLinks(mode());
        EXPECT_EQ(propertiesContent(document.library), properties);
        EXPECT_EQ(modeContent(mode()), modeBefore);
        EXPECT_FALSE(document.IsModified());
        // Even after a failed check the next step starts with a clear flag, so one fault is not
        // reported again for the steps that follow.
        document.SetModifiedFlag(false);
    }

    void confirmPresetDialogs(CChannel& group)
    {
        for (int i = 0; i < group.presetCount(); ++i) {
            CPreset& preset = group.preset(i);
            const auto kind = std::tuple(preset.function, preset.showDimmer, preset.rotary, preset.shake,
                                         preset.indexed, preset.selfRotary, preset.effect, preset.paramMax);
            // The set lives as long as the test, across files and formats: a kind that was
            // confirmed once is not opened again. A property that decides what a dialog shows
            // belongs in this tuple, or presets that differ in it are skipped.
            if (!seenPresets_.insert(kind).second) continue;
            SCOPED_TRACE(qPrintable(preset.name));
            expectNoChange("rename", [&] { editor.beginRename(i); });
            expectNoChange("modify", [&] { PresetCommands(editor).modifyPreset(preset); });
            expectNoChange("properties", [&] { PresetCommands(editor).editProperties(preset); });
            if (preset.isGobo()) expectNoChange("colour", [&] { PresetCommands(editor).chooseColor(preset); });
        }
    }

    void confirmChannelDialogs(int index)
    {
        CChannel& channel = mode().channel(index);
        // Leaves only the channel's own dialogs out. confirmDialogs still goes through its
        // presets, which have a set of their own.
        if (!seenChannels_.insert(std::tuple(channel.type, channel.twoPresets, channel.beams.size())).second) return;
        expectNoChange("rename", [&] { strip.beginRename(index); });
        expectNoChange("modify", [&] { ChannelCommands(strip).modifyChannel(channel); });
        expectNoChange("beams", [&] { ChannelCommands(strip).editChannelBeams(channel); });
        if (channel.type == T::WhiteAmber)
            expectNoChange("white", [&] { ChannelCommands(strip).editWhiteAmber(channel); });
        if (channel.twoPresets) expectNoChange("master", [&] { ChannelCommands(strip).editTwoPresets(channel); });
    }

    void confirmDialogs()
    {
        expectNoChange("fixture", [&] { view.openParameters(); });
        for (int index = 0; index < strip.modes().modeCount(); ++index) {
            strip.selectMode(index);
            for (int i = 0; i < mode().channelCount(); ++i) {
                CChannel& channel = mode().channel(i);
                SCOPED_TRACE(qPrintable(channel.name));
                confirmChannelDialogs(i);
                for (const bool secondGroup : {false, true}) {
                    if (!channel.takesPresets() || (secondGroup && !channel.twoPresets)) continue;
                    // The preset commands work on the editor, so the group has to be open in it
                    // before its dialogs are confirmed.
                    strip.openPresetEditor(i, secondGroup);
                    confirmPresetDialogs(*editor.channel());
                }
            }
        }
        EXPECT_TRUE(user.messages.isEmpty()) << qPrintable(user.messages.join('\n'));
    }

    int dialogCount_ = 0;

private:
    // Of channels and presets that are alike, one is enough.
    std::set<std::tuple<T, bool, int>> seenChannels_;
    std::set<std::tuple<F, bool, bool, bool, bool, bool, bool, int>> seenPresets_;
};

TEST_F(UntouchedDialogs, ChangeNoShippedFixture)
{
    for (QDirIterator files(applicationFolder() + "/Zephora/Generic", {"*.zfl2"}); files.hasNext();) {
        // The call of next() inside the trace also moves the iterator on; filePath() below refers
        // to the file it has reached.
        SCOPED_TRACE(qPrintable(files.next()));
        ASSERT_TRUE(loadZfl2File(document.library, files.filePath()));
        show();
        confirmDialogs();
        // The older format brings other icons and no positions in the catalogues.
        ASSERT_TRUE(loadZfl2002(document.library, *writeZfl2002(document.library, 0, ColorExport::RgbValues)));
        show();
        confirmDialogs();
    }
    // Without files the loop would not run at all and the test would pass; the count rules that
    // out.
    EXPECT_GT(dialogCount_, 100);
}

// Every function, with values, names and links that the editor itself would not have chosen.
TEST_F(UntouchedDialogs, ChangeNothingThatTheyCannotShow)
{
    CLibZFL& fixture = document.library;
    fixture.object3DFile = "Heads\\Elsewhere.x1";
    fixture.lampTemperature = 30500;
    fixture.beamOpening = 150;
    fixture.panTime = 1234;
    fixture.color = 0x123456;
    fixture.beamPositions = {{0.25f, 3}, {7, 1}};
    CZFLMode& source = *fixture.modes.emplace_back(std::make_unique<CZFLMode>());
    const auto addChannel = [&](T type, const char* name) -> CZFLChannel& {
        CZFLChannel& channel = *source.channels.emplace_back(std::make_unique<CZFLChannel>());
        channel.type = type;
        channel.name = name;
        return channel;
    };
    addChannel(T::Undef, "Fan");
    // Type and name disagree on purpose in this test: neither may be corrected from the other when
    // the dialog is confirmed.
    addChannel(T::Tilt, "Pan-Tilt speed");
    addChannel(T::WhiteAmber, "50%").colorMin = 0x123456;
    CZFLChannel& pair = addChannel(T::Dimmer, "Dimmer2");
    pair.twoPresets = true;
    pair.masterIndex = 1;
    // Leaves gaps at 0-9, 21-29 and 41-255. Beam 9 in the next line has no position, as the
    // fixture lists only two.
    pair.ranges = {{10, 20, 1}, {30, 40, 1}};
    pair.beams = {1, 9};
    constexpr int kUnknownFunction = 77;
    for (const int variant : {0, 1, 2, 3}) {
        CZFLChannel& channel = addChannel(T::Undef, "Free");
        // Runs one past the last function; that extra round stores 77, so a number outside the
        // known list must survive too.
        for (int function = 0; function <= kPresetFunctionCount; ++function) {
            CZFLPreset& preset = channel.appendPreset();
            preset.function = F(function == kPresetFunctionCount ? kUnknownFunction : function);
            preset.name = "Half-moon 50%";
            preset.icon = function % 2 ? "Zephora\\icon\\Presets\\Dimmer\\Dimmer" : "gone";
            preset.dmxStart = preset.dmxEnd = preset.dmxDefault = quint8(function);
            // The variants spread the flags: showDimmer is on in 1 and 3, rotary in 2, the next
            // three in 2 and 3. paramMax becomes 0, 400, 800 or 1200, which also makes each
            // variant a kind of its own for seenPresets_.
            preset.showDimmer = variant & 1;
            preset.rotary = variant == 2;
            preset.indexed = preset.random = preset.effect = variant >= 2;
            preset.color = 0x654321;
            preset.paramMin = variant == 3 ? 1000 : 0;
            preset.paramMax = variant * 400;
            preset.target = 1;
        }
        // Each preset so far has a single value, 0-0, 1-1 and so on; the last one takes the rest.
        channel.presets.back()->dmxEnd = 255;
    }
    show();
    confirmDialogs();
}

TEST_F(UntouchedDialogs, AQuestionThatIsNotAnsweredLeavesThePreset)
{
    append({T::Undef});
    dropPresets(0, {fromCatalogue(PresetFamily::Dimmer, 0)});
    document.SetModifiedFlag(false);
    expectNoChange("rotation", [&] {
        // Replaces the handler of the constructor. The first dialog has a palette, where a
        // rotation icon is clicked and confirmed; the one that follows has none and is turned down
        // by false.
        user.onDialog = [&](QDialog& dialog) {
            auto* const palette = dialog.findChild<CDrawPresets*>();
            if (!palette) return false; // the question what it is that rotates
            palette->selectFamily(PresetFamily::Rotation);
            mouse.click(palette->icons(), palette->icons().cellRect(0).center());
            return true;
        };
        PresetCommands(editor).modifyPreset(mode().channel(0).preset(0));
    });
    // expectNoChange would also pass if nothing had opened; the message shows that the command got
    // further than that.
    EXPECT_EQ(user.messages.size(), 1);
}

} // namespace
} // namespace zephora
