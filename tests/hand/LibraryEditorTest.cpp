// What only a real pointer shows of the library editor.
#include "editor/controls/palette/CColorPicker.h"
#include "editor/controls/palette/Eyedropper.h"
#include "support/ClickFilter.h"
#include "support/HeldKeyFilter.h"
#include "tests/editor/StripTest.h"
#include "tests/hand/Hand.h"

#include <QScrollBar>
#include <QSpinBox>

namespace zephora {
namespace {

class LibraryEditorUnderHand : public StripTest
{
protected:
    LibraryEditorUnderHand()
    {
        // The menus are for the hand.
        Dialogs::setRunner([](const std::function<void()>& menu) { menu(); });
        // Qt asks the filter that was installed last first, so the key filter sees each event
        // before the click filter.
        qApp->installEventFilter(&clickFilter);
        qApp->installEventFilter(&keyFilter);
        // Gives the channels Red, Green and Blue with the indices 0 to 2, on which the tests
        // build; a channel appended next has index 3.
        appendRow(kRgbRow);
        strip.scrollTo(0);
    }

    ClickFilter clickFilter;
    HeldKeyFilter keyFilter;
};

TEST_F(LibraryEditorUnderHand, ARightClickThatSlipsOpensTheMenuAndChoosesNothing)
{
    const auto isOpen = [] { return QApplication::activePopupWidget() != nullptr; };
    Hand::run([&](Hand& hand) {
        const QPoint channel = hand.at(strip, tilePoint(1));
        // Leaves the right button held and the pointer 1, 4 away from where it was pressed, so the
        // caller decides where to let go.
        const auto openMenu = [&] {
            hand.moveTo(channel);
            hand.press(Qt::RightButton);
            ASSERT_TRUE(hand.waitUntil(isOpen));
            hand.moveTo(channel + QPoint(1, 1));
            hand.moveTo(channel + QPoint(1, 4));
        };
        openMenu();
        hand.release(Qt::RightButton);
        hand.pause();
        EXPECT_TRUE(hand.see(isOpen));
        hand.key("Escape");
        EXPECT_FALSE(hand.see(isOpen));
        EXPECT_EQ(names(mode()), "Red Green Blue");

        openMenu();
        // The middle of the menu's first entry on the screen. The cast relies on openMenu having
        // waited until the menu is open.
        const auto deletion = [] {
            const auto& menu = *static_cast<QMenu*>(QApplication::activePopupWidget());
            return menu.mapToGlobal(menu.actionGeometry(menu.actions().first()).center());
        };
        hand.moveTo(hand.see(deletion));
        hand.release(Qt::RightButton);
    });
    EXPECT_EQ(names(mode()), "Red Blue");
}

// There only the program's own windows can be read, and the rest of the screen is black.
TEST_F(LibraryEditorUnderHand, TheEyedropperPicksNoColourThatIsNotThereOnXWayland)
{
    // Set before the eyedropper is made, and unset at the end because the environment outlasts
    // this test.
    qputenv("WAYLAND_DISPLAY", "wayland-0");
    QWidget window;
    window.setStyleSheet("background: #123456");
    window.setGeometry(1600, 100, 200, 100);
    Eyedropper eyedropper(&window);
    QList<QColor> picked;
    QObject::connect(&eyedropper, &Eyedropper::picked, [&](const QColor& color) { picked.append(color); });
    window.show();
    Hand::run([&](Hand& hand) {
        // The window covers y 100 to 199, so the second point, 500 pixels below its middle, is
        // well outside. Both clicks have to end the grab, but only the first may report a colour.
        for (const QPoint& point : {hand.at(window), hand.at(window) + QPoint(0, 500)}) {
            hand.click(hand.at(eyedropper));
            EXPECT_TRUE(hand.see([&] { return QWidget::mouseGrabber() == &eyedropper; }));
            hand.click(point);
            EXPECT_FALSE(hand.see([&] { return QWidget::mouseGrabber() == &eyedropper; }));
        }
    });
    qunsetenv("WAYLAND_DISPLAY");
    EXPECT_EQ(picked, QList<QColor>{"#123456"});
}

// Delete would otherwise take the tile under the pointer.
TEST_F(LibraryEditorUnderHand, TheWheelTakesTheKeyboardFromNobody)
{
    for (int i = 0; i < 3; ++i)
        appendRow(kRgbRow);
    append({ChannelType::Color});
    // Four rows of three channels and the colour channel make 13, so the last index is 12.
    const int count = mode().channelCount();
    dropPresets(count - 1, QVector<CCurPreset>(20, color("Pink")));
    editor.scrollBar().setValue(0);
    // Expects a text field that is being edited. At each of three places the wheel goes one notch
    // forth and back, and Delete then has to reach the field and not a tile or preset. The text
    // typed afterwards shows that the field still has the keyboard.
    const auto scrollAndType = [&](Hand& hand, const QString& text) {
        for (const QPoint& point :
             {hand.at(strip, tilePoint(count - 1)), hand.at(editor), hand.at(editor.scrollBar())}) {
            hand.moveTo(point);
            hand.turnWheel(-1);
            hand.turnWheel(1);
            hand.key("Delete");
        }
        hand.type(text);
        hand.key("Return");
    };
    Hand::run([&](Hand& hand) {
        hand.doubleClick(hand.at(editor, editor.zones(0).name.center()));
        scrollAndType(hand, "Fire");
        hand.doubleClick(hand.at(strip, tile(count - 1).name.center()));
        scrollAndType(hand, "Wheel");
        // Takes the first spin box in the colour picker; the last expectation confirms that it
        // sets red.
        QSpinBox& red = *view.presetPalette()->colorPicker().findChild<QSpinBox*>();
        hand.doubleClick(hand.at(red, {10, 10}));
        scrollAndType(hand, "7");
    });
    EXPECT_EQ(mode().channelCount(), count);
    EXPECT_EQ(mode().channel(count - 1).name, "Wheel");
    EXPECT_EQ(mode().channel(count - 1).presetCount(), 20);
    EXPECT_EQ(mode().channel(count - 1).preset(0).name, "Fire");
    EXPECT_EQ(toQColor(view.presetPalette()->colorPicker().firstColor()).red(), 7);
}

TEST_F(LibraryEditorUnderHand, DeleteTakesWhatIsUnderThePointerAlsoAfterAMenu)
{
    append({ChannelType::Color});
    dropPresets(3, {color("Pink"), color("Cyan")});
    QWidget above(nullptr, Qt::Tool);
    // Otherwise this window would take the keyboard when it appears, and Delete would not reach
    // the editor for that reason alone.
    above.setAttribute(Qt::WA_ShowWithoutActivating);
    above.setGeometry({strip.mapToGlobal(tilePoint(2)), QSize(40, 40)});
    Hand::run([&](Hand& hand) {
        // Opens a menu at one point and closes it with a click at another, where the pointer then
        // stays. Delete has to go by the second point.
        const auto dismissMenu = [&](const QPoint& opened, const QPoint& dismissed) {
            hand.click(opened, Qt::RightButton);
            hand.click(dismissed);
            hand.key("Delete");
        };
        dismissMenu(hand.at(editor, presetPoint(0)), hand.at(view, kOutside));
        dismissMenu(hand.at(strip, tilePoint(0)), hand.at(view, kOutside));
        // Over another window the pointer is on no channel.
        hand.click(hand.at(strip, tilePoint(0)), Qt::RightButton);
        hand.see([&] { return above.show(), true; });
        hand.moveTo(hand.at(above));
        hand.key("Escape");
        hand.key("Delete");
        hand.see([&] { return above.close(); });
        // A pen or a quick hand is outside at once.
        for (const QPoint& opened : {hand.at(editor, presetPoint(0)), hand.at(strip, tilePoint(0))}) {
            hand.click(opened, Qt::RightButton);
            hand.key("Escape");
            hand.moveTo(hand.at(*view.presetPalette()));
            hand.key("Delete");
        }
        // The two lists are joined without a space, hence "ColorPink". Up to here nothing may have
        // been deleted.
        EXPECT_EQ(hand.see([&] { return names(mode()) + names(mode().channel(3)); }), "Red Green Blue ColorPink Cyan");
        // The menu lies to the right and below.
        dismissMenu(hand.at(editor, presetPoint(1)), hand.at(editor, presetPoint(0)));
        EXPECT_EQ(hand.see([&] { return names(mode().channel(3)); }), "Cyan");
        // The menu was opened on Green, but the pointer ends on Red, so Red goes.
        dismissMenu(hand.at(strip, tilePoint(1)), hand.at(strip, tilePoint(0)));
    });
    EXPECT_EQ(names(mode()), "Green Blue Color");
}

TEST_F(LibraryEditorUnderHand, DeleteThatIsHeldALittleTooLongTakesOne)
{
    append({ChannelType::Color});
    dropPresets(3, {color("Pink"), color("Cyan"), color("Lime"), color("Gold")});
    Hand::run([&](Hand& hand) {
        // Each of the 25 movements takes at least 50 ms, so the key is held for more than a second
        // and repeats while the pointer trembles by up to 2 pixels. After a deletion the next item
        // moves up under the pointer, and each repeat that counted would take one more.
        const auto deleteWithUnsteadyHand = [&](const QPoint& point) {
            hand.moveTo(point);
            hand.pressKey("Delete");
            for (int i = 0; i < 25; ++i)
                hand.moveTo(point + QPoint(i % 3, 0));
            hand.releaseKey("Delete");
        };
        hand.click(hand.at(view, kOutside));
        // The strip has the keyboard, yet the first Delete has to take a preset in the editor,
        // because the pointer is there.
        hand.see([&] { return strip.setFocus(), true; });
        deleteWithUnsteadyHand(hand.at(editor, presetPoint(0)));
        EXPECT_EQ(hand.see([&] { return names(mode().channel(3)); }), "Cyan Lime Gold");
        deleteWithUnsteadyHand(hand.at(strip, tilePoint(0)));
    });
    EXPECT_EQ(names(mode()), "Green Blue Color");
}

} // namespace
} // namespace zephora
