// The pickers under the mouse: colour wheels, pan/tilt pad, presets ring, palette.
#include "Core/library/CZFLChannel.h"
#include "support/ClickFilter.h"
#include "support/WheelFilter.h"
#include "tests/support/ProjectorPluggedIn.h"
#include "tests/widgets/MouseHelp.h"
#include "tests/widgets/ShowWithSpot.h"
#include "tests/widgets/StandInWindow.h"
#include "widgets/pickers/QControlClassicColorWheel.h"
#include "widgets/pickers/QControlColorPalette.h"
#include "widgets/pickers/QControlPanTilt.h"
#include "widgets/pickers/QControlPresets.h"

#include <QActionGroup>
#include <QPushButton>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>
#include <QWheelEvent>
#include <QWindow>
#include <gtest/gtest.h>

// GoogleTest finds this by argument-dependent lookup, so it has to stay in the namespace of
// QPoint, the global one, and outside the unnamed namespace below. With it a failed comparison
// shows coordinates such as (250, 100) instead of raw bytes.
void PrintTo(const QPoint& point, std::ostream* stream)
{
    *stream << '(' << point.x() << ", " << point.y() << ')';
}

namespace {

// The second argument of setRemote is fixed at 3, so a learned message and a received one of the
// same type differ in value and event alone. The event is set last, on top of what setRemote has
// filled in.
CControlMessage remote(int type, int value, int event)
{
    CControlMessage message;
    message.setRemote(type, 3, value);
    message.event = event;
    return message;
}

// --- Popups ---

TEST(QControlPopupTest, StaysOnTheScreenAndClosesOnce)
{
    const QRect screen = QGuiApplication::primaryScreen()->geometry();
    // At a corner of the screen a pad can't lie around the point as it can in the middle; it has
    // to be moved inwards to pass the check of its geometry.
    for (const QPoint& corner : {screen.topLeft(), screen.bottomRight(), screen.center()}) {
        // The pad deletes itself when it closes, so nothing here deletes it.
        auto* pad = new QControlPanTilt(nullptr, 80);
        QSignalSpy closed(pad, &QControlPopup::closed);
        QSignalSpy destroyed(pad, &QObject::destroyed);
        pad->popup(corner, true);
        EXPECT_TRUE(screen.contains(pad->geometry()));
        press(*pad, {-20, 5});
        // The second press still uses the pad, so closing may only schedule the deletion. It must
        // not emit closed again either.
        press(*pad, {-20, 5});
        EXPECT_TRUE(destroyed.wait(30000));
        EXPECT_EQ(closed.count(), 1);
    }
}

// People open and close a picker with a double click, too.
TEST(QControlPopupTest, KeepsItsChoiceWhenADoubleClickOpensOrClosesIt)
{
    QControlPanTilt pad(nullptr, 80);
    // The pad lives on the stack, so closing it must not delete it.
    pad.setAttribute(Qt::WA_DeleteOnClose, false);
    // The first point reads back as the end of the range; (-1, -1) stands for no other position.
    pad.setPositions({1000, 2000}, {-1, -1});
    QSignalSpy changed(&pad, &QControlPanTilt::positionChanged);
    pad.popup(QGuiApplication::primaryScreen()->geometry().center(), true);
    // Qt reports a double click as press, release, double click, release. This sends the second
    // half, which is what a pad receives that the first half has opened or closed.
    const auto doubleClick = [&pad](const QPoint& point) {
        sendMouse(pad, QEvent::MouseButtonDblClick, point);
        release(pad, point);
    };
    doubleClick(pad.rect().center());
    const QPoint outside(-20, 5);
    click(pad, outside);
    // The click before has closed the pad already, so this second half reaches a closed one, which
    // must neither move the mark nor emit anything.
    doubleClick(outside);
    EXPECT_EQ(pad.positions().end, QPoint(1000, 2000));
    EXPECT_EQ(changed.count(), 0);
}

// --- Colour wheels ---

TEST(QControlColorWheelTest, TakesTheSectorOfAClick)
{
    QControlColorWheel wheel(nullptr, 100);
    // Around the centre (100, 100) the points lie at 45, 90 and about 335 degrees, counted
    // anticlockwise from the right. The clicks snap to 60, 120 and 0, whereas a drag to 90 degrees
    // gives hue 90 in the next test.
    for (const auto& [point, hue] : {std::pair(QPoint(160, 40), 60), {QPoint(100, 10), 120}, {QPoint(180, 137), 0}}) {
        click(wheel, point);
        EXPECT_EQ(wheel.colors().end, QColor::fromHsv(hue, 255, 255)) << hue;
        // Outside range mode both ends of the range follow the click together.
        EXPECT_EQ(wheel.colors().start, wheel.colors().end);
    }
}

TEST(QControlColorWheelTest, DragsAMarkWithoutSnapping)
{
    QControlColorWheel wheel(nullptr, 100);
    // Hue 0 puts the mark at 0 degrees, on the right, which is where the drag takes hold of it.
    wheel.setColor(QColor::fromHsv(0, 255, 255));
    QSignalSpy changed(&wheel, &QControlColorWheel::colorChanged);
    drag(wheel, {190, 100}, {100, 10});
    EXPECT_EQ(wheel.colors().end.hue(), 90);
    // However far the drag goes, colorChanged comes once for it; the steps in between are the
    // business of colorChanging.
    EXPECT_EQ(changed.count(), 1);

    // The value mark lies at 80 degrees; the drag ends over the hue ring, which doesn't make it a click there.
    drag(wheel, {108, 56}, {185, 100});
    EXPECT_EQ(wheel.colors().end.hue(), 90);
    EXPECT_LT(wheel.colors().end.value(), 255);
}

// The marks of saturation and brightness.
TEST(QControlColorWheelTest, APressThatSlipsMovesNoMark)
{
    QControlColorWheel wheel(nullptr, 80);
    // The angles are those of the two marks on the inner ring, saturation on the left and
    // brightness on the right. For 128 they are 260 - 81 = 179 and 280 + 80 = 360 degrees. At
    // radius 40 a pixel along the ring is about 1.4 degrees, or 2 steps of brightness, so a slip
    // of 3 pixels would show if it counted.
    for (const int value : {40, 128, 210})
        for (const int angle : {260 - value * 162 / 255, 280 + value * 160 / 255})
            for (const QPoint& slip : {QPoint(3, 0), QPoint(0, -3), QPoint(-2, 2)}) {
                const QColor color = QColor::fromHsv(120, value, value);
                // Set again for each slip, so that a mark moved by one of them can't spoil the
                // next check.
                wheel.setColor(color);
                drag(wheel, wheel.pointAt(angle, 40), wheel.pointAt(angle, 40) + slip);
                EXPECT_EQ(wheel.colors().end, color) << value << " at " << angle;
            }
}

// Lamps that were given only the new hue would stay dark.
TEST(QControlColorWheelTest, LightsTheLampsWhenTheHueOfBlackIsTurned)
{
    // No colour is set before the press: the test builds on the one that a new wheel has.
    QControlColorWheel wheel(nullptr, 100);
    QList<ColorPart> parts;
    QObject::connect(&wheel, &QControlColorWheel::colorChanging,
                     [&](const RangeColor&, ColorPart part) { parts << part; });
    press(wheel, {190, 100});
    moveTo(wheel, {160, 40});
    moveTo(wheel, {100, 10});
    release(wheel, {100, 10});
    // The press brings Light, the two movements bring Hue each, and the release at the point of
    // the last movement adds nothing.
    EXPECT_EQ(parts, (QList<ColorPart>{ColorPart::Light, ColorPart::Hue, ColorPart::Hue}));

    // Pulled down where it is down already, the brightness says nothing to lamps that shine.
    parts.clear();
    // The list has been cleared before this call, so the final check also proves that setColor
    // doesn't emit colorChanging.
    wheel.setColor(Qt::black);
    // The press lies at 30 degrees on the brightness side, where the mark of about 175 would be,
    // far from that of black at 280. So neither the press on its own nor the way down may set a
    // brightness.
    drag(wheel, wheel.pointAt(30, 45), wheel.pointAt(30, 45) + QPoint(0, 40));
    EXPECT_TRUE(parts.isEmpty());
}

TEST(QControlColorWheelTest, KeepsTheRangeInOrder)
{
    QControlColorWheel wheel(nullptr, 100);
    wheel.setDisplayMode(QControlColorWheel::Rgb);
    wheel.setColor(QColor(100, 0, 0));
    wheel.setRangeMode(true);
    // Red runs from -30 degrees to 90: a press above the mark widens the range, the start mark stops at the end.
    press(wheel, wheel.pointAt(60, 80));
    release(wheel, wheel.pointAt(60, 80));
    const int end = wheel.colors().end.red();
    // Red's 255 steps spread over 120 degrees, so 60 degrees means (60 + 30) * 255 / 120 = 191.
    // The tolerance covers the rounding of the point to pixels.
    EXPECT_NEAR(end, 191, 2);
    EXPECT_EQ(wheel.colors().start.red(), 100);
    // The start mark of red 100 lies at -30 + 100 * 120 / 255 = 17 degrees. At 85 degrees it would
    // reach 244, beyond the end of 191, so it stops there and the range never turns round.
    drag(wheel, wheel.pointAt(17, 80), wheel.pointAt(85, 80));
    EXPECT_EQ(wheel.colors().start.red(), end);
}

TEST(QControlColorWheelTest, PullsARangeOutOfTheMarkOfASingleColour)
{
    QControlColorWheel wheel(nullptr, 100);
    wheel.setColor(QColor::fromHsv(60, 255, 255));
    wheel.setRangeMode(true);
    // Both ends share the mark at 60 degrees, and the press is 4 degrees beside it. Pulled upwards
    // the mark gives its end away, while the start stays. The end arrives at 90, right under the
    // mouse, without keeping those 4 degrees as an offset.
    drag(wheel, wheel.pointAt(64, 85), {100, 10});
    EXPECT_EQ(wheel.colors().start.hue(), 60);
    EXPECT_EQ(wheel.colors().end.hue(), 90);
}

// Lights that are turned down must not flash up when the mouse runs on.
TEST(QControlColorWheelTest, StaysAtTheEndOfAnArc)
{
    QControlColorWheel wheel(nullptr, 100);
    wheel.setDisplayMode(QControlColorWheel::Rgb);
    wheel.setColor(QColor(100, 0, 0));
    // Each drag starts from the result of the one before: at 17 degrees for red 100, then near -30
    // for red 0, and at last near 90 for red 255. The targets -35, -80, 95 and 140 all lie beyond
    // the arc, where the value has to stick to the nearer end.
    for (const auto& [from, to, red] : {std::tuple(17, -35, 0), {-28, -80, 0}, {-28, 95, 255}, {88, 140, 255}}) {
        drag(wheel, wheel.pointAt(from, 80), wheel.pointAt(to, 80));
        EXPECT_EQ(wheel.colors().end.red(), red) << to;
    }
}

TEST(QControlColorWheelTest, FollowsTheAppsColourWheel)
{
    // The value of the learned message is 0 and that of the received ones isn't, so the value must
    // not take part in recognising the command.
    CControlMessage learned = remote(CControlMessage::ColorWheel, 0, CControlMessage::Move);
    QControlColorWheel wheel(nullptr, 80, true);
    wheel.setLearnMessage(&learned);
    QSignalSpy changed(&wheel, &QControlColorWheel::colorChanged);
    // The value is a colour as ARGB: 0xFF, 0x80 and 0x00 after the alpha byte give red 255, green
    // 128 and blue 0.
    emit theApp()->remoteMsgReceived(remote(CControlMessage::ColorWheel, int(0xFFFF8000), CControlMessage::Move));
    EXPECT_EQ(wheel.colors().end, QColor(255, 128, 0));
    // While the finger moves, the colour follows without counting as a finished change; the Up
    // below completes it.
    EXPECT_EQ(changed.count(), 0);
    emit theApp()->remoteMsgReceived(remote(CControlMessage::ColorWheel, int(0xFFFF8000), CControlMessage::Up));
    EXPECT_EQ(changed.count(), 1);
}

// The command is saved with the show, and a show without changes can't be saved.
TEST(QControlColorWheelTest, LearningAndClearingChangeTheShow)
{
    StandInWindow window;
    // The wheel works on this message through a pointer, so it is declared first and outlives the
    // wheel.
    CControlMessage learned;
    // The using declarations make learnMenu callable from the test and pass on the constructors.
    struct Wheel : QControlColorWheel
    {
        using QControlColorWheel::learnMenu;
        using QControlColorWheel::QControlColorWheel;
    } wheel(nullptr, 80, true);
    wheel.setLearnMessage(&learned);
    wheel.startLearning({CControlMessage::Remote});
    emit theApp()->remoteMsgReceived(remote(CControlMessage::ColorWheel, 0, CControlMessage::Move));
    EXPECT_FALSE(learned.isNull());
    // The flag is reset while it is read, so the last check can't be satisfied by the learning.
    EXPECT_TRUE(std::exchange(window.modified, false));

    // Clearing is found by its place as the last action, so an action added behind it would break
    // this test.
    wheel.learnMenu()->actions().last()->trigger();
    EXPECT_TRUE(learned.isNull());
    EXPECT_TRUE(window.modified);
}

TEST(QControlClassicColorWheelTest, PicksWhileTheButtonIsHeld)
{
    QControlClassicColorWheel wheel(nullptr, 80);
    wheel.setColor(Qt::red);
    QSignalSpy changing(&wheel, &QControlColorWheel::colorChanging);
    moveTo(wheel, {80, 40});
    EXPECT_EQ(changing.count(), 0);
    drag(wheel, {80, 40}, {80, 0});
    // Both points of the drag lie straight above the centre (80, 80), hence hue 90, and it ends at
    // the rim or beyond it, where the saturation is full.
    EXPECT_EQ(wheel.colors().end, QColor::fromHsv(90, 255, 255));

    // Past the end of the value ring the value stays at its end.
    press(wheel, {60, 13});
    EXPECT_GT(wheel.colors().end.value(), 230);
    // The ring has its seam at the top, with the bright end on the left and the dark one on the
    // right. (60, 13) and (100, 13) lie about 17 degrees on either side of it. A drag across the
    // seam stays at 255, but a new press at the same point takes the dark end.
    moveTo(wheel, {100, 13});
    EXPECT_EQ(wheel.colors().end.value(), 255);
    release(wheel, {100, 13});
    press(wheel, {100, 13});
    EXPECT_LT(wheel.colors().end.value(), 25);
}

// --- Pan/tilt pad ---

TEST(QControlPanTiltTest, MovesByThePrecision)
{
    QControlPanTilt pad(nullptr, 80);
    QSignalSpy changed(&pad, &QControlPanTilt::positionChanged);
    drag(pad, {86, 74}, {96, 70});
    // The mouse goes 10 pixels to the right and 4 up, at a precision of 25 steps a pixel: 250 and
    // 100. Up counts as positive, and the press itself moves nothing.
    EXPECT_EQ(pad.positions().end, QPoint(250, 100));
    EXPECT_EQ(pad.positions().start, QPoint(250, 100));
    EXPECT_EQ(changed.count(), 1);

    // Locked to x, the same drag adds 250 to x and leaves y at 100.
    pad.lockX(true);
    drag(pad, {86, 74}, {96, 70});
    EXPECT_EQ(pad.positions().end, QPoint(500, 100));
    pad.unlock(true);
    drag(pad, {86, 74}, {56, 70});
    // 30 pixels to the left would be 500 - 750 = -250, so x stops at 0, while y goes on to 200.
    EXPECT_EQ(pad.positions().end, QPoint(0, 200));
}

// A long drag sends the hidden pointer back to the press, from where the mouse goes on.
TEST(QControlPanTiltTest, DragsFurtherThanTheScreen)
{
    QControlPanTilt pad(nullptr, 80);
    pad.show();
    QPoint pointer = pad.mapToGlobal({86, 74});
    QCursor::setPos(pointer);
    press(pad, {86, 74});
    constexpr int kSteps = 100;
    for (int i = 0; i < kSteps; ++i) {
        // The pointer is read anew in each step, because the pad may have put it back since the
        // last one. Counting on from the old value would hide the leap.
        pointer = QCursor::pos() + QPoint(20, 0);
        QCursor::setPos(pointer);
        moveTo(pad, pad.mapFromGlobal(pointer));
    }
    // The whole way of 100 * 20 = 2000 pixels counts, and none of the leaps back to the press
    // does.
    EXPECT_EQ(pad.positions().end, QPoint(kSteps * 20 * pad.precision(), 0));
    release(pad, pad.mapFromGlobal(QCursor::pos()));
    EXPECT_EQ(QCursor::pos(), pad.mapToGlobal({86, 74}));
}

// A tablet or a remote desktop reports where its pointer is, wherever the program has put it.
TEST(QControlPanTiltTest, FollowsAPointerWithAbsolutePositions)
{
    QControlPanTilt pad(nullptr, 80);
    pad.show();
    const QPoint start(86, 74);
    press(pad, start);
    constexpr int kSteps = 100;
    for (int i = 1; i <= kSteps; ++i) {
        // Each position is reckoned from the press and not from QCursor, so it goes on growing
        // even when the pad has moved the pointer.
        const QPoint pointer = pad.mapToGlobal(start + QPoint(20 * i, 0));
        QCursor::setPos(pointer);
        moveTo(pad, pad.mapFromGlobal(pointer));
        // If the pointer isn't where it was put, a movement to its real place follows, as from the
        // system. The pad must not take that for a movement of the hand.
        if (QCursor::pos() != pointer) moveTo(pad, pad.mapFromGlobal(QCursor::pos()));
        ASSERT_EQ(pad.positions().end, QPoint(i * 20 * pad.precision(), 0));
    }
}

// A channel's key is held without a button.
TEST(QControlPanTiltTest, NothingThatIsHeldLeapsWhenAProjectorIsPluggedIn)
{
    ClickFilter filter;
    // The filter sits on the application and sees the events before the widgets do. The mouse is
    // therefore sent to the QWindow with QTest, which takes the way through the application.
    qApp->installEventFilter(&filter);
    QControlPanTilt pad(nullptr, 80);
    pad.setPositions({30000, 30000}, {-1, -1});
    pad.show();
    QWindow* window = pad.windowHandle();
    // This is a drag without widget or button, which has to survive the change of screens in the
    // same way as the pad.
    RelativeDrag key;
    key.begin({100, 100});
    QTest::mousePress(window, Qt::LeftButton, {}, {40, 40});
    QTest::mouseMove(window, {60, 40});
    const RangePoint held = pad.positions();
    EXPECT_GT(held.end.x(), 30000);

    const ProjectorPluggedIn projector;
    // The first movement after the change may come from a leap of the pointer, so it gives a new
    // starting point and no distance.
    QTest::mouseMove(window, {80, 80});
    EXPECT_EQ(pad.positions(), held);
    EXPECT_EQ(key.move({200, 200}), QPoint());
    // From the new starting point (200, 200) the drag counts as usual, here 5 pixels.
    EXPECT_EQ(key.move({200, 205}), QPoint(0, 5));

    QTest::mouseRelease(window, Qt::LeftButton, {}, {80, 80});
    QTest::mousePress(window, Qt::LeftButton, {}, {80, 80});
    QTest::mouseMove(window, {60, 80});
    // A fresh press works again: 20 pixels to the left lower the value.
    EXPECT_LT(pad.positions().end.x(), held.end.x());
}

// A second button is held on it, so that presses beside it come here, too.
TEST(QControlPanTiltTest, StaysInItsPanel)
{
    QWidget panel;
    auto* pad = new QControlPanTilt(&panel, 80);
    panel.show();
    pad->showNow();
    press(*pad, {-20, 5});
    EXPECT_FALSE(pad->isWindow()) << "it doesn't close like one that has popped up";
}

TEST(QControlPanTiltTest, WidensTheRangeInRangeMode)
{
    QControlPanTilt pad(nullptr, 80);
    pad.setPositions({30000, 30000}, {-1, -1});
    pad.setRangeMode(true);
    press(pad, {150, 20});
    const RangePoint range = pad.positions();
    EXPECT_EQ(range.start, QPoint(30000, 30000));
    // In range mode the press counts by its place, near the upper right corner, and not relative
    // to the mark as in a drag.
    EXPECT_GT(range.end.x(), 55000);
    EXPECT_GT(range.end.y(), 55000);
    release(pad, {150, 20});
    // Now there is a range: a press elsewhere leaves it alone.
    press(pad, {40, 120});
    EXPECT_EQ(pad.positions(), range);
}

// Touch pads turn the wheel in small steps.
TEST(QControlPanTiltTest, TheWheelSetsThePrecisionByWholeNotches)
{
    WheelFilter filter;
    qApp->installEventFilter(&filter);
    QScrollArea page;
    auto* content = new QWidget;
    content->resize(200, 2000);
    // The pad is a child of the content and lives on the stack. Declared after the page, it is
    // destroyed first and leaves its parent; the other way round the page would delete it.
    QControlPanTilt pad(content, 80);
    pad.move(0, 100);
    page.setWidget(content);
    page.resize(220, 400);
    page.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&page));
    const auto turn = [&](const QPoint& point, int angle) {
        QWheelEvent wheel(point, page.mapToGlobal(point), {}, {0, angle}, {}, {}, Qt::NoScrollPhase, false);
        QSpontaneKeyEvent::setSpontaneous(&wheel); // only those go on to the parents
        qApp->notify(page.windowHandle(), &wheel);
    };
    const QPoint onPad(100, 180);
    const int precision = pad.precision();
    // 16 steps of 15 make 240, which is two notches of 120. The small steps have to be added up,
    // since none of them is a notch by itself.
    for (int step = 0; step < 16; ++step)
        turn(onPad, -15);
    EXPECT_EQ(pad.precision(), precision - 2);
    EXPECT_EQ(page.verticalScrollBar()->value(), 0);

    QTest::qWait(450); // the movement has ended
    turn({100, 20}, -120);
    // Scrolling has moved the pad away from under the point. Back at 0, the next turn happens over
    // the pad again, and the last check measures that turn alone.
    page.verticalScrollBar()->setValue(0);
    turn(onPad, -120);
    EXPECT_EQ(pad.precision(), precision - 2) << "began as scrolling";
    EXPECT_GT(page.verticalScrollBar()->value(), 0);
}

