/*
 * Shows a tool tip over a button in the program's own style and clicks where the tip lies, to
 * check that the click reaches the button.
 */
#include "support/style/QORVStyle.h"
#include "tests/hand/Hand.h"

#include <QApplication>
#include <QPushButton>
#include <QStyleFactory>
#include <QTest>
#include <QToolTip>

#include <gtest/gtest.h>

namespace {

TEST(ToolTipUnderHand, LetsAClickThrough)
{
    QApplication::setStyle(new QORVStyle(QStyleFactory::create("Fusion")));
    QPushButton button;
    button.setGeometry(200, 200, 400, 300);
    int clicks = 0;
    QObject::connect(&button, &QPushButton::clicked, [&] { ++clicks; });
    button.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&button));
    Hand::run([&](Hand& hand) {
        const QPoint tip = hand.at(button);
        hand.see([&] {
            QToolTip::showText(tip, "What the pointer has left explains itself below the pointer.", &button);
            return true;
        });
        hand.pause();
        // The offset leads into the tip, yet stays over the button, so only the tip could keep the
        // click.
        hand.click(tip + QPoint(20, 25));
    });
    EXPECT_EQ(1, clicks);
}

} // namespace
