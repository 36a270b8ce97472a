// What only a real pointer shows of the main program.
#include "tests/hand/Hand.h"
#include "tests/window/WindowTest.h"

#include <QMenuBar>

namespace {

class MainProgramUnderHand : public WindowTest
{
protected:
    MainProgramUnderHand() { openWindow(); }
};

TEST_F(MainProgramUnderHand, ChoosesAMenuEntryByDrawingToIt)
{
    const QMenuBar& bar = *window->findChild<QMenuBar*>();
    QAction& file = *bar.actions().first();
    QAction* chosen = nullptr;
    QObject::connect(file.menu(), &QMenu::triggered, [&](QAction* action) { chosen = action; });
    Hand::run([&](Hand& hand) {
        hand.moveTo(hand.at(bar, bar.actionGeometry(&file).center()));
        hand.press();
        ASSERT_TRUE(hand.waitUntil([&] { return file.menu()->isVisible(); }));
        const QRect entry = hand.see([&] { return file.menu()->actionGeometry(file.menu()->actions().first()); });
        hand.moveTo(hand.at(*file.menu(), entry.center()));
        hand.moveTo(hand.at(*file.menu(), entry.center() + QPoint(5, 0)));
        hand.release();
    });
    EXPECT_EQ(file.menu()->actions().first(), chosen);
}

} // namespace