// A window that has opened meanwhile takes the release, such as the pad of a fixture's key.
TEST(QControlPanTiltTest, AMovementWithoutAButtonEndsTheDrag)
{
    QControlPanTilt pad(nullptr, 80);
    QSignalSpy changed(&pad, &QControlPanTilt::positionChanged);
    press(pad, {86, 74});
    moveTo(pad, {96, 70});
    const RangePoint dragged = pad.positions();
    // No button is down, so the release must have gone elsewhere. The drag ends here with its one
    // signal, and the next movement is no drag even though it reports a button.
    sendMouse(pad, QEvent::MouseMove, {120, 60}, Qt::NoButton);
    moveTo(pad, {140, 50});
    EXPECT_EQ(pad.positions(), dragged);
    EXPECT_EQ(changed.count(), 1);
}

TEST(QControlPanTiltTest, FollowsTheAppsPointPad)
{
    CControlMessage learned = remote(CControlMessage::Point, 0, CControlMessage::Move);
    QControlPanTilt pad(nullptr, 80);
    pad.setLearnMessage(&learned);
    // The upper 16 bits hold x and the lower ones y: 0xFFFE is 65534 and 0x0102 is 258.
    emit theApp()->remoteMsgReceived(remote(CControlMessage::Point, int(0xFFFE0102), CControlMessage::Move));
    EXPECT_EQ(pad.positions().end, QPoint(0xFFFE, 0x0102));
}

