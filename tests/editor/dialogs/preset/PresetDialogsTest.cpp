/*
 * Plays a user in the property dialogs of presets and checks what ends up in the preset's fields.
 * Some tests build a dialog straight over a loose preset, act on its rows and buttons, and call
 * accept() to write the result. The others put a catalogue preset on a channel of the editor and
 * open the dialog by choosing a menu entry; a handler in user.onDialog then acts inside the dialog
 * and returns whether to confirm. That handler has to be in place before the action that opens the
 * dialog.
 */
#include "editor/controls/basic/CBitmapSliderZeph.h"
#include "editor/controls/basic/CEditValue.h"
#include "editor/controls/basic/CKorAnimate.h"
#include "editor/controls/palette/CellGrid.h"
#include "editor/controls/palette/Eyedropper.h"
#include "editor/dialogs/preset/CGoboPropertiesDlg.h"
#include "editor/dialogs/preset/CLampPropertiesDlg.h"
#include "editor/dialogs/preset/CPresetPropertiesDlg.h"
#include "editor/dialogs/preset/ValueRow.h"
#include "editor/model/ColorTemperature.h"
#include "tests/editor/StripTest.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QPushButton>
#include <QTest>
#include <QToolTip>

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;

// Rows count in the order in which findChildren meets them, so a test's row number depends on how
// the dialog builds its children. The row must exist and hold such a control, since the pointer is
// used unchecked.
template <typename Control>
Control& inRow(const QDialog& dialog, int row)
{
    return *dialog.findChildren<ValueRow*>().at(row)->findChild<Control*>();
}

void typeInto(QLineEdit& box, const QString& text)
{
    box.selectAll();
    box.insert(text);
}

// Finds the button by its text. isVisibleTo() asks whether it would show if the dialog did, so
// this works for a dialog that was never shown, yet skips hidden buttons. With no match, the test
// fails but runs on.
void click(const QDialog& dialog, Word::Id word)
{
    for (QAbstractButton* button : dialog.findChildren<QAbstractButton*>())
        if (button->text() == getWordText(word) && button->isVisibleTo(&dialog) && button->isEnabled())
            return button->click();
    ADD_FAILURE() << "can't click " << qPrintable(getWordText(word));
}

class PresetDialogs : public StripTest
{
protected:
    // Drops an entry of a catalogue on an empty channel.
    CPreset& drop(int channel, PresetFamily family, int index)
    {
        dropPresets(channel, {fromCatalogue(family, index)});
        return mode().channel(channel).preset(0);
    }
    void editProperties(const std::function<bool(QDialog&)>& onDialog)
    {
        user.onDialog = onDialog;
        choose(editor, presetPoint(0), "Properties");
    }

    CPreset preset;
};

TEST(ValueScale, PicturesFollowTheValue)
{
    // 49 % of 16 pictures is 7.84, cut to 7. INT_MAX ends at the last picture, 15, and 450 degrees
    // wrap to 90, which is 4 of 16.
    EXPECT_EQ(ValueScale::percent().frameFor(49, 16), 7);
    EXPECT_EQ(ValueScale::percent().frameFor(INT_MAX, 16), 15);
    EXPECT_EQ(ValueScale::angle().frameFor(450, 16), 4);
    EXPECT_EQ((ValueScale{ValueScale::Unit::Opening, 0}).frameFor(0, 16), 0);
    EXPECT_EQ(ValueScale::periodFor(0, 16), 0);
    // The speed is in tenths of a hertz and the period in milliseconds per picture: 1 Hz over 16
    // pictures is 62.5, cut to 62, and 25 Hz over 2 pictures is 20.
    EXPECT_EQ(ValueScale::periodFor(10, 16), 62);
    EXPECT_EQ(ValueScale::periodFor(250, 2), 20);
}

TEST_F(PresetDialogs, OkTakesATypedValueInTheUnitOfTheFunction)
{
    const struct
    {
        F function;
        int rows, stored;
        const char* shown;
        // The slider counts from 1. A range from 0 therefore puts 50 at 51, while the filter steps
        // start at 1 and put 3 at 3. The stored step 99 shows as the last one, 22.
        int position;
        const char* typed;
        // Typed hertz are stored in tenths, so 12.5 becomes 125; 25 would be 250 and is cut to the
        // 100 that IrisPulse allows.
        int result;
    } cases[] = {
        {F::Dimmer, 2, 50, "50 %", 51, "120", 100},      {F::DimmerFix, 1, 0, "0 %", 1, "7", 7},
        {F::Zoom, 2, 12, "12 °", 13, "90", 40},          {F::Strobe, 2, 250, "25.00 Hz", 251, "12.5", 125},
        {F::IrisPulse, 2, 49, "4.90 Hz", 50, "25", 100}, {F::Filter, 2, 3, "3 k (x1K)", 3, "12", 12},
        {F::FilterFix, 1, 99, "22 k (x1K)", 22, "0", 1},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.shown);
        preset.function = each.function;
        preset.paramMin = each.stored;
        // The 40 is the upper limit for the zoom, which is why a typed 90 ends as 40.
        CPresetPropertiesDlg dialog(preset, 40, nullptr);
        EXPECT_EQ(dialog.findChildren<ValueRow*>().size(), each.rows);
        EXPECT_EQ(inRow<CEditValue>(dialog, 0).text(), each.shown);
        EXPECT_EQ(inRow<CBitmapSliderZeph>(dialog, 0).getPos(), each.position);
        typeInto(inRow<CEditValue>(dialog, 0), each.typed);
        dialog.accept();
        dialog.accept(); // the first one only shows the limits, if the number was out of range
        EXPECT_EQ(preset.paramMin, each.result);
    }
}

