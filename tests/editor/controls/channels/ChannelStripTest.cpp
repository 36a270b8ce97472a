/*
 * Plays user input on the channel strip, its palette, its mode bar and the preset editor, then
 * checks the modes and the library that result. A typical test builds channels with append, acts
 * through drags, keys, buttons or menu entries, and compares short texts such as names(mode()) or
 * beams(). The strip edits modes of its own, so a test that looks into the modes of
 * document.library calls view.exportModes() first. The number of beams, in contrast, is read from
 * the library right after an edit. Menu entries act on indexes that shift as channels come and go,
 * so the order of the steps matters within a test.
 */
#include "editor/controls/basic/PanelTabBar.h"
#include "editor/controls/channels/ChannelEditing.h"
#include "editor/controls/channels/StripButton.h"
#include "editor/formats/LibraryFile.h"
#include "editor/model/ChannelBeams.h"
#include "editor/model/CopiedObjects.h"
#include "support/ClickFilter.h"
#include "tests/editor/StripTest.h"
#include "tests/editor/model/SampleFixtures.h"
#include "tests/support/ProjectorPluggedIn.h"

#include <QTest>

namespace zephora {
namespace {

using T = ChannelType;

class ChannelStrip : public StripTest
{
protected:
    // The click lands 10 pixels into the button, so the button has to be larger than that.
    void press(ModeBar::Button button) { mouse.click(strip.modeBar().button(button), {10, 10}); }
    void clickTab(int index) { mouse.click(tabs, tabs.tabRect(index).center()); }
    // Gives the number each channel has among those of its type, in channel order. Gobo, Gobo,
    // Dimmer reads "0 1 0".
    std::string typeIndexes() const
    {
        return describeEach(mode().channels,
                            [](const CZFLChannel& channel) { return QString::number(channel.typeIndex); });
    }

    // The member hides the free function of the same name, so the namespace has to be spelled out.
    std::string beams() const { return zephora::beams(mode()); }