// --- Presets ring ---

class QControlPresetsTest : public testing::Test
{
protected:
    // Builds a new ring from the presets as they are now. A test that changes a shortcut in the
    // library calls this again, so that the ring is made with it. The connection keeps the last
    // signal in preset and value.
    void fill(int channel)
    {
        library = spot.fixture->GetZFLChannel(channel);
        ring = std::make_unique<QControlPresets>(nullptr, library, 80);
        for (int i = 0; i < library->GetNbPreset(); ++i)
            ring->addPreset(library->GetPreset(i), 0);
        QObject::connect(ring.get(), &QControlPresets::presetChanging,
                         [this](CZFLChannel*, CZFLPreset* newPreset, const RangeValue& newValue) {
                             preset = newPreset;
                             value = newValue;
                         });
    }

    // On the level ring of a radius of 80.
    QPoint levelPoint(int percent) const { return ring->pointAt(270 - percent * 3.6, 30); }

    // Declared before the ring, so the fixture with its presets outlives the ring that points to
    // them.
    ShowWithSpot spot;
    CZFLChannel* library = nullptr;
    std::unique_ptr<QControlPresets> ring;
    CZFLPreset* preset = nullptr;
    RangeValue value;
};

TEST_F(QControlPresetsTest, SelectsThePresetUnderTheMouse)
{
    fill(ShowWithSpot::ColorWheel);
    // Four presets: up, left, down, right.
    for (const auto& [point, index] :
         {std::pair(QPoint(80, 10), 0), {QPoint(10, 80), 1}, {QPoint(80, 150), 2}, {QPoint(150, 80), 3}}) {
        click(*ring, point);
        EXPECT_EQ(preset, library->GetPreset(index)) << index;
    }
    // The last click has left preset 3 here, so the null pointer can only come from a signal: a
    // double click takes the choice back.
    sendMouse(*ring, QEvent::MouseButtonDblClick, {80, 10});
    EXPECT_EQ(preset, nullptr);
}