TEST_F(PresetDialogs, ShowTheLimitsOfATypedValueBeforeTheyTakeTheNearest)
{
    preset.function = F::Zoom;
    preset.paramMin = 45; // by another program, and left alone
    CPresetPropertiesDlg dialog(preset, 16, nullptr);
    dialog.show();
    dialog.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));
    const QString limits = "Only numbers from 0 to 16 are possible here.";
    auto& maximum = inRow<CEditValue>(dialog, 1);
    maximum.setFocus();
    typeInto(maximum, "45");
    // Leaving the box corrects it at once, from 45 to 16, and tells the limits in a tooltip.
    QTest::keyClick(&maximum, Qt::Key_Tab);
    EXPECT_FALSE(maximum.hasFocus());
    EXPECT_EQ(maximum.text(), "16 °");
    EXPECT_TRUE(QTest::qWaitFor([&] { return QToolTip::isVisible() && QToolTip::text() == limits; }, 30000));

    maximum.setFocus();
    typeInto(maximum, "30");
    const auto buttons = dialog.findChildren<QPushButton*>();
    auto* const ok = *std::find_if(buttons.begin(), buttons.end(), [](auto* button) { return button->isDefault(); });
    // OK with a number out of range puts up the limits as a message and keeps the dialog open; the
    // second click closes it.
    QTest::mouseClick(ok, Qt::LeftButton);
    EXPECT_TRUE(QTest::qWaitFor([&] { return user.messages == QStringList{limits}; }, 30000));
    EXPECT_TRUE(dialog.isVisible());
    QTest::mouseClick(ok, Qt::LeftButton);
    EXPECT_FALSE(dialog.isVisible());
    // The 45 is above the limit too, but its row was not edited, so it stays.
    EXPECT_EQ(preset.paramMin, 45);
    EXPECT_EQ(preset.paramMax, 16);
}

TEST_F(PresetDialogs, AFilterGetsItsColoursOnOkAndCancelChangesNothing)
{
    append({T::Filter});
    const CPreset& filter = drop(0, PresetFamily::Filter, 0);
    ASSERT_EQ(filter.function, F::Filter);
    // Cancel comes first, while the preset still has the catalogue's colours, steps 1 and 22.
    // Confirming position 3 then stores temperatureColors[2], as the table counts from 0.
    for (const bool confirm : {false, true}) {
        editProperties([=](QDialog& dialog) {
            inRow<CBitmapSliderZeph>(dialog, 0).moveTo(3);
            inRow<CBitmapSliderZeph>(dialog, 1).moveTo(9);
            return confirm;
        });
        EXPECT_EQ(filter.color, temperatureColors[confirm ? 2 : 0]);
        EXPECT_EQ(filter.color2, temperatureColors[confirm ? 8 : 21]);
    }
}

// The controls can't show all that a file holds.
TEST_F(PresetDialogs, OneChangeLeavesTheRest)
{
    append({T::Undef});
    CPreset& shown = drop(0, PresetFamily::Filter, 0);
    // The step 0 below lies under the first filter step, and the colour was set without one. Both
    // must survive a dialog in which just the second row moves.
    shown.color = 0x123456;
    shown.paramMin = 0;
    editProperties([](QDialog& dialog) {
        inRow<CBitmapSliderZeph>(dialog, 1).moveTo(9);
        return true;
    });
    EXPECT_EQ(shown.paramMax, 9);
    EXPECT_EQ(shown.color2, temperatureColors[8]);
    EXPECT_EQ(shown.paramMin, 0);
    EXPECT_EQ(shown.color, ColorRef(0x123456));

    shown.function = F::Gobo;
    shown.indexed = shown.random = shown.showDimmer = true;
    editProperties([](QDialog& dialog) {
        dialog.findChild<Eyedropper*>()->picked(Qt::red);
        return true;
    });
    EXPECT_EQ(shown.color, toColorRef(Qt::red));
    EXPECT_TRUE(shown.random);
    EXPECT_FALSE(shown.selfRotary);

    // Whoever sets a speed that follows the DMX value gets one.
    editProperties([](QDialog& dialog) {
        inRow<CBitmapSliderZeph>(dialog, 1).moveTo(91);
        return true;
    });
    EXPECT_EQ(shown.paramMax, 90);
    EXPECT_TRUE(shown.selfRotary);
}