    // Bound while the fixture is constructed, which works because the base class with the strip is
    // complete by then.
    QTabBar& tabs = strip.modeBar().tabs();
};

TEST_F(ChannelStrip, ADoubleClickInThePaletteAppendsAndADropInsertsBehindTheTile)
{
    // The two double clicks add five channels, since one cell of the palette can stand for a group
    // such as Pan and Tilt.
    mouse.doubleClick(effects, {66, 56});
    mouse.doubleClick(effects, {250, 136});
    EXPECT_EQ(names(mode()), "Pan Tilt Red Green Blue");
    EXPECT_TRUE(document.IsModified());

    // Tile 2 is Red, so the three new channels take the indexes 3 to 5 and Magenta is number 4.
    // Green and Blue move back to 6 and 7.
    mouse.drag(effects, cell(25), strip, tilePoint(2));
    EXPECT_EQ(names(mode()), "Pan Tilt Red Cyan Magenta Yellow Green Blue");
    EXPECT_EQ(mode().channel(4).type, T::Magenta);

    // A drop on the palette itself and one far below the tiles add nothing, so it stays at 5 + 3
    // channels. The drag has to be forgotten all the same.
    mouse.drag(effects, cell(6), effects, cell(7));
    mouse.drag(effects, cell(6), strip, {300, 400});
    EXPECT_EQ(mode().channelCount(), 8);
    EXPECT_FALSE(context.drag.dragChannelType);
}

TEST_F(ChannelStrip, DropsAtTheRightEndStayInTheirOrder)
{
    // The same point serves for all six drops while the strip grows to 15 channels. Each drop has
    // to land behind the last channel, not behind the tile an earlier drop saw there.
    const QPoint rightEnd(strip.width() - 120, 100);
    for (const int row : {kRgbRow, kRgbRow, kRgbRow, kRgbRow, kPanTiltRow, listPositionOf(T::Dimmer)})
        mouse.drag(effects, cell(row), strip, rightEnd);
    EXPECT_EQ(names(mode()), "Red Green Blue Red2 Green2 Blue2 Red3 Green3 Blue3 Red4 Green4 Blue4 Pan Tilt Dimmer");
}

TEST_F(ChannelStrip, ChannelsOfOneTypeAreNumberedWithoutGapsAndGetTheirBeams)
{
    append({T::Gobo, T::Gobo});
    // Two Gobo channels share one beam, whereas a further Dimmer below brings a beam of its own.
    EXPECT_EQ(document.library.beamCount(), 1);

    append({T::Dimmer, T::Dimmer});
    // The paste goes behind tile 3 and gets index 4. Its name is the copied "Dimmer2" with another
    // 2 behind it, while its type index simply counts on to 2, and so does its beam.
    chooseOnChannel(3, "Copy");
    chooseOnChannel(3, "Paste");
    EXPECT_EQ(names(mode()), "Gobo Gobo2 Dimmer Dimmer2 Dimmer22");
    EXPECT_EQ(typeIndexes(), "0 1 0 1 2");
    EXPECT_EQ(mode().channel(2).beams, QVector<quint8>{0});
    EXPECT_EQ(mode().channel(4).beams, QVector<quint8>{2});
    EXPECT_EQ(document.library.beamCount(), 3);

    // Fine is a toggle: the first choice adds the fine channel, the second removes it, and the
    // numbering must come out unchanged.
    chooseOnChannel(2, "Fine");
    chooseOnChannel(2, "Fine");
    EXPECT_EQ(typeIndexes(), "0 1 0 1 2");

    // Channel 3 was the second of three Dimmers. The one behind it moves up from 2 to 1, and the
    // new Iris starts at 0. Two Dimmers are left, so two beams are enough.
    retypeChannel(mode(), mode().channel(3), T::Iris, "Iris", document.library);
    EXPECT_EQ(typeIndexes(), "0 1 0 0 1");
    EXPECT_EQ(view.beamsNeeded(), 2);
}

TEST_F(ChannelStrip, DeletingAnAddedChannelLeavesTheBeamsAsTheyWere)
{
    append({T::Gobo, T::Dimmer, T::Dimmer});
    // The Gobo serves all beams, and the two Dimmers have one each.
    EXPECT_EQ(beams(), "all 0 1");
    // With the second Dimmer gone, the first goes back from beam 0 to all beams, and the library
    // back to one beam. This holds only for beams that were given automatically.
    chooseOnChannel(1, "Delete");
    EXPECT_EQ(beams(), "all all");
    EXPECT_EQ(document.library.beamCount(), 1);

    // What the author has set stays, whatever comes and goes.
    document.library.beamPositions = {{0, 0}, {0, 1}, {1, 0}, {1, 1}};
    const auto layout = document.library.beamPositions;
    // From here on the beams of the first Dimmer are set by hand. A second Dimmer gets beam 1, the
    // beam of its type index, and its deletion must neither turn "2,3" into "all" nor shorten the
    // four beam positions.
    assignBeams(mode(), mode().channel(1), {2, 3}, document.library);
    append({T::Dimmer});
    EXPECT_EQ(beams(), "all 2,3 1");
    chooseOnChannel(2, "Delete");
    EXPECT_EQ(beams(), "all 2,3");
    EXPECT_EQ(document.library.beamCount(), layout.size());
}

TEST_F(ChannelStrip, WhiteAmberAndUltravioletBelongToTheBeamOfTheirColors)
{
    // One set of colors means one beam, however many WhiteAmber channels follow it.
    appendRow(kRgbRow);
    append({T::WhiteAmber, T::WhiteAmber, T::WhiteAmber});
    EXPECT_EQ(beams(), "all all all all all all");
    EXPECT_EQ(document.library.beamCount(), 1);

    // The second set of colors splits the channels by position: the first six go to beam 0, the
    // new Red, Green and Blue and the WhiteAmber behind them to beam 1.
    appendRow(kRgbRow);
    append({T::WhiteAmber});
    EXPECT_EQ(beams(), "0 0 0 0 0 0 1 1 1 1");
    EXPECT_EQ(document.library.beamCount(), 2);
}

TEST_F(ChannelStrip, ADoubleClickDeletesOneMode)
{
    // The filter watches the events of the whole application. Qt drops it by itself when it is
    // destroyed at the end of the test.
    ClickFilter filter;
    qApp->installEventFilter(&filter);
    strip.addMode();
    strip.addMode();
    // There are three modes, the initial one and two added, so two must be left after the double
    // click.
    mouse.doubleClick(strip.modeBar().button(ModeBar::DeleteMode), {10, 10});
    EXPECT_EQ(strip.modes().modeCount(), 2);
}

TEST_F(ChannelStrip, AModeFromAnotherLibraryBringsItsBeams)
{
    CLibZFL bar;
    // The first round finds no mode and adds one, the second reuses it. The result is a single
    // mode with two Dimmers, on beam 0 and beam 1.
    for (int beam : {0, 1})
        addChannel(bar.modes.empty() ? addMode(bar) : *bar.modes[0], T::Dimmer).beams = {quint8(beam)};
    CMode copied(*bar.modes[0]);
    copiedObjects().copiedMode = &copied;
    strip.pasteMode();
    // The document had one beam and grows to the two that the pasted channels use. Otherwise the
    // export would drop beam 1 as unknown.
    EXPECT_EQ(document.library.beamCount(), 2);
    view.exportModes();
    EXPECT_EQ(document.library.modeAt(1)->channelAt(1)->beams, QVector<quint8>{1});

    // The second beam came with the pasted mode and leaves with it.
    press(ModeBar::DeleteMode);
    EXPECT_EQ(document.library.beamCount(), 1);
}

TEST_F(ChannelStrip, ACopiedModeKnowsWhichBeamsWereGivenAndBringsNoneBack)
{
    append({T::Dimmer, T::Dimmer});
    press(ModeBar::CopyMode);
    press(ModeBar::PasteMode);
    // The paste made the new mode current, so this deletes a Dimmer of the copy. The other one
    // loses its beam 0 again, which shows that the copy still knows that this beam was given
    // automatically. An empty list stands for all beams.
    chooseOnChannel(1, "Delete");
    EXPECT_TRUE(mode().channel(0).beams.isEmpty());

    // The copied Dimmers are on beams 0 and 1, yet pasting them into a library without beam
    // positions must not make it two beams again.
    document.library.beamPositions.clear();
    press(ModeBar::PasteMode);
    EXPECT_EQ(document.library.beamCount(), 1);
}

TEST_F(ChannelStrip, AChannelWhoseBeamsAreGoneDoesNotTakeTheOthers)
{
    append({T::Dimmer, T::Dimmer, T::Dimmer});
    // The third Dimmer is on beam 2, which no longer exists with two positions left. It has to
    // keep that number: an empty list would mean all beams, and the channel would take over those
    // of the others.
    document.library.beamPositions.resize(2);
    strip.modes().dropMissingBeams(2);
    view.exportModes();
    EXPECT_EQ(document.library.modeAt(0)->channelAt(2)->beams, QVector<quint8>{2});
}

TEST_F(ChannelStrip, ACopyKeepsItsMasterAndItsTargets)
{
    append({T::Dimmer, T::Gobo, T::GoboRot});
    // Each call drops presets on the channel of the given index. The second leaves the editor on
    // channel 2, where the copy and paste below take place.
    dropPresets(1, {fromCatalogue(PresetFamily::Rotation, 4)});
    dropPresets(2, {fromCatalogue(PresetFamily::Rotation, 0)});
    choose(editor, presetPoint(0), "Copy");
    choose(editor, presetPoint(0), "Paste");
    // The pasted preset still turns the Gobo, which is channel 1.
    EXPECT_EQ(mode().channel(2).preset(1).target, 1);

    // The links are set by pointer here. The indexes that the checks read are derived from them
    // when channels are pasted.
    mode().channel(1).preset(0).targetChannel = &mode().channel(1);
    setTwoPresets(mode().channel(2), true);
    mode().channel(2).masterChannel = &mode().channel(0);

    chooseOnChannel(2, "Copy");
    // The copy goes behind the Dimmer to index 1 and pushes the Gobo from 1 to 2. Its master stays
    // at 0, and its target has to follow the Gobo to 2.
    chooseOnChannel(0, "Paste");
    EXPECT_EQ(mode().channel(1).masterIndex, 0);
    EXPECT_EQ(mode().channel(1).preset(0).target, 2);
    retypeChannel(mode(), mode().channel(1), T::GoboIndex, "Index", document.library);
    EXPECT_EQ(mode().channel(1).masterIndex, 0);

    // A wheel that turns itself does so as a copy, too.
    chooseOnChannel(2, "Copy");
    // The Gobo at 2 points to itself. Its copy at 3 must point to 3, not back to the original.
    chooseOnChannel(2, "Paste");
    EXPECT_EQ(mode().channel(3).preset(0).target, 3);

    // Another mode has its own channels.
    chooseOnChannel(4, "Copy");
    press(ModeBar::AddMode);
    append({T::Gobo, T::Dimmer});
    chooseOnChannel(1, "Paste");
    EXPECT_EQ(mode().channel(2).preset(0).target, 0);
    EXPECT_EQ(mode().channel(2).masterIndex, 1);
}

TEST_F(ChannelStrip, WhatWasCopiedCanBePastedAfterItsDeletion)
{
    append({T::Gobo, T::Gobo, T::GoboRot, T::Dimmer});
    dropPresets(2, {fromCatalogue(PresetFamily::Rotation, 4), fromCatalogue(PresetFamily::Rotation, 0)});
    CPreset& rotation = mode().channel(2).preset(1);
    rotation.targetChannel = &mode().channel(1);
    // Copied by value, because the preset that the reference stands for is deleted before the
    // comparison.
    const QString name = rotation.name;
    choose(editor, presetPoint(1), "Copy");
    choose(editor, presetPoint(1), "Delete");
    // Pasting on preset 0 puts the copy behind it, at the index the deleted one had.
    choose(editor, presetPoint(0), "Paste");
    ASSERT_EQ(mode().channel(2).presetCount(), 2);
    EXPECT_EQ(mode().channel(2).preset(1).name, name);
    EXPECT_EQ(mode().channel(2).preset(1).target, 1);

    // It also goes with its channel, and that with its mode.
    choose(editor, presetPoint(1), "Copy");
    chooseOnChannel(2, "Copy");
    chooseOnChannel(2, "Delete");
    // After the deletion, tile 2 is the Dimmer, so the channel comes back behind it at index 3.
    chooseOnChannel(2, "Paste");
    EXPECT_EQ(names(mode()), "Gobo Gobo2 Dimmer Gobo rotation");
    EXPECT_EQ(mode().channel(3).preset(1).target, 1);
    choose(strip, tilePoint(3), "Copy");
    press(ModeBar::CopyMode);
    // Adding an empty mode first allows the original to be deleted. What remains has no channels.
    press(ModeBar::AddMode);
    clickTab(0);
    press(ModeBar::DeleteMode);
    EXPECT_EQ(mode().channelCount(), 0);
    // In a mode without channels there is no tile to paste behind, and the channel becomes the
    // first.
    choose(strip, tilePoint(0), "Paste");
    EXPECT_EQ(names(mode()), "Gobo rotation");
    mouse.click(strip, tilePoint(0));
    choose(editor, presetPoint(0), "Paste");
    // Two presets came with the channel, and the one copied before makes three.
    EXPECT_EQ(mode().channel(0).presetCount(), 3);
    press(ModeBar::PasteMode);
    EXPECT_EQ(names(mode()), "Gobo Gobo2 Dimmer Gobo rotation");
    EXPECT_EQ(mode().channel(3).preset(1).target, 1);
    EXPECT_EQ(document.library.beamCount(), 1);
}

TEST_F(ChannelStrip, ADraggedTileMovesAndIsDeletedOnlyIfReleasedOutside)
{
    append({T::Color, T::Dimmer, T::Gobo, T::Iris});
    // The dragged tile takes the index of the tile it is dropped on: Color goes from 0 to 2, and
    // Dimmer and Gobo move up.
    mouse.drag(strip, tilePoint(0), strip, tilePoint(2));
    EXPECT_EQ(names(mode()), "Dimmer Gobo Color Iris");

    mouse.moveTo(strip, tilePoint(3));
    mouse.press();
    mouse.moveTo(strip, tilePoint(2));
    // Leaving the strip only announces the removal through the cursor. As the button is still
    // down, coming back turns the gesture into a plain move to index 0.
    mouse.moveTo(view, kOutside);
    EXPECT_EQ(context.drag.cursors.cursorKind(), CursorKind::Remove);
    mouse.moveTo(strip, tilePoint(0));
    mouse.release();
    EXPECT_EQ(names(mode()), "Iris Dimmer Gobo Color");

    // A release just 10 pixels below the tiles counts as a slip and leaves everything as it was.
    // The one at a height of 300 deletes the tile.
    mouse.drag(strip, tilePoint(1), strip, {200, strip.stripLayout().area().bottom() + 10});
    EXPECT_EQ(names(mode()), "Iris Dimmer Gobo Color") << "beside the strip";
    mouse.drag(strip, tilePoint(1), strip, {200, 300});
    EXPECT_EQ(names(mode()), "Iris Gobo Color");
    EXPECT_EQ(context.drag.cursors.cursorKind(), CursorKind::None);
}

TEST_F(ChannelStrip, ADragThatADialogInterruptsIsOver)
{
    append({T::Gobo});
    dropPresets(0, {fromCatalogue(PresetFamily::Gobo, 0), fromCatalogue(PresetFamily::Gobo, 1)});
    // Qt sends WindowBlocked to a window when a modal dialog opens above it. Sending it directly
    // does without a dialog. The test mouse is replaced too, since the release of its button would
    // go to the dialog.
    const auto interrupt = [this] {
        QEvent blocked(QEvent::WindowBlocked);
        QApplication::sendEvent(&view, &blocked);
        mouse = {};
    };
    // A preset and a tile on their way out, and a new channel on its way in.
    mouse.moveTo(editor, presetPoint(0));
    mouse.press();
    mouse.moveTo(editor, presetPoint(0) + QPoint(10, 10));
    interrupt();
    // If the drag were still on, one of these clicks would drop the preset elsewhere or remove it.
    mouse.click(editor, {5, 5});
    mouse.click(view, kOutside);
    EXPECT_EQ(mode().channel(0).presetCount(), 2);

    mouse.moveTo(strip, tilePoint(0));
    mouse.press();
    mouse.moveTo(view, kOutside);
    interrupt();
    mouse.click(view, kOutside);

    mouse.moveTo(effects, cell(6));
    mouse.press();
    mouse.moveTo(strip, tilePoint(0));
    interrupt();
    // A drag that had survived would end here and add the new channel behind the Gobo.
    mouse.click(strip, tilePoint(0));
    EXPECT_EQ(names(mode()), "Gobo");
}

TEST_F(ChannelStrip, ADragIsOverWhenItsButtonIsUpWhateverElseIsHeld)
{
    append({T::Color, T::Dimmer});
    const QPoint start = tilePoint(1);
    mouse.moveTo(strip, start);
    mouse.press();
    mouse.moveTo(strip, start + QPoint(10, 0));
    mouse.press(Qt::MiddleButton);
    // The left button is up while the middle one is still held, so waiting for all buttons to be
    // up would keep the drag going. The clicks outside would then delete the Dimmer.
    mouse.release();
    for (const QPoint& point : {kOutside, kOutside + QPoint(5, 0)})
        mouse.click(view, point);
    mouse.release(Qt::MiddleButton);
    EXPECT_EQ(names(mode()), "Color Dimmer");
}

TEST_F(ChannelStrip, APressThatEndsAboveAnotherWindowIsOverWhateverElseIsHeld)
{
    append({T::Color, T::Dimmer});
    QWidget above;
    // The widget has no parent and is a window of its own, so its place must be given in screen
    // coordinates.
    above.setGeometry({view.mapToGlobal({0, 0}), QSize(50, 50)});
    above.show();
    mouse.moveTo(strip, tilePoint(1));
    mouse.press();
    mouse.press(Qt::RightButton);
    mouse.moveTo(view, kOutside);
    mouse.release();
    // A drag released at this point deletes its tile, so the Dimmer would be gone if the press
    // were still remembered.
    mouse.click(strip, {200, 300});
    EXPECT_EQ(names(mode()), "Color Dimmer");
}

TEST_F(ChannelStrip, ADragIsOverWhenAProjectorIsPluggedIn)
{
    append({T::Color, T::Dimmer});
    mouse.moveTo(strip, tilePoint(1));
    mouse.press();
    mouse.moveTo(strip, tilePoint(1) + QPoint(20, 0));
    // Has to be a named object, so that it lasts to the end of the test. The drag ends here, and
    // the release outside finds nothing to remove.
    const ProjectorPluggedIn projector;
    mouse.moveTo(view, kOutside);
    mouse.release();
    EXPECT_EQ(names(mode()), "Color Dimmer");
}

TEST_F(ChannelStrip, ADragNearTheEdgeScrolls)
{
    for (int i = 0; i < 3; ++i)
        appendRow(kRgbRow);
    strip.scrollTo(0);
    mouse.moveTo(strip, tilePoint(0));
    mouse.press();
    // The mouse then rests near the right edge. The strip must go on scrolling without further
    // moves, while qWaitFor keeps the event loop running.
    mouse.moveTo(strip, {strip.width() - 40, 100});
    const int limit = strip.stripLayout().scrollLimit();
    EXPECT_TRUE(QTest::qWaitFor([&] { return strip.stripLayout().scrollPos == limit; }, 60000));
    mouse.release();
    // Once scrolled to the end, the last of the nine tiles is under the mouse, and Red takes its
    // index 8.
    EXPECT_EQ(mode().channel(8).name, "Red");
}

TEST_F(ChannelStrip, AClickOpensAndClosesThePresetEditorEvenIfTheHandSlips)
{
    append({T::Gobo, T::WhiteAmber});
    std::optional<PresetFamily> family;
    QObject::connect(&strip, &CDrawChannels::presetFamilyRequested, [&](PresetFamily wanted) { family = wanted; });
    // A move of one pixel is too short for a drag, so press and release count as a click.
    mouse.drag(strip, tilePoint(0), strip, tilePoint(0) + QPoint(1, 1));
    EXPECT_EQ(editor.channel(), &mode().channel(0));
    EXPECT_EQ(editor.geometry(), QRect(16, 152, 172, 255 + 56));
    EXPECT_EQ(family, PresetFamily::Gobo);

    mouse.click(strip, tilePoint(0));
    // The second click on the Gobo closes the editor, and the one on the WhiteAmber does not open
    // it again.
    mouse.click(strip, tilePoint(1));
    EXPECT_FALSE(editor.isVisible());
}

TEST_F(ChannelStrip, TheMenuAndDeletionRespectSixteenBitPairs)
{
    append({T::Dimmer, T::Iris});
    chooseOnChannel(0, "Fine");
    EXPECT_EQ(user.lastMenu, "Delete, Rename, Copy, [Paste], Modify the channel, Fine, 2-presets mode");
    // The Dimmer is now a pair at 0 and 1, so the Iris is at 2.
    chooseOnChannel(2, "Fine");
    // Deleting the first channel of a pair takes its fine channel along. The Iris moves from 2 to
    // 0, and the index of its partner from 3 to 1.
    chooseOnChannel(0, "Delete");
    EXPECT_EQ(user.lastMenu, "Delete, Rename, [Copy], [Paste], [Modify the channel], *Fine, [2-presets mode]");
    EXPECT_EQ(names(mode()), "Iris microIris");
    EXPECT_EQ(mode().channel(0).index16, 1);

    // On the fine channel, Delete takes only that one and makes the Iris a channel of 8 bits
    // again. The second key press finds no tile under the mouse.
    mouse.moveTo(strip, tilePoint(1));
    pressKey(strip, Qt::Key_Delete);
    pressKey(strip, Qt::Key_Delete);
    EXPECT_EQ(names(mode()), "Iris");
    EXPECT_FALSE(mode().channel(0).msb);
}

TEST_F(ChannelStrip, DeleteTakesNothingBelowWhatIsDragged)
{
    append({T::Dimmer});
    mouse.moveTo(effects, cell(6));
    mouse.press();
    mouse.moveTo(strip, tilePoint(0));
    pressKey(strip, Qt::Key_Delete);
    // Checked before the release, which may well add the dragged channel.
    EXPECT_EQ(names(mode()), "Dimmer");
    mouse.release();
}

TEST_F(ChannelStrip, DeletingAChannelClearsTheLinksToItAndClosesItsEditor)
{
    append({T::Gobo, T::GoboRot});
    dropPresets(1, {fromCatalogue(PresetFamily::Rotation, 0)});
    // The reference stays usable when channel 0 is deleted, since the preset only moves along with
    // its channel from index 1 to 0.
    const CPreset& rotation = mode().channel(1).preset(0);
    EXPECT_EQ(rotation.target, 0);

    mouse.click(strip, tilePoint(0));
    chooseOnChannel(0, "Delete");
    EXPECT_EQ(editor.channel(), nullptr);
    EXPECT_EQ(rotation.targetChannel, nullptr);
    EXPECT_EQ(rotation.target, -1);
    // The GoboRot is channel 0 by now.
    EXPECT_TRUE(mode().channel(0).errors.contains(ChannelErrorType::TargetChannelMissing));
}

TEST_F(ChannelStrip, ARenameEndsOnEnterOrOnAClickThatDoesNothingElse)
{
    append({T::Dimmer, T::Iris});
    mouse.doubleClick(strip, tile(1).name.center());
    // The name is taken by channel 0, so the Iris becomes "Dimmer2".
    type("Dimmer");
    chooseOnChannel(0, "Rename");
    type("R+G");
    chooseOnChannel(0, "Rename");
    // The plus sign was replaced by an underscore, and an empty text leaves the name as it is.
    type("");
    EXPECT_EQ(names(mode()), "R_G Dimmer2");

    // Nothing is copied yet, so this adds no mode. If it did, the next paste would not be at index
    // 1.
    press(ModeBar::PasteMode);
    press(ModeBar::CopyMode);
    press(ModeBar::PasteMode);
    chooseOnChannel(0, "Rename");
    // The first click on the tab only ends the renaming, and the second one switches the mode.
    clickTab(0);
    EXPECT_EQ(tabs.currentIndex(), 1);
    EXPECT_EQ(strip.modes().currentModeIndex(), 1);
    clickTab(0);
    EXPECT_EQ(strip.modes().currentModeIndex(), 0);
}

TEST_F(ChannelStrip, APastedModeIsTheCopiedOneAsItIsNowWithLinksOfItsOwn)
{
    append({T::Dimmer});
    press(ModeBar::CopyMode);
    // The mode was copied before it got its fine channel, yet the paste has both channels: the
    // copy follows the mode until that is deleted.
    chooseOnChannel(0, "Fine");
    press(ModeBar::AddMode);
    // Cleared so that the paste alone has to mark the document as modified.
    document.SetModifiedFlag(false);
    press(ModeBar::PasteMode);
    EXPECT_EQ(names(mode()), "Dimmer microDimmer");
    EXPECT_EQ(mode().channel(0).partner16, &mode().channel(1));
    EXPECT_TRUE(document.IsModified());

    // Three modes are there: the original, an empty one and the pasted one. The tabs are numbered
    // anew after a deletion, and the third one leaves the last mode standing.
    clickTab(0);
    press(ModeBar::DeleteMode);
    EXPECT_EQ(tabs.tabText(1), "Mode 2");
    press(ModeBar::DeleteMode);
    press(ModeBar::DeleteMode);
    EXPECT_EQ(tabs.count(), 1);
    EXPECT_EQ(names(mode()), "Dimmer microDimmer");
}

TEST_F(ChannelStrip, ExportDropsEveryUnknownBeamAndSharesNothingWithTheStrip)
{
    append({T::Dimmer});
    chooseOnChannel(0, "Fine");
    mode().channel(0).beams = {0, 5, 6};
    view.exportModes();
    // The second export must replace the modes of the first, not add to them.
    view.exportModes();
    ASSERT_EQ(document.library.modeCount(), 1);
    const CZFLMode& exported = *document.library.modeAt(0);
    EXPECT_EQ(exported.channelAt(0)->beams, QVector<quint8>{0});
    // The partner has to be the exported channel itself, not the one the strip goes on editing.
    EXPECT_EQ(exported.channelAt(0)->partner16, exported.channelAt(1));
}

TEST_F(ChannelStrip, ZoomPresetsFollowTheBeamOpeningDown)
{
    // Set before the drop, because the preset takes its largest angle from the opening at that
    // moment.
    document.library.beamOpening = 35;
    append({T::Zoom});
    dropPresets(0, {fromCatalogue(PresetFamily::Zoom, 0)});
    EXPECT_EQ(mode().channel(0).preset(0).paramMax, 35);
    document.library.beamOpening = 20;
    strip.clampZoomPresets();
    EXPECT_EQ(mode().channel(0).preset(0).paramMax, 20);
}

TEST_F(ChannelStrip, AMovingHeadIsBuiltCheckedAndSaved)
{
    appendRow(kPanTiltRow);
    append({T::Color, T::Gobo, T::GoboRot, T::Dimmer, T::Shutter});
    dragFromPalette(2, PresetFamily::ColorFilters, {0, 2, 9});
    dragFromPalette(3, PresetFamily::Gobo, {0, 1});
    dragFromPalette(4, PresetFamily::Rotation, {3, 0});
    dragFromPalette(5, PresetFamily::Dimmer, {0});
    // The Shutter has no presets yet, so the check has to fail.
    EXPECT_FALSE(view.checkAllModes());
    dragFromPalette(6, PresetFamily::Shutter, {0, 3});
    press(ModeBar::CopyMode);
    press(ModeBar::PasteMode);
    // Tilt comes before Pan on purpose: a fine channel behind Pan would move Tilt from 1 to 2.
    chooseOnChannel(1, "Fine");
    chooseOnChannel(0, "Fine");
    EXPECT_TRUE(view.checkAllModes());
    EXPECT_EQ(strip.modeBar().button(ModeBar::CheckMode).picture(), "marks/checkPassed");

    view.exportModes();
    CLibZFL saved;
    ASSERT_TRUE(readZfl2(saved, writeZfl2(document.library)));
    ASSERT_EQ(saved.modeCount(), 2);
    const CZFLMode& fine = *saved.modeAt(1);
    EXPECT_EQ(names(fine), "Pan microPan Tilt microTilt Color Gobo Gobo rotation Dimmer Shutter");
    EXPECT_EQ(fine.channelAt(2)->index16, 3);
    // Three presets share the 256 values as 86, 85 and 85.
    EXPECT_EQ(ranges(*fine.channelAt(4)), "0-85 86-170 171-255");
    EXPECT_EQ(fine.channelAt(6)->presets[1]->function, PresetFunction::GoboRotation);
    // The two fine channels push the Gobo from 3 to 5. In the first mode, which has none, the
    // target is still 3.
    EXPECT_EQ(fine.channelAt(6)->presets[1]->target, 5);
    EXPECT_EQ(saved.modeAt(0)->channelAt(4)->presets[1]->target, 3);
    EXPECT_EQ(defaults(*fine.channelAt(7)), "255");
}

} // namespace
} // namespace zephora