TEST_F(QControlPresetsTest, ShowsBothColoursBetweenWhichAWheelStands)
{
    fill(ShowWithSpot::ColorWheel);
    CZFLPreset& white = *library->GetPreset(0);
    white.type = CZFLPreset::TwoColors;
    white.color2 = Qt::red;
    const QImage picture = ring->grab().toImage();
    // The two pixels lie left and right of the vertical through the centre at x = 80, within the
    // field of the upper preset, which is split there.
    EXPECT_EQ(picture.pixelColor(75, 18), white.color);
    EXPECT_EQ(picture.pixelColor(86, 18), white.color2);
}

TEST_F(QControlPresetsTest, SetsTheLevelOnTheInnerRing)
{
    fill(ShowWithSpot::Shutter);
    CZFLPreset* strobe = library->GetPreset(1);
    click(*ring, {80, 150});
    EXPECT_EQ(preset, strobe);
    // The levels of this preset run from 10 to 210, that is 10 + 2 * percent, so 110 is the
    // middle.
    EXPECT_EQ(value, (RangeValue{110, 110}));

    // Above the level the mark jumps to the mouse; far below, the drag is relative: one pixel is one percent.
    ring->selectPreset(strobe, 10 + 2 * 76);
    press(*ring, levelPoint(78));
    EXPECT_NEAR(value.end, 10 + 2 * 78, 4);
    release(*ring, levelPoint(78));
    for (int percent = 10; percent < 95; ++percent) {
        press(*ring, levelPoint(percent));
        // Read after the press, because the press may itself move the mark; what is tested is the
        // slip of 3 pixels.
        const RangeValue pressed = value;
        moveTo(*ring, levelPoint(percent) + QPoint(3, 0));
        EXPECT_EQ(value, pressed) << "a press that slips, at " << percent;
        release(*ring, levelPoint(percent));
    }
    ring->selectPreset(strobe, 10 + 2 * 80);
    // The press at 40 percent is far below the level of 80, so it doesn't jump. 30 pixels down
    // make 80 - 30 = 50 percent, or 10 + 2 * 50 = 110.
    drag(*ring, levelPoint(40), levelPoint(40) + QPoint(0, 30));
    EXPECT_EQ(value, (RangeValue{110, 110}));

    ring->setRangeMode(true);
    click(*ring, levelPoint(75));
    EXPECT_EQ(value.start, 110);
    // 75 percent is 10 + 2 * 75 = 160; the single level of 110 becomes the start of the range.
    EXPECT_NEAR(value.end, 160, 4);
}