TEST_F(PresetDialogs, AnotherPictureKeepsTheMovement)
{
    append({T::Gobo});
    CPreset& gobo = drop(0, PresetFamily::Gobo, 0);
    gobo.rotary = gobo.selfRotary = gobo.showDimmer = true;
    gobo.paramMax = 30;
    gobo.color = 0x123456;
    user.onDialog = [](QDialog& dialog) {
        auto& palette = *dialog.findChild<CDrawPresets*>();
        TestMouse().click(palette.icons(), palette.icons().cellRect(1).center());
        return true;
    };
    choose(editor, presetPoint(0), "Modify the preset");
    EXPECT_EQ(gobo.icon, fromCatalogue(PresetFamily::Gobo, 1).iconPath);
    EXPECT_TRUE(gobo.rotary && gobo.selfRotary && gobo.showDimmer);
    EXPECT_EQ(gobo.paramMax, 30);
    EXPECT_EQ(gobo.color, ColorRef(0x123456));
}

TEST_F(PresetDialogs, ARollerKeepsItsStyleInThePriorityFlag)
{
    preset.function = F::RollerRotation;
    preset.random = true;
    CPresetPropertiesDlg dialog(preset, 0, nullptr);
    click(dialog, Word::Linear);
    click(dialog, Word::Pulse);
    dialog.accept();
    EXPECT_FALSE(preset.random);
    EXPECT_TRUE(preset.priority);
}

TEST_F(PresetDialogs, ASpeedActsOnTheChosenChannelOrGroup)
{
    append({T::Speed});
    appendRow(kPanTiltRow);
    appendRow(kRgbRow);
    append({T::Iris});
    const CPreset& speed = drop(0, PresetFamily::Speed, 0);
    editProperties([](QDialog& dialog) {
        auto& targets = *dialog.findChild<QComboBox*>();
        QStringList entries;
        for (int i = 0; i < targets.count(); ++i)
            entries += targets.itemText(i);
        // Pan and tilt make one entry under their first channel, and so do the three colours. The
        // numbers shown count from 1, while target counts from 0: RGB at channel 4 is stored as 3.
        EXPECT_EQ(entries.join('|'), "No channels|X / Y  (Ch 2)|RGB  (Ch 4)|Iris (Ch 7)");
        targets.setCurrentIndex(2);
        return true;
    });
    EXPECT_EQ(speed.target, 3);

    // Reopening must find the entry again from the stored target. The first entry clears both the
    // pointer and the number, to -1.
    editProperties([](QDialog& dialog) {
        EXPECT_EQ(dialog.findChild<QComboBox*>()->currentIndex(), 2);
        dialog.findChild<QComboBox*>()->setCurrentIndex(0);
        return true;
    });
    EXPECT_EQ(speed.targetChannel, nullptr);
    EXPECT_EQ(speed.target, -1);
}

TEST_F(PresetDialogs, ARotationOnAnotherChannelAsksForItsType)
{
    constexpr int kCounterClockwise = 1, kIndex = 2;
    append({T::Undef, T::Prism, T::Undef, T::Undef});
    // A rotation dropped on one of the Undef channels opens a question with a grid of choices. The
    // answer has to be set up before drop().
    const auto pick = [&](int index) {
        user.onDialog = [index](QDialog& dialog) {
            auto& grid = *dialog.findChild<CellGrid*>();
            TestMouse().click(grid, grid.cellRect(index).center());
            return true;
        };
    };
    pick(1);
    const CPreset& index = drop(0, PresetFamily::Rotation, kIndex);
    EXPECT_EQ(index.function, F::PrismIndex);
    EXPECT_EQ(index.paramMax, 720);
    EXPECT_EQ(index.target, 1);

    pick(3);
    const CPreset& wheel = drop(2, PresetFamily::Rotation, kCounterClockwise);
    EXPECT_TRUE(wheel.icon.endsWith("GoboWheelRotLeft"));
    EXPECT_TRUE(wheel.effect);
    editProperties([](QDialog& dialog) {
        dialog.findChildren<QComboBox*>().last()->setCurrentText("200");
        return true;
    });
    EXPECT_EQ(wheel.levelMax, 200);

    // Without a handler the question counts as cancelled. The preset stays on the channel, but as
    // an undefined one with the first free icon and a maximum of 100.
    user.onDialog = {};
    const CPreset& cancelled = drop(3, PresetFamily::Rotation, kIndex);
    EXPECT_EQ(cancelled.function, F::Undefined);
    EXPECT_EQ(cancelled.icon, context.catalogues.presets(PresetFamily::Free).first().iconPath);
    EXPECT_EQ(cancelled.paramMax, 100);
}

