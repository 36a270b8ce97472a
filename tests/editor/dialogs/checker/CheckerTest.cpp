/*
 * Edits a mode through the strip and compares what the checker reports, mostly as the text of its
 * tree. Edits made through the strip are checked on their own; a test that changes the model
 * directly has to reload the document, finish the edit or call correct. The correct tests look at
 * the mode afterwards and at the modified flag, which may be set only by a real change.
 */
#include "editor/controls/channels/ChannelEditing.h"
#include "editor/controls/channels/StripButton.h"
#include "tests/editor/StripTest.h"

#include <QTreeWidget>

namespace zephora {
namespace {

using T = ChannelType;

class Checker : public StripTest
{
protected:
    // The tree as it is shown: "Mode 1 (Dimmer : (Empty channel))".
    std::string tree()
    {
        checker.show();
        return describe(*checker.findChild<QTreeWidget*>()->topLevelItem(0)).toStdString();
    }

private:
    // Goes down only into expanded nodes, so a collapsed channel appears without its findings, as
    // on the screen.
    static QString describe(const QTreeWidgetItem& node)
    {
        QStringList children;
        for (int i = 0; i < node.childCount() && node.isExpanded(); ++i)
            children += describe(*node.child(i));
        return children.isEmpty() ? node.text(0) : node.text(0) + " (" + children.join(", ") + ')';
    }
};

TEST_F(Checker, ListsTheFindingsOfEachEditAndMarksTheTiles)
{
    append({T::PrismRot});
    mouse.click(strip.modeBar().button(ModeBar::CheckMode), {10, 10});
    EXPECT_TRUE(checker.isVisible());
    checker.move(view.geometry().topRight()); // beside the palette
    EXPECT_EQ(tree(),
              "Mode 1 (Prism rotation : (Empty channel, Missing a preset with type (Prism rotation, Rotation off), "
              "A prism channel is missing))");
    EXPECT_TRUE(strip.toolTipAt(tile(0).errorMark.center()).contains("add a prism channel"));

    chooseOnChannel(0, "Delete");
    EXPECT_EQ(tree(), "Mode 1 (Empty mode)");
    appendRow(kRgbRow);
    EXPECT_EQ(tree(), "Mode 1 (No error detected)");
    chooseOnChannel(1, "Delete");
    EXPECT_EQ(tree(), "Mode 1 (Missing R/G/B channel)");
    EXPECT_TRUE(mode().channel(0).hasErrors());
}

// The mode brings two findings at once, a master that is not set and a second group without
// presets. Choosing the entry again switches the mode off, and both must disappear.
TEST_F(Checker, ChecksASecondGroupOnlyWhileItIsInUse)
{
    append({T::Dimmer});
    dropPresets(0, {fromCatalogue(PresetFamily::Dimmer, 0)});
    user.onDialog = [](QDialog&) { return true; };
    chooseOnChannel(0, "2-presets mode");
    EXPECT_EQ(tree(),
              "Mode 1 (Dimmer (1st channel) : (Master channel missing), Dimmer (2nd channel) : (Empty channel))");
    chooseOnChannel(0, "2-presets mode");
    EXPECT_EQ(tree(), "Mode 1 (No error detected)");
}

TEST_F(Checker, CorrectMakesEveryChannelTypePass)
{
    for (int row = 0; row < kChannelTypeRowCount; ++row)
        appendRow(row);
    // Takes one colour out of each group of three and, below, a name away, so that correct has to
    // complete groups and not only fill channels. The second index is looked up after the first
    // removal has moved the channels.
    removeChannel(mode(), mode().indexOfType(T::Red));
    removeChannel(mode(), mode().indexOfType(T::Yellow));
    mode().channel(1).name.clear();
    document.SetModifiedFlag(false);

    checker.correct();
    EXPECT_EQ(tree(), "Mode 1 (No error detected)");
    EXPECT_TRUE(document.IsModified());
    EXPECT_NE(names(mode()).find("Red Green Blue Cyan Magenta Yellow"), std::string::npos);
    EXPECT_EQ(mode().channel(mode().indexOfType(T::Speed)).preset(0).target, mode().indexOfType(T::Pan));
    EXPECT_TRUE(user.messages.isEmpty());
}

TEST_F(Checker, CorrectLetsMixedColorsThroughAnEmptyColorChannel)
{
    appendRow(kRgbRow);
    append({T::Color, T::Dimmer});
    checker.correct();
    EXPECT_EQ(ranges(mode().channel(3)), "0-255");
    // The colour channel gets 0, so that the mixed colours are not filtered, and the dimmer 255,
    // so that light comes out.
    EXPECT_EQ(defaults(mode().channel(3)), "0");
    EXPECT_EQ(defaults(mode().channel(4)), "255");
}

TEST_F(Checker, CorrectStartsNoEffectOfAnEmptyChannel)
{
    append({T::Shutter, T::Gobo, T::Prism, T::Undef, T::Lamp});
    checker.correct();
    std::string sent;
    for (int i = 0; i < mode().channelCount(); ++i)
        sent += defaults(mode().channel(i)) + ' ';
    // The first four channels rest at 0; the lamp gets 127, the middle of 0-255.
    EXPECT_EQ(sent, "0 0 0 0 127 ");
}

TEST_F(Checker, CorrectMarksTheDocumentOnlyIfItChangesIt)
{
    appendRow(kRgbRow);
    appendRow(kRgbRow);
    // Leaves a green and a blue in front of a complete group. Correct does not resolve this and
    // must then leave the flag alone too.
    chooseOnChannel(0, "Delete");
    document.SetModifiedFlag(false);
    checker.correct();
    EXPECT_EQ(tree(), "Mode 1 (Missing R/G/B channel)");
    EXPECT_FALSE(document.IsModified());
}

TEST_F(Checker, CorrectLeavesNothingForASecondTime)
{
    CZFLMode& source = *document.library.modes.emplace_back(std::make_unique<CZFLMode>());
    for (const T type : {T::Shake, T::Green, T::Dimmer}) {
        // Fine halves without their coarse ones.
        CZFLChannel& channel = source.insertChannel(source.channelCount());
        channel.type = type;
        channel.lsb = true;
    }
    // The channels were put straight into the library, so the view has to load them before the
    // checker can see them.
    view.reloadDocument();
    checker.correct();
    EXPECT_EQ(names(mode()), "Shake Red Green Blue Dimmer");
    document.SetModifiedFlag(false);
    checker.correct();
    EXPECT_FALSE(document.IsModified());
}

TEST_F(Checker, FindsNothingInPresetsThatNobodySees)
{
    append({T::Undef});
    dropPresets(0, {fromCatalogue(PresetFamily::Free, 0), fromCatalogue(PresetFamily::Speed, 0)});
    // The presets stay in the channel, but a pan channel does not show them, so they must not
    // count as findings. The call goes past the strip; finishEdit makes it take notice.
    retypeChannel(mode(), mode().channel(0), T::Pan, "Pan", document.library);
    strip.finishEdit();
    EXPECT_EQ(tree(), "Mode 1 (No error detected)");
}

TEST_F(Checker, TheOptionMenuStaysOpenAndTellsThePeer)
{
    append({T::Dimmer});
    QStringList sent;
    QObject::connect(&context, &EditorContext::checkOptionChanged,
                     [&](int index, bool on) { sent += QString("%1=%2").arg(index).arg(on); });
    // The entries are chosen one after the other while the menu stays open. The first two are
    // options and reach the peer as 7 and 5, switched off; the third only folds the tree and sends
    // nothing.
    user.choices = QStringList{"RGB", "Preset type", "Collapse all"};
    checker.showOptionMenu({300, 300});
    EXPECT_EQ(sent, (QStringList{"7=0", "5=0"}));
    EXPECT_EQ(tree(), "Mode 1 (Dimmer :)");
    EXPECT_EQ(mode().channel(0).errors, QVector{ChannelErrorType::EmptyChannel});

    // With option 5 on again, the empty dimmer has its second finding back.
    checker.setOptionByIndex(5, true);
    EXPECT_EQ(mode().channel(0).errors.size(), 2);
}

} // namespace
} // namespace zephora