TEST_F(QControlPresetsTest, KeepsAPresetOfOneLevelAtThatLevel)
{
    fill(ShowWithSpot::Shutter);
    CZFLPreset* single = library->GetPreset(0);
    single->dmxStart = single->dmxEnd = single->dmxDefault = 5;
    click(*ring, {80, 10});
    EXPECT_EQ(preset, single);
    EXPECT_EQ(value, (RangeValue{5, 5}));
    // The call only has to return: the span of levels is zero, so a share of it can't be had by
    // dividing.
    ring->selectPreset(single, 5);
}

TEST_F(QControlPresetsTest, ObeysMidiWithTheLevel)
{
    fill(ShowWithSpot::Shutter);
    CControlMessage message;
    message.setMidiBytes(0xB0, 1, 127);
    library->GetPreset(1)->shortcut.set(message);
    // The shortcut is in the library now, and the second ring is built with it.
    fill(ShowWithSpot::Shutter);
    emit theApp()->remoteMsgReceived(message);
    EXPECT_EQ(preset, library->GetPreset(1));
    // The highest MIDI value, 127, stands for the top level of 210; the value 0 further down
    // selects nothing.
    EXPECT_EQ(value.end, 210);
    preset = nullptr;
    message.setMidiBytes(0xB0, 1, 0);
    emit theApp()->remoteMsgReceived(message);
    EXPECT_EQ(preset, nullptr);
}