TEST_F(PresetDialogs, AProportionalGoboHasOneMovementWithItsOwnUnit)
{
    preset.function = F::Gobo;
    CGoboPropertiesDlg dialog(preset, nullptr);
    // Shake and rotation exclude each other, so the later RotatingGobo replaces GoboShake; the
    // speed and random choices add to it.
    for (const Word::Id word : {Word::GoboShake, Word::RotatingGobo, Word::GoboSpeedFollowsDmx, Word::Random})
        click(dialog, word);
    click(dialog, Word::CounterClockwise);
    EXPECT_TRUE(inRow<CKorAnimate>(dialog, 1).isPlaying());
    dialog.accept();
    EXPECT_TRUE(preset.rotary && !preset.shake && preset.selfRotary && preset.random && preset.effect);

    // The same dialog goes on after accept(). Indexation drops rotation, random and direction and
    // stops the picture.
    click(dialog, Word::GoboIndexation);
    EXPECT_FALSE(inRow<CKorAnimate>(dialog, 1).isPlaying());
    typeInto(inRow<CEditValue>(dialog, 0), "90");
    dialog.accept();
    EXPECT_TRUE(preset.indexed && !preset.rotary && !preset.random && !preset.effect);
    EXPECT_EQ(preset.paramMin, 90);
    EXPECT_EQ(preset.paramMax, 720);

    click(dialog, Word::CounterClockwise);
    dialog.accept();
    EXPECT_TRUE(preset.effect);

    click(dialog, Word::GoboShake);
    // A shake is typed in hertz and stored in tenths, 5 as 50, while the angle 90 above is stored
    // as it is.
    typeInto(inRow<CEditValue>(dialog, 0), "5");
    dialog.accept();
    EXPECT_EQ(preset.paramMin, 50);

    // A second click on the chosen movement turns it off, and the speed that follows the DMX value
    // goes with it.
    click(dialog, Word::GoboShake);
    dialog.accept();
    EXPECT_FALSE(preset.showDimmer || preset.selfRotary);
}

TEST_F(PresetDialogs, TheEyedropperColoursAGobo)
{
    preset.function = F::Gobo;
    view.hide();
    CGoboPropertiesDlg dialog(preset, nullptr);
    // A patch of known colour to pick. As a later child it lies above the dialog's own widgets,
    // and as a local declared after the dialog it is destroyed first, so the dialog doesn't delete
    // it.
    QWidget sample(&dialog);
    sample.setStyleSheet("background: #123456");
    sample.setGeometry(0, 0, 8, 8);
    dialog.show();
    QApplication::processEvents();

    auto& eyedropper = *dialog.findChild<Eyedropper*>();
    mouse.click(eyedropper, {5, 5});
    ASSERT_EQ(QWidget::mouseGrabber(), &eyedropper);
    pressKey(dialog, Qt::Key_Escape);
    EXPECT_EQ(QWidget::mouseGrabber(), nullptr);
    EXPECT_TRUE(dialog.isVisible());
    mouse.click(eyedropper, {5, 5});
    // While it has grabbed the mouse, the eyedropper also gets presses made elsewhere, so the
    // event goes to it. The global position tells the picked point, here the middle of the patch.
    QMouseEvent press(QEvent::MouseButtonPress, {}, sample.mapToGlobal({4, 4}), Qt::LeftButton, Qt::LeftButton, {});
    QApplication::sendEvent(&eyedropper, &press);
    EXPECT_EQ(QWidget::mouseGrabber(), nullptr);
    dialog.accept();
    EXPECT_EQ(preset.color, colorRefFromRgb(0x123456));
}

TEST_F(PresetDialogs, ALampKeepsItsDelayWhileItIsClassic)
{
    preset.effect = true;
    preset.paramMin = 5;
    CLampPropertiesDlg dialog(preset, nullptr);
    auto& seconds = *dialog.findChild<QLineEdit*>();
    typeInto(seconds, "8");
    click(dialog, Word::Classic);
    dialog.accept();
    EXPECT_FALSE(preset.effect);

    click(dialog, Word::After);
    // The 8 typed before was not stored under Classic, so the box goes back to the preset's 5. An
    // empty box then counts as 0 seconds.
    EXPECT_EQ(seconds.text(), "5");
    seconds.clear();
    dialog.accept();
    EXPECT_TRUE(preset.effect);
    EXPECT_EQ(preset.paramMin, 0);
}

} // namespace
} // namespace zephora
