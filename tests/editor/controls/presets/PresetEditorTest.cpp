/*
 * Exercises the editor that divides a channel's 256 DMX values among its presets. The fixture
 * opens one channel with two presets, at 0-127 and 128-255 with defaults 63 and 191, and nearly
 * every test pulls, drops, types or picks a menu entry and compares names, ranges and defaults as
 * text. Dialogs and menus are answered through the user object, whose handlers must be set before
 * the action that opens them. Positions come from editor.zones(), which has to be asked again
 * after a change, because tiles and sliders move with the values.
 */
#include "editor/controls/presets/PresetRanges.h"
#include "tests/editor/StripTest.h"
#include "tests/editor/support/TemporaryInstallation.h"

#include <QScrollBar>

namespace zephora {
namespace {

// A colour channel with the presets Red and Blue, in the open editor.
class PresetEditor : public StripTest
{
protected:
    PresetEditor()
    {
        append({ChannelType::Color});
        dropPresets(0, {color("Red"), color("Blue")});
        // Setting up the channel changes the document too; clearing the flag lets a test see only
        // its own changes.
        document.SetModifiedFlag(false);
    }

    CChannel& channel() const { return mode().channel(0); }
    void dropAt(const QPoint& point, const QVector<CCurPreset>& presets)
    {
        // The button stays down between picking up and releasing, so the editor sees a drag that
        // ends at the given point.
        pickUp(presets);
        mouse.moveTo(editor, point);
        mouse.release();
    }
};

TEST_F(PresetEditor, ADropSplitsARangeOrBelowTheLastTileSharesThemAll)
{
    // Red keeps 0-127, and the two new presets take the beginning of 128-255, whose 128 values
    // fall into 42, 43 and 43. The repeated name gets a number, and the ampersand becomes an
    // underscore.
    dropAt(presetPoint(0), {color("Red"), color("A&B")});
    EXPECT_EQ(names(channel()), "Red Red2 A_B Blue");
    EXPECT_EQ(ranges(channel()), "0-127 128-169 170-212 213-255");

    // Below the last tile all five share alike: 256 = 5 * 51 + 1, and the first preset gets the
    // extra value.
    dropAt({60, editor.height() - 10}, {color("Green")});
    EXPECT_EQ(ranges(channel()), "0-51 52-102 103-153 154-204 205-255");
    EXPECT_EQ(channel().preset(4).name, "Green");

    // A range of 51 values for 31 presets would leave fewer than two for each, so the whole drop
    // is refused and none of the 30 is inserted.
    dropAt(presetPoint(1), QVector<CCurPreset>(30, color("Pink")));
    EXPECT_EQ(user.messages, QStringList{"Not enough space to insert new preset(s)"});
    EXPECT_EQ(channel().presetCount(), 5);
}

TEST_F(PresetEditor, ADropBelowTheLastTileKeepsTheRangesThatSomebodyHasSized)
{
    const auto dropBelow = [&] { dropAt({60, editor.height() - 10}, {color("Green")}); };
    dropBelow();
    choose(editor, presetPoint(1), "Delete");
    EXPECT_EQ(ranges(channel()), "0-85 86-255");
    dropBelow();
    EXPECT_EQ(ranges(channel()), "0-85 86-170 171-255") << "a deletion sizes nothing";

    // Typing an end marks the ranges as sized by hand. From now on a drop below splits only the
    // last range, 171-255, into 42 and 43 values.
    mouse.doubleClick(editor, editor.zones(0).end.center());
    type("9");
    dropBelow();
    EXPECT_EQ(ranges(channel()), "0-9 10-170 171-212 213-255");

    // The mark has to survive export and reload, or the next drop would share out everything
    // evenly. Reloading also means that the editor must be opened again.
    view.exportModes();
    view.reloadDocument();
    strip.openPresetEditor(0);
    dropBelow();
    EXPECT_EQ(ranges(channel()), "0-9 10-170 171-212 213-233 234-255");
}

TEST_F(PresetEditor, TheBoundaryAndTheSliderFollowTheMouseAndTheWheel)
{
    // One pixel is one value here, so ten pixels move the end from 127 to 137. Defaults that lie
    // in the middle follow: 137 / 2 gives 68, and (138 + 255) / 2 gives 196.
    mouse.drag(editor, {60, 215}, editor, {60, 225});
    EXPECT_EQ(ranges(channel()), "0-137 138-255");
    EXPECT_EQ(defaults(channel()), "68 196");
    EXPECT_TRUE(document.IsModified());

    const QPoint boundary(60, editor.zones(1).tile.top());
    mouse.moveTo(editor, boundary);
    mouse.press();
    mouse.moveTo(editor, boundary);
    const int end = channel().preset(0).dmxEnd;
    // The wheel turns while the boundary is held. Its single step must remain after the release,
    // although the mouse itself has not moved.
    mouse.turnWheel(editor, boundary, 1);
    mouse.release();
    EXPECT_EQ(channel().preset(0).dmxEnd, end - 1);

    // Who turns the wheel easily presses it, too.
    mouse.press();
    // The left button is still down, so pressing and releasing the middle one must not end the
    // pull.
    mouse.press(Qt::MiddleButton);
    mouse.release(Qt::MiddleButton);
    mouse.moveTo(editor, boundary + QPoint(0, 20));
    mouse.release();
    EXPECT_GT(channel().preset(0).dmxEnd, end);

    // The pointer ends far below the editor; the default stops at 255, the top of its range.
    mouse.drag(editor, editor.zones(1).thumb.center(), view, {600, 899});
    EXPECT_EQ(channel().preset(1).dmxDefault, 255);
}

TEST_F(PresetEditor, ABoundaryThatIsStillHeldCountsAsAChange)
{
    mouse.moveTo(editor, {60, 215});
    mouse.press();
    mouse.moveTo(editor, {60, 225});
    strip.commitPendingEdits(); // as before the question about unsaved changes
    EXPECT_TRUE(document.IsModified());
    // The commit has already ended the pull at 137, so the further 15 pixels must not carry the
    // end on to 152.
    mouse.moveTo(editor, {60, 240});
    mouse.release();
    EXPECT_EQ(ranges(channel()), "0-137 138-255");
}

TEST_F(PresetEditor, EscapeTakesAMoveBack)
{
    // 120 is not the middle of 0-127, so restoring the old default can be told apart from
    // computing a new one, which would give 63.
    channel().preset(0).dmxDefault = 120;
    strip.refreshLibrary();
    for (const QPoint& grip : {QPoint(60, 215), editor.zones(0).thumb.center()}) {
        mouse.moveTo(editor, grip);
        mouse.press();
        mouse.moveTo(editor, grip - QPoint(0, 40));
        EXPECT_NE(defaults(channel()), "120 191");
        // Escape goes to the strip, not to the editor under the mouse. The button is still down,
        // so the later move and the release must find no pull to continue.
        pressKey(strip, Qt::Key_Escape);
        mouse.moveTo(editor, grip - QPoint(0, 60));
        mouse.release();
        EXPECT_EQ(ranges(channel()), "0-127 128-255");
        EXPECT_EQ(defaults(channel()), "120 191");
        EXPECT_FALSE(document.IsModified());
    }
}

TEST_F(PresetEditor, AHandThatSlipsMovesNothing)
{
    // An off-centre default would reveal a range that was recomputed without really changing.
    channel().preset(0).dmxDefault = 10;
    strip.refreshLibrary();
    for (const int y : {213, 214, 215, 216}) {
        mouse.drag(editor, {60, y}, editor, {61, y + 2});
        EXPECT_EQ(ranges(channel()), "0-127 128-255");
    }
    const QPoint thumb = editor.zones(1).thumb.center();
    mouse.drag(editor, thumb, editor, thumb + QPoint(1, 2));
    EXPECT_EQ(defaults(channel()), "10 191");
    EXPECT_FALSE(document.IsModified());

    // Ten pixels are a real pull: the boundary goes to 117, and the second default moves to (118 +
    // 255) / 2 = 186. The first stays at 10 because it was not in the middle.
    mouse.drag(editor, {60, 215}, editor, {60, 205});
    EXPECT_EQ(defaults(channel()), "10 186");
}

TEST_F(PresetEditor, APullOutAndBackLeavesEveryValue)
{
    const auto pull = [&](const QPoint& from) {
        mouse.moveTo(editor, from);
        mouse.press();
        mouse.moveTo(editor, from + QPoint(0, 5));
        mouse.moveTo(editor, from);
        mouse.release();
    };
    // Trying each value shows up rounding between pixels and values: returning to the starting
    // point must give the starting value, not a neighbour that shares its pixel.
    for (int value = 129; value < 255; ++value) {
        channel().preset(1).dmxDefault = value;
        pull(editor.zones(1).thumb.center());
        EXPECT_EQ(channel().preset(1).dmxDefault, value);
    }
    for (int end = 1; end < 254; ++end) {
        // The boundary is set directly in the channel, so the editor has to be refreshed before
        // zones() can tell where the tile now begins.
        moveBoundary(channel(), 0, end);
        strip.refreshLibrary();
        pull({60, editor.zones(1).tile.top()});
        EXPECT_EQ(channel().preset(0).dmxEnd, end);
    }
}

// The second press must not open the preset's properties.
TEST_F(PresetEditor, TwoPullsOnTheSliderAreNoDoubleClick)
{
    const QPoint thumb = editor.zones(1).thumb.center();
    mouse.drag(editor, thumb, editor, thumb + QPoint(0, 5));
    const int value = channel().preset(1).dmxDefault;
    // The pointer still rests on the thumb where the first pull left it, and this event stands in
    // for an ordinary press. If it did not take up the slider, the value would not grow.
    mouse.press(Qt::LeftButton, QEvent::MouseButtonDblClick);
    mouse.moveTo(editor, thumb + QPoint(0, 10));
    mouse.release();
    EXPECT_GT(channel().preset(1).dmxDefault, value);
}

TEST_F(PresetEditor, ADraggedPresetTradesPlacesOrIsDeletedOutside)
{
    // The presets change places, but the ranges belong to the places and stay as they were.
    mouse.drag(editor, presetPoint(0), editor, presetPoint(1));
    EXPECT_EQ(names(channel()), "Blue Red");
    EXPECT_EQ(ranges(channel()), "0-127 128-255");

    mouse.drag(editor, presetPoint(0), editor, {editor.width() + 10, presetPoint(0).y()});
    EXPECT_EQ(names(channel()), "Blue Red") << "beside the editor";
    // Leaving the view deletes only on release: coming back first saves the preset, while letting
    // go outside removes Blue.
    for (const bool comesBack : {true, false}) {
        mouse.moveTo(editor, presetPoint(0));
        mouse.press();
        mouse.moveTo(editor, presetPoint(0) + QPoint(20, 0));
        mouse.moveTo(view, kOutside);
        if (comesBack) mouse.moveTo(editor, presetPoint(0));
        mouse.release();
        EXPECT_EQ(names(channel()), comesBack ? "Blue Red" : "Red");
    }
    EXPECT_EQ(ranges(channel()), "0-255");
    // Red now covers 0-255 but keeps its 191; it is not moved to the new middle, 127.
    EXPECT_EQ(defaults(channel()), "191");
}

TEST_F(PresetEditor, APresetThatBecomesADimmerLetsAllLightThrough)
{
    const auto modify = [&](int index, PresetFamily family) {
        // Captured by value because the handler stays stored in user after modify() has returned
        // and its parameters are gone.
        user.onDialog = [=](QDialog& dialog) {
            auto& palette = *dialog.findChild<CDrawPresets*>();
            palette.selectFamily(family);
            TestMouse().click(palette.icons(), palette.icons().cellRect(0).center());
            return true;
        };
        choose(editor, presetPoint(index), "Modify the preset");
    };
    // The middle would be 191, so 200 counts as set by hand and survives each change of kind.
    channel().preset(1).dmxDefault = 200;
    // A default still in the middle, 63, rises to 127, the top of the range, for a dimmer, and
    // returns to 63 when the preset becomes a gobo.
    modify(0, PresetFamily::Dimmer);
    modify(1, PresetFamily::Iris);
    EXPECT_EQ(defaults(channel()), "127 200") << "a value that was set stays";
    modify(0, PresetFamily::Gobo);
    EXPECT_EQ(defaults(channel()), "63 200");
    // For a preset that is not yet a dimmer, 0 counts as not set, so it rises to 127 as well.
    channel().preset(0).dmxDefault = 0; // as after "Correct"
    modify(0, PresetFamily::Dimmer);
    EXPECT_EQ(defaults(channel()), "127 200");
    // What was a dimmer before sends 0 because the author wants it.
    channel().preset(0).dmxDefault = 0;
    channel().preset(0).icon = "Other";
    modify(0, PresetFamily::Dimmer);
    EXPECT_EQ(defaults(channel()), "0 200");
}

TEST_F(PresetEditor, AnEditedGoboShowsItsNewPicture)
{
    const TemporaryInstallation here;
    here.write("Zephora/icon/GStar.evg", {});
    channel().preset(0).function = PresetFunction::Gobo;
    channel().preset(0).icon = R"(Zephora\icon\GStar)";
    const auto shownAfterEditing = [&](const QColor& color) {
        // Only the content of the icon file changes, not its path, so a picture remembered by path
        // would show the old colour. The reload and the signal must come first, or grab() would
        // paint the earlier picture.
        here.writeIcon("Zephora/icon/GStar.ico", color);
        context.catalogues.loadGoboCatalogue();
        emit context.gobosReloaded();
        return editor.grab().toImage().pixelColor(editor.zones(0).icon.topLeft() + QPoint(5, 5));
    };
    EXPECT_NE(shownAfterEditing(Qt::white), shownAfterEditing(Qt::black));
}

TEST_F(PresetEditor, NamesAndValuesAreTypedInPlace)
{
    mouse.doubleClick(editor, editor.zones(1).name.center());
    type("Typed by mistake", Qt::Key_Escape);
    EXPECT_EQ(names(channel()), "Red Blue");
    EXPECT_FALSE(document.IsModified());
    mouse.doubleClick(editor, editor.zones(1).name.center());
    // The name is already taken and becomes Red2. Ending the first range at 9 moves its default to
    // 4, the truncated middle of 0-9.
    type("Red");
    mouse.doubleClick(editor, editor.zones(0).end.center());
    type("9");
    mouse.doubleClick(editor, editor.zones(1).defaultValue.center());
    type("200");
    EXPECT_EQ(names(channel()), "Red Red2");
    EXPECT_EQ(ranges(channel()), "0-9 10-255");
    EXPECT_EQ(defaults(channel()), "4 200");

    EXPECT_TRUE(user.messages.isEmpty());
    mouse.doubleClick(editor, editor.zones(0).end.center());
    // The end may be at most 254, because the next preset needs at least one value. The default
    // must lie within its own range, which begins at 10.
    type("255");
    mouse.doubleClick(editor, editor.zones(1).defaultValue.center());
    type("9");
    EXPECT_EQ(user.messages, QStringList({"Only numbers from 0 to 254 are possible here.",
                                          "Only numbers from 10 to 255 are possible here."}));
    EXPECT_EQ(ranges(channel()), "0-9 10-255");
    type("11"); // the box is still open
    EXPECT_EQ(defaults(channel()), "4 11");

    mouse.doubleClick(editor, editor.zones(1).defaultValue.center());
    // Shift does not finish the entry, so the 9 is still in the box when the click tries to leave
    // it. That brings the third message and keeps the box open for the 12.
    type("9", Qt::Key_Shift);
    mouse.click(editor, presetPoint(0));
    type("12");
    EXPECT_EQ(defaults(channel()), "4 12") << "left by a click";
    EXPECT_EQ(user.messages.size(), 3);
}

TEST_F(PresetEditor, CtrlSelectsPresetsForAGroup)
{
    mouse.modifiers = Qt::ControlModifier;
    mouse.click(editor, presetPoint(0));
    mouse.click(editor, presetPoint(1));
    mouse.modifiers = {};
    // The menu is opened on the second preset, yet the first gets the id too, because the command
    // applies to the whole selection. Removing the group likewise clears every member.
    choose(editor, presetPoint(1), "Set similar presets");
    EXPECT_EQ(user.lastMenu, "Set similar presets, *Default preset, *Step, Proportional, Modify the preset");
    EXPECT_EQ(channel().preset(0).id, "GRP0");
    EXPECT_TRUE(document.IsModified());

    choose(editor, presetPoint(1), "Remove all similar presets (GRP0)");
    EXPECT_EQ(channel().preset(0).id, "");
}

TEST_F(PresetEditor, OnlyOnePresetBecomesTheDefaultAndTheCheckSeesIt)
{
    // The flag boxes work independently and can mark two presets as default, which the check
    // reports as an error.
    for (const int index : {0, 1})
        mouse.click(editor, editor.zones(index).flagBox(PresetFlag::Default).center());
    EXPECT_TRUE(channel().hasErrors());
    choose(editor, presetPoint(0), "Default preset");
    choose(editor, presetPoint(1), "Default preset");
    EXPECT_FALSE(channel().preset(0).isDefault);
    EXPECT_FALSE(channel().hasErrors());
}

TEST_F(PresetEditor, ALongChannelScrollsToItsLastTile)
{
    // Twenty presets join the first two, so the last index is 21.
    context.drag.curPresets = QVector<CCurPreset>(20, color("Pink"));
    editor.appendPendingPresets();
    EXPECT_EQ(editor.geometry().bottom() + 1, strip.height() - 20);
    mouse.turnWheel(strip, {600, 400}, -100);
    const QRect last = editor.zones(21).tile;
    // The last tile must end above the lower frame and left of the scroll bar, or part of it could
    // not be reached.
    EXPECT_LT(last.bottom(), editor.height() - kPresetFrameHeight);
    EXPECT_LT(last.right(), editor.scrollBar().x());
}

TEST_F(PresetEditor, ANameThatIsScrolledAwayComesBackToBeTyped)
{
    dropAt(presetPoint(1), QVector<CCurPreset>(20, color("Pink")));
    // The first tile is still under the point clicked below, but its name has gone out of view;
    // Rename must scroll back before it opens the box.
    editor.scrollBar().setValue(80);
    choose(editor, {60, 60}, "Rename");
    EXPECT_GE(editor.zones(0).name.top(), kPresetFrameHeight);
    type("Fire");
    EXPECT_EQ(channel().preset(0).name, "Fire");
}

TEST_F(PresetEditor, ARotationThatTheChannelDoesNotExplainIsAskedFor)
{
    dropAt(presetPoint(1), {fromCatalogue(PresetFamily::Rotation, 0)});
    ASSERT_EQ(user.messages.size(), 1);
    EXPECT_TRUE(user.messages[0].startsWith("The channel type does not allow"));
    // The preset is inserted all the same, behind the two others, but without a function because a
    // colour channel does not say what rotates.
    EXPECT_EQ(channel().preset(2).function, PresetFunction::Undefined);
}

TEST_F(PresetEditor, AChangeOfSizeDuringAQuestionOrAMenuLosesNoNewPreset)
{
    const auto resize = [&] { view.resize(view.width() + 20, view.height()); };
    const auto reopen = [&] { strip.openPresetEditor(0); };
    // Resizing closes the editor while the question is still open. The insertion must go on with
    // the channel itself and not rely on the editor's, which is null by then.
    user.onDialog = [&](QDialog&) {
        resize();
        return true;
    };
    mouse.click(*view.presetPalette(), CDrawPresets::tabRect(PresetFamily::Rotation).center());
    CellGrid& icons = view.presetPalette()->icons();
    mouse.doubleClick(icons, icons.cellRect(0).center());
    EXPECT_EQ(editor.channel(), nullptr);
    EXPECT_EQ(channel().presetCount(), 3);

    reopen();
    choose(editor, presetPoint(0), "Copy");
    user.onMenu = [&](QMenu& menu) {
        resize();
        return menu.actions().at(3);
    };
    mouse.click(editor, presetPoint(0), Qt::RightButton);
    EXPECT_EQ(editor.channel(), nullptr);
    // Only the beginning is compared, since the rotation added before stands further back under a
    // name of its own.
    EXPECT_EQ(names(channel()).substr(0, 8), "Red Red2");
}

} // namespace
} // namespace zephora
