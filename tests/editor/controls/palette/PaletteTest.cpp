/*
 * Checks the palette of ready-made presets by driving real widgets with simulated mouse and
 * keyboard input and then reading the channels, the drag state or the picker. The fixture binds
 * its references to the palette of the view built by StripTest, so a test usually opens a channel,
 * shows a family by clicking its tab, and drags or double-clicks something into the editor. Chosen
 * presets travel through context.drag, which the palette, the strip, the editor and the dialogs
 * share. A test that leaves a button or Ctrl down must therefore end that state before it looks at
 * the result.
 */
#include "editor/controls/palette/CColorManufacturer.h"
#include "editor/controls/palette/CColorPicker.h"
#include "editor/controls/palette/CDrawPresets.h"
#include "editor/controls/palette/CGoboPreviewWnd.h"
#include "editor/dialogs/channel/CWhiteAmberDlg.h"
#include "editor/dialogs/preset/CPresetDlg.h"
#include "tests/editor/StripTest.h"

#include <QAbstractButton>
#include <QCheckBox>
#include <QLineEdit>
#include <QScrollBar>
#include <QSpinBox>
#include <QTest>

namespace zephora {
namespace {

// The lowest byte is red, the middle one green and the highest blue, so 0xFFFF00 is full blue and
// green without red.
constexpr ColorRef kRed = 0x0000FF;
constexpr ColorRef kCyan = 0xFFFF00;

class PaletteTest : public StripTest
{
protected:
    // A channel whose presets are open.
    CChannel& openChannel(ChannelType type)
    {
        // The click on the last tile, the one just appended, opens the editor; before it,
        // editor.channel() may be null and must not be dereferenced.
        append({type});
        mouse.click(strip, tilePoint(mode().channelCount() - 1));
        return *editor.channel();
    }
    void showFamily(PresetFamily family) { mouse.click(palette, CDrawPresets::tabRect(family).center()); }
    QPoint icon(int index) const { return icons.cellRect(index).center(); }
    void dragIntoEditor(QWidget& source, const QPoint& from) { mouse.drag(source, from, editor, {20, 60}); }