TEST_F(QControlPresetsTest, LearnsWhilePoppedUp)
{
    fill(ShowWithSpot::ColorWheel);
    // The ring belongs to the unique_ptr, so closing must not delete it.
    ring->setAttribute(Qt::WA_DeleteOnClose, false);
    ring->popup({300, 300}, false);
    sendMouse(*ring, QEvent::MouseMove, {10, 80});
    // The context menu may run its own event loop and hold up the test, so its closing is arranged
    // before it opens.
    QTimer::singleShot(0, [] { QApplication::activePopupWidget()->close(); });
    QContextMenuEvent menu(QContextMenuEvent::Mouse, {10, 80}, ring->mapToGlobal({10, 80}));
    QApplication::sendEvent(ring.get(), &menu);
    ring->startLearning({CControlMessage::Midi});
    EXPECT_TRUE(ring->isVisible());
    CControlMessage message;
    message.setMidiBytes(0x90, 60, 127);
    emit theApp()->remoteMsgReceived(message);
    EXPECT_EQ(library->GetPreset(1)->shortcut, message);
    // The first message was taken for learning; the same one again is obeyed.
    emit theApp()->remoteMsgReceived(message);
    EXPECT_EQ(preset, library->GetPreset(1));
}

TEST_F(QControlPresetsTest, ObeysACommandThatTheLibraryHasKept)
{
    fill(ShowWithSpot::Shutter);
    CControlMessage midi;
    midi.setMidiBytes(0x90, 60, 127);
    CControlMessage key;
    key.setKeyboard("a", 0);
    for (const CControlMessage& message : {midi, key}) {
        // Just the key of the command is kept, not the whole message, and the ring has to
        // recognise the message by it.
        library->GetPreset(1)->shortcut.setRemoteKey(message.getKey());
        fill(ShowWithSpot::Shutter);
        preset = nullptr;
        emit theApp()->remoteMsgReceived(message);
        EXPECT_EQ(preset, library->GetPreset(1)) << message.getSource();
    }
    preset = nullptr;
    CControlMessage input;
    // The same character as the key kept last, but from another source, so it must not match.
    input.setInterfaceInput('a');
    emit theApp()->remoteMsgReceived(input);
    EXPECT_EQ(preset, nullptr);
}

