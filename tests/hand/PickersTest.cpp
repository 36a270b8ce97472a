// Pickers under a real pointer, which Qt's double-clicks come from.
#include "Core/library/CZFLPreset.h"
#include "scenebuilder/panels/presets/QControlPresetsDimmer.h"
#include "tests/hand/Hand.h"
#include "widgets/pickers/QControlColorWheel.h"
#include "widgets/pickers/QControlPanTilt.h"

#include <QPushButton>

#include <gtest/gtest.h>

#include <X11/Xlib.h>

namespace {

// A double-click sets all of them back. Who aims finely pulls twice in the same time.
TEST(PickersUnderHand, TwoPullsAreNoDoubleClick)
{
    constexpr int kRadius = 80;
    QWidget panel;
    panel.setFixedSize(600, 200);
    QControlPanTilt pad(&panel, kRadius);
    QControlColorWheel wheel(&panel, kRadius);
    QControlPresetsDimmer ring(&panel, kRadius);
    RangeValue level;
    QObject::connect(&ring, &QControlPresetsDimmer::dimmerChanged,
                     [&](CZFLPreset*, const RangeValue& value) { level = value; });
    wheel.move(200, 0);
    ring.move(400, 0);
    panel.show();

    const QPoint start(30000, 30000);
    const QColor color = QColor::fromHsv(120, 100, 100);
    const QPoint free(40, 40);                       // of the pad
    const QPoint brightness = wheel.pointAt(60, 45); // between the mark and black
    const QPoint scale = ring.pointAt(180, 30);      // a quarter of the dimmer
    const auto setBack = [&] {
        pad.setPositions(start, {-1, -1});
        wheel.setColor(color);
        ring.setDimmerValue(200);
        level = {};
    };
    setBack();
    Hand::run([&](Hand& hand) {
        hand.pullTwice(hand.at(pad, free), {4, 0});
        hand.pullTwice(hand.at(wheel, brightness), {0, 4});
        hand.pullTwice(hand.at(ring, scale), {0, 4});
    });
    EXPECT_GT(pad.positions().end.x(), start.x());
    EXPECT_LT(wheel.colors().end.value(), color.value());
    EXPECT_GT(level.end, 150);
    EXPECT_LT(level.end, 200);

    setBack();
    Hand::run([&](Hand& hand) {
        hand.doubleClick(hand.at(pad, free));
        hand.doubleClick(hand.at(wheel, brightness));
        hand.doubleClick(hand.at(ring, scale));
    });
    EXPECT_EQ(pad.positions().end, QPoint());
    EXPECT_EQ(wheel.colors().end.value(), 255);
    EXPECT_EQ(level, RangeValue());
}

// In Live, a scene is often clicked right after the key of a head was let go.
TEST(PickersUnderHand, APressBelowAClosingPickerCounts)
{
    constexpr int kRadius = 80;
    QPushButton below;
    below.setGeometry(100, 100, 400, 400);
    int clicks = 0;
    QObject::connect(&below, &QPushButton::clicked, [&] { ++clicks; });
    below.show();

    auto* pad = new QControlPanTilt(&below, kRadius); // deletes itself
    pad->popup(below.geometry().center(), true);
    Hand::run([&](Hand& hand) {
        hand.moveTo(hand.at(below));
        hand.pause();
        hand.see([&] {
            pad->OnHide();
            return true;
        });
        hand.press();
        hand.release();
        hand.pause();
    });
    EXPECT_EQ(clicks, 1);
}

// The compositor of MATE never sees a shape that grows.
TEST(PickersUnderHand, APickerOpensWithItsWholeShapeUnderACompositor)
{
    QControlPanTilt pad(nullptr, 80);
    pad.setAttribute(Qt::WA_DeleteOnClose, false);
    const auto opensWhole = [&pad] {
        pad.popup({400, 400}, true);
        const bool isWhole = pad.mask() == pad.rect();
        pad.close();
        return isWhole;
    };
    EXPECT_FALSE(opensWhole());

    Display* const compositor = XOpenDisplay(nullptr);
    const Atom selection = XInternAtom(compositor, "_NET_WM_CM_S0", False); // by which it is known
    XSetSelectionOwner(compositor, selection, DefaultRootWindow(compositor), CurrentTime);
    XSync(compositor, False);
    EXPECT_TRUE(opensWhole());
    XCloseDisplay(compositor);
}

} // namespace
