// What only a real pointer shows of the library editor.
#include "support/ClickFilter.h"
#include "tests/editor/StripTest.h"
#include "tests/hand/Hand.h"

namespace zephora {
namespace {

class LibraryEditorUnderHand : public StripTest
{
protected:
    LibraryEditorUnderHand()
    {
        // The menus are for the hand.
        Dialogs::setRunner([](const std::function<void()>& menu) { menu(); });
        qApp->installEventFilter(&filter);
        appendRow(kRgbRow);
        strip.scrollTo(0);
    }

    ClickFilter filter;
};

TEST_F(LibraryEditorUnderHand, ARightClickThatSlipsOpensTheMenuAndChoosesNothing)
{
    const auto isOpen = [] { return QApplication::activePopupWidget() != nullptr; };
    Hand::run([&](Hand& hand) {
        const QPoint channel = hand.at(strip, tilePoint(1));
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
        const auto deletion = [] {
            const auto& menu = *static_cast<QMenu*>(QApplication::activePopupWidget());
            return menu.mapToGlobal(menu.actionGeometry(menu.actions().first()).center());
        };
        hand.moveTo(hand.see(deletion));
        hand.release(Qt::RightButton);
    });
    EXPECT_EQ(names(mode()), "Red Blue");
}

} // namespace
} // namespace zephora