    CDrawPresets& palette = *view.presetPalette();
    CellGrid& icons = palette.icons();
    CColorPicker& picker = palette.colorPicker();
};

TEST(Hsv, TruncatesBothWays)
{
    // Both directions drop fractions. 0x00FF7F has red 127 and green 255, which gives hue 120 - 60
    // * 127 / 255 = 90.1, kept as 90; on the way back red is 127.5, kept as 127. Rounding in
    // either direction alone would break the round trip.
    const struct
    {
        ColorRef color;
        Hsv hsv;
    } cases[] = {{kRed, {0, 255, 255}},    {0x00FF00, {120, 255, 255}}, {0xFF0000, {240, 255, 255}},
                 {kCyan, {180, 255, 255}}, {0xFF00FF, {300, 255, 255}}, {0x00FFFF, {60, 255, 255}},
                 {0x808080, {0, 0, 128}},  {0x00FF7F, {90, 255, 255}},  {0, {0, 0, 0}}};
    for (const auto& [color, hsv] : cases) {
        const Hsv found = rgbToHsv(color);
        EXPECT_EQ(std::tie(found.hue, found.saturation, found.value), std::tie(hsv.hue, hsv.saturation, hsv.value));
        EXPECT_EQ(hsvToRgb(hsv), color);
    }
}

TEST_F(PaletteTest, IconsSelectedWithCtrlAreDraggedInTheirOrder)
{
    const CChannel& channel = openChannel(ChannelType::Gobo);
    showFamily(PresetFamily::Gobo);
    mouse.modifiers = Qt::ControlModifier;
    // The second click on 0 takes it out of the selection again, leaving 3, 1, 2 in the order of
    // the clicks, not of the grid.
    for (const int index : {3, 0, 1, 2, 0})
        mouse.click(icons, icon(index));
    EXPECT_EQ(icons.selection(), QVector<int>({3, 1, 2}));

    // The drag starts on an icon in the middle of the selection, yet all three go along, and the
    // drop empties the selection.
    dragIntoEditor(icons, icon(1));
    ASSERT_EQ(channel.presetCount(), 3);
    EXPECT_EQ(channel.presets[0]->icon, icons.entries()[3].iconPath);
    EXPECT_EQ(channel.presets[2]->icon, icons.entries()[2].iconPath);
    EXPECT_TRUE(icons.selection().isEmpty());

    // Ctrl still counts as held here, so the click selects icon 0; letting the key go, reported to
    // the view and not to the grid, must clear it.
    mouse.click(icons, icon(0));
    QTest::keyRelease(&view, Qt::Key_Control);
    EXPECT_TRUE(icons.selection().isEmpty());
}

TEST_F(PaletteTest, AClickAndADragRightAfterItAreNoDoubleClick)
{
    append({ChannelType::Gobo, ChannelType::Color});
    mouse.click(strip, tilePoint(1));
    // Qt reports the second of two quick presses as MouseButtonDblClick, so a drag has to be able
    // to start from that event too. The button stays down afterwards, and the caller must end the
    // drag.
    const auto clickAndPickUp = [&](QWidget& source, const QPoint& point) {
        mouse.click(source, point);
        mouse.press(Qt::LeftButton, QEvent::MouseButtonDblClick);
        mouse.moveTo(source, point + QPoint(5, 0));
    };
    showFamily(PresetFamily::Gobo);
    clickAndPickUp(icons, icon(1));
    dropOn(0);
    showFamily(PresetFamily::Color);
    clickAndPickUp(picker, picker.swatch().center());
    dropOn(0);
    // Channel 1 was opened by the click on its tile, so a press mistaken for a double click would
    // have appended a preset there.
    EXPECT_EQ(mode().channel(0).presetCount(), 2);
    EXPECT_EQ(mode().channel(1).presetCount(), 0);

    const QString last = mode().channel(0).preset(1).name;
    clickAndPickUp(editor, editor.zones(1).name.center());
    mouse.moveTo(editor, presetPoint(0));
    mouse.release();
    EXPECT_EQ(mode().channel(0).preset(0).name, last);

    // An effect dropped on tile 0 is inserted behind it, whereas the existing tile moved below
    // takes the place of tile 0 itself.
    clickAndPickUp(effects, cell(listPositionOf(ChannelType::Iris)));
    mouse.moveTo(strip, tilePoint(0));
    mouse.release();
    EXPECT_EQ(names(mode()), "Gobo Iris Color");
    clickAndPickUp(strip, tile(2).name.center());
    mouse.moveTo(strip, tilePoint(0));
    mouse.release();
    EXPECT_EQ(names(mode()), "Color Gobo Iris");
}

TEST_F(PaletteTest, ADoubleClickAppendsOnlyOverAnIcon)
{
    const CChannel& channel = openChannel(ChannelType::Dimmer);
    showFamily(PresetFamily::Dimmer);
    const int before = channel.presetCount();
    // Five pixels above the lower edge there is no icon in this small family, so nothing may be
    // appended. The count is compared with its earlier value because a new channel need not start
    // empty.
    mouse.doubleClick(icons, {icons.width() / 2, icons.height() - 5});
    EXPECT_EQ(channel.presetCount(), before);
    mouse.doubleClick(icons, icon(1));
    EXPECT_EQ(channel.presetCount(), before + 1);
    // The presses of a double click could also begin a drag; none may be left pending once the
    // preset has been appended.
    EXPECT_FALSE(context.drag.dragPendingPresets);
}

TEST_F(PaletteTest, TheLastRowOfEveryCatalogueCanBeReached)
{
    showFamily(PresetFamily::Gobo);
    palette.resize(356, 400);
    // Trying 1 to 199 entries covers full and partly filled last rows alike. The wheel goes down
    // up to 30 rows, and the centre of the last cell must then lead back to its own index.
    for (int count = 1; count < 200; ++count) {
        icons.setEntries(QVector<CCurPreset>(count));
        mouse.turnWheel(icons, {50, 50}, -30);
        EXPECT_EQ(icons.cellAt(icon(count - 1)), count - 1);
    }
}

TEST_F(PaletteTest, TheWheelMovesOneRowWhereverThePointerIs)
{
    showFamily(PresetFamily::Gobo);
    icons.setEntries(QVector<CCurPreset>(1000));
    QScrollBar& bar = *icons.findChild<QScrollBar*>();
    // A tab, the gobo button, the left margin, an icon and the scroll bar, all in coordinates of
    // the palette, which receives the wheel event.
    const QPoint points[] = {CDrawPresets::tabRect(PresetFamily::Zoom).center(),
                             CDrawPresets::kGoboButton.center(),
                             {3, palette.height() / 2},
                             icons.mapToParent(icon(0)),
                             icons.mapToParent(bar.geometry().center())};
    for (const QPoint& point : points) {
        // Read anew on each pass, because the previous turn has already moved the bar by a row.
        const int row = bar.value();
        mouse.turnWheel(palette, point, -1);
        EXPECT_EQ(bar.value(), row + 1) << point.x() << ' ' << point.y();
    }
}

TEST_F(PaletteTest, ARightClickShowsTheGoboInsideThePalette)
{
    showFamily(PresetFamily::Gobo);
    // The last icon is used because a preview opened there is the likeliest to reach beyond the
    // palette's edge.
    mouse.click(icons, icon(icons.entries().size() - 1), Qt::RightButton);
    auto& preview = *palette.findChild<CGoboPreviewWnd*>();
    EXPECT_TRUE(preview.isVisible());
    EXPECT_TRUE(palette.rect().contains(preview.geometry()));
    mouse.click(preview, {5, 5});
    EXPECT_FALSE(preview.isVisible());
}

TEST_F(PaletteTest, TheWheelTakesTheSecondColourWithTheRightButton)
{
    const CChannel& channel = openChannel(ChannelType::Color);
    showFamily(PresetFamily::Color);
    // The wheel has a radius of 100, and hue runs anticlockwise from the right. A point 50 above
    // the centre thus has hue 90 and saturation 255 * 50 / 100 = 127.5, truncated to 127.
    mouse.click(picker, picker.wheelCentre() - QPoint(0, 50));
    const QList<QSpinBox*> fields = picker.findChildren<QSpinBox*>();
    EXPECT_EQ(std::pair(fields[3]->value(), fields[4]->value()), std::pair(90, 127));

    picker.findChild<QCheckBox*>()->click();
    mouse.click(picker, picker.wheelCentre() + QPoint(100, 0));
    mouse.click(picker, picker.wheelCentre() - QPoint(100, 0), Qt::RightButton);
    // At 101 from the centre the point is just outside the wheel and must be ignored; otherwise
    // the second colour would no longer be the cyan picked at hue 180.
    mouse.click(picker, picker.wheelCentre() + QPoint(0, 101), Qt::RightButton);
    dragIntoEditor(picker, picker.swatch().center());
    ASSERT_EQ(channel.presetCount(), 1);
    const CZFLPreset& preset = *channel.presets[0];
    EXPECT_EQ(std::tuple(preset.function, preset.color, preset.color2),
              std::tuple(PresetFunction::HalfColor, kRed, kCyan));
}

TEST_F(PaletteTest, ATypedNumberThatIsTooLargeBecomesTheLargest)
{
    // Starting from black leaves green and blue at 0, so red limited from 300 to 255 yields
    // exactly kRed.
    picker.setColor(0);
    QSpinBox& red = *picker.findChild<QSpinBox*>();
    red.selectAll();
    QTest::keyClicks(&red, "300");
    EXPECT_EQ(picker.firstColor(), kRed);

    picker.setColor(0);
    // The same number in Persian digits, inserted in one go instead of key by key, must be limited
    // in the same way.
    red.setLocale(QLocale(QLocale::Persian));
    auto& entry = *red.findChild<QLineEdit*>();
    entry.selectAll();
    entry.insert(QString::fromUtf8("۳۰۰"));
    EXPECT_EQ(picker.firstColor(), kRed);
}

TEST_F(PaletteTest, TabGoesRoundAmongTheNumbersOfAColour)
{
    const QList<QSpinBox*> fields = picker.findChildren<QSpinBox*>();
    fields[0]->setFocus();
    QTest::keyClick(fields[0], Qt::Key_Tab);
    EXPECT_EQ(picker.focusWidget(), fields[1]);
    QTest::keyClick(fields[1], Qt::Key_Backtab);
    // Going back from the first number leads to the check box, so the chain of Tab stops joins the
    // two.
    QTest::keyClick(fields[0], Qt::Key_Backtab);
    EXPECT_EQ(picker.focusWidget(), picker.findChild<QCheckBox*>());
}

TEST_F(PaletteTest, AColourThatIsNoLongerShownLosesTheKeyboard)
{
    // Without an active window QApplication::focusWidget() is null, and the expectation below
    // would hold without testing anything.
    view.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
    for (QWidget* field : picker.findChildren<QSpinBox*>()) {
        showFamily(PresetFamily::Color);
        field->setFocus();
        showFamily(PresetFamily::Gobo);
        EXPECT_FALSE(picker.isAncestorOf(QApplication::focusWidget()));
    }
}

TEST_F(PaletteTest, ADragEndsWhenADialogTakesTheMouse)
{
    append({ChannelType::Dimmer});
    mouse.moveTo(effects, cell(kRgbRow));
    mouse.press();
    mouse.moveTo(strip, tilePoint(0));
    // A modal dialog opens while the button is held over the strip. The drag must end at once, so
    // that the late release adds no channel.
    QDialog dialog(&view);
    dialog.setModal(true);
    dialog.show();
    EXPECT_EQ(context.drag.cursors.cursorKind(), CursorKind::None);
    dialog.hide();
    mouse.release();
    EXPECT_EQ(mode().channelCount(), 1);
}

TEST_F(PaletteTest, AFilterBecomesAColourWithItsName)
{
    const CChannel& channel = openChannel(ChannelType::Color);
    showFamily(PresetFamily::ColorFilters);
    CellGrid& filters = palette.colorFilters().grid();
    dragIntoEditor(filters, filters.cellRect(2).center());
    const CColorParam& filter = context.catalogues.colorManufacturers.at(0).colors.at(2);
    ASSERT_EQ(channel.presetCount(), 1);
    EXPECT_EQ(channel.presets[0]->name, filter.name);
    EXPECT_EQ(channel.presets[0]->color, filter.color);
}

TEST_F(PaletteTest, TheSelectionDialogKeepsWhatThePresetHasUntilAnotherIsChosen)
{
    CPreset preset;
    preset.name = "Mine";
    preset.function = PresetFunction::HalfColor;
    preset.color2 = kCyan;
    CPresetDlg colors(context, preset, nullptr);
    // Accepting without a choice hands over nothing. Setting only the first colour then yields a
    // preset that still has the old second one.
    colors.accept();
    EXPECT_TRUE(context.drag.curPresets.isEmpty());
    colors.findChild<CColorPicker*>()->setColor(kRed);
    colors.accept();
    EXPECT_EQ(context.drag.curPresets.at(0).color, kRed);
    EXPECT_EQ(context.drag.curPresets.at(0).color2, kCyan);

    // A position from before the gobos were read again.
    preset.function = PresetFunction::Gobo;
    preset.icon = fromCatalogue(PresetFamily::Gobo, 2).iconPath;
    preset.catalogueGroup = int(PresetFamily::Gobo);
    // The stored position is out of date, so the dialog has to find the icon by its path, which
    // gives index 2.
    preset.cataloguePosition = 900;
    CPresetDlg dialog(context, preset, nullptr);
    dialog.show();
    auto& choices = *dialog.findChild<CSelPreset*>();
    EXPECT_EQ(choices.icons().selection(), QVector<int>{2});

    choices.selectFamily(PresetFamily::Iris);
    mouse.click(choices.icons(), choices.icons().cellRect(1).center());
    // Merely looking at another family must not discard the iris already chosen, and the preset
    // keeps its own name instead of the iris's.
    choices.selectFamily(PresetFamily::Shutter);
    dialog.accept();
    ASSERT_EQ(context.drag.curPresets.size(), 1);
    EXPECT_EQ(context.drag.curPresets[0].iconPath, fromCatalogue(PresetFamily::Iris, 1).iconPath);
    EXPECT_EQ(context.drag.curPresets[0].name, "Mine");
}

TEST_F(PaletteTest, CustomWhiteAmberStartsFromTheChannelsColours)
{
    CZFLChannel channel;
    channel.colorMax = kCyan;
    CWhiteAmberDlg dialog(context, channel, nullptr);
    dialog.show();
    auto& colors = *dialog.findChild<CWAColors*>();
    const auto ends = [&] { return std::pair(colors.firstColor(), colors.secondColor()); };
    const auto chooseRange = [&](const QString& text) {
        for (QAbstractButton* button : dialog.findChildren<QAbstractButton*>())
            if (button->text() == text) button->click();
    };
    chooseRange("Warm white");
    // A fixed range ignores the colour boxes: neither end becomes the amber 255, 190, 0.
    mouse.click(colors, CWAColors::kAmberBox.center());
    EXPECT_EQ(ends(), std::pair(0u, makeColorRef(254, 255, 178)));

    chooseRange("Custom");
    // The end box decides which end receives the next colour. The second end shows that Custom
    // starts from the channel's cyan, not from the warm white shown before.
    mouse.click(colors, colors.endBox(0).center());
    mouse.click(colors, CWAColors::kAmberBox.center());
    EXPECT_EQ(ends(), std::pair(makeColorRef(255, 190, 0), kCyan));
    dialog.findChild<CColorPicker*>()->setColor(kRed);
    EXPECT_EQ(ends(), std::pair(kRed, kCyan));
}

} // namespace

} // namespace zephora