// The fader's ring closes while the button may still be held.
TEST_F(QControlPresetsTest, TellsItsChoiceBeforeItCloses)
{
    fill(ShowWithSpot::ColorWheel);
    // The popup deletes itself on closing, so the unique_ptr has to let go of it.
    QControlPresets* popup = ring.release();
    QStringList signalled;
    QObject::connect(popup, &QControlPresets::presetChanged,
                     [&](CZFLChannel*, CZFLPreset* chosen, const RangeValue&) { signalled << chosen->name; });
    QObject::connect(popup, &QControlPopup::closed, [&] { signalled << "closed"; });
    QSignalSpy destroyed(popup, &QObject::destroyed);
    popup->popup(QGuiApplication::primaryScreen()->geometry().center(), true);
    press(*popup, {10, 80});
    EXPECT_TRUE(destroyed.wait(30000));
    EXPECT_EQ(signalled, QStringList({"Red", "closed"}));
}

// --- Palette ---

TEST(QControlColorPaletteTest, DeletesUntilOneIsLeft)
{
    QControlColorPalette palette;
    palette.setColors({Qt::red, Qt::green, Qt::blue});
    QSignalSpy changed(&palette, &QControlColorPalette::colorChanged);
    const auto deleteButton = [&palette] { return palette.findChildren<QPushButton*>()[1]; };
    // The click rebuilds the row, the clicked button included.
    for (int left : {2, 1, 1}) {
        // Buttons waiting for their deletion would still be found as children and shift the index
        // of the delete button.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        QTest::mouseClick(deleteButton(), Qt::LeftButton);
        EXPECT_EQ(palette.colors().size(), left);
    }
    // The third click finds a single colour, keeps it and emits nothing.
    EXPECT_EQ(changed.count(), 2);
}

} // namespace
