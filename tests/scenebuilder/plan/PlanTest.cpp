/*
 * Drives the scene builder's plan by mouse, menu actions and keys, and checks what reaches the
 * show: positions, selection order, groups, effect boxes and beam pictures. The two Arrangements
 * tests call the layout functions directly; the others go through the fixture, where open must
 * come first because the helpers name fixtures by their index in its list. Later steps of a test
 * build on the selection and positions that earlier ones left, so their order counts.
 */
#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"
#include "scenebuilder/plan/Arrangements.h"
#include "tests/scenebuilder/BuilderTest.h"

#include <QContextMenuEvent>
#include <QTest>
#include <QTimer>

namespace {

using Plan = BuilderTest;
using Indexes = std::vector<int>;

TEST(Arrangements, RowsStartBelowTheTallestOfTheRowBefore)
{
    // Five items make two columns with gaps of 2. The second item starts at 10 + 58 + 2 = 70, the
    // second row at 20 + 90 + 2 = 112 because of the item that is 90 high, the third at 112 + 58 +
    // 2 = 172.
    EXPECT_EQ(arrangeInMatrix({{58, 58}, {100, 90}, {58, 58}, {58, 58}, {58, 58}}, squareColumns(5), {10, 20}),
              (QVector<QPointF>{{10, 20}, {70, 20}, {10, 112}, {70, 112}, {10, 172}}));
}

TEST(Arrangements, ACircleStartsAtTheTopAndRunsClockwise)
{
    const QVector<QPointF> places = arrangeInCircle(QVector<QSizeF>(4, {58, 58}), {0, 0});
    EXPECT_EQ(places[0].toPoint(), QPoint(0, -52));
    EXPECT_EQ(places[1].toPoint(), QPoint(52, 0));
}

TEST_F(Plan, NewFixturesAreLaidOutWithoutOverlappingAndSelected)
{
    open({kBar, kPar, kPar, kPar}, false);
    const QPoint corner = fixture(0).GetPosition();
    EXPECT_EQ(fixture(0).GetBeam(3)->GetPosition(), QPointF(156, 0));
    EXPECT_EQ(fixture(1).GetPosition() - corner, QPoint(216, 0));
    EXPECT_EQ(fixture(3).GetPosition() - corner, QPoint(60, 60));
    // The bar counts once for each of its four beams.
    EXPECT_EQ(selected(), (Indexes{0, 0, 0, 0, 1, 2, 3}));
    EXPECT_FALSE(window.modified) << "by looking at the plan";
    EXPECT_TRUE(view().viewport()->rect().contains(view().mapFromScene(plan().usedRect()).boundingRect()));
}

TEST_F(Plan, TheMouseSelectsInOrder)
{
    open({kPar, kPar, kPar, kPar});
    EXPECT_FALSE(window.modified);
    dragOnPlan({centreOf(2)});
    for (const int index : {0, 3, 0})
        dragOnPlan({centreOf(index)}, Qt::LeftButton, Qt::ControlModifier);
    EXPECT_EQ(selected(), (Indexes{2, 0, 3})) << "and none twice";
    trigger("Invert index");
    EXPECT_EQ(selected(), (Indexes{3, 0, 2}));

    const QPointF above(0, -40);
    // The drag starts beside a fixture, since one that starts on a fixture would move it. The
    // rectangle lists 1 before 2 although it began near 2, while Drag Over below keeps the order
    // of the path.
    dragOnPlan({centreOf(2) + above, centreOf(1)});
    EXPECT_EQ(selected(), (Indexes{1, 2}));
    trigger("Drag Over");
    dragOnPlan({centreOf(3) + above, centreOf(3), centreOf(0), centreOf(1)});
    EXPECT_EQ(selected(), (Indexes{3, 0, 1}));
    trigger("Lasso");
    // The path draws three sides and leaves the last one open. Two of them run through the
    // centres, so a fixture counts when only part of it is inside.
    dragOnPlan({centreOf(0) + above, centreOf(0) - above, centreOf(1) - above, centreOf(1) + above});
    EXPECT_EQ(selected(), (Indexes{0, 1}));
}

TEST_F(Plan, CommandsSelectWithinTheCategory)
{
    open({kPar, kSpot, kPar, kPar});
    trigger("Select odd fixtures");
    EXPECT_EQ(selected(), (Indexes{0, 2}));
    categories().setCurrentIndex(2);
    EXPECT_EQ(selected(), (Indexes{1}));
    categories().setCurrentIndex(1);
    // Odd counts from one and within the category: the pars are 0, 2 and 3, so the first and third
    // are 0 and 3. Inverting then gives 2, without the spot.
    trigger("Select odd fixtures");
    EXPECT_EQ(selected(), (Indexes{0, 3}));
    trigger("Invert the selection of the fixtures");
    EXPECT_EQ(selected(), (Indexes{2}));
}

TEST_F(Plan, DraggingStoresEvenPositionsWhileMovingIsEnabled)
{
    open({kPar, kPar});
    const QPoint place = fixture(0).GetPosition();
    dragOnPlan({centreOf(0), centreOf(0) + QPointF(-3, 3)});
    EXPECT_EQ(fixture(0).GetPosition(), place) << "a click only selects";
    EXPECT_FALSE(window.modified);
    dragOnPlan({centreOf(0), centreOf(0) + QPointF(-31, 43)});
    const QPoint dropped = fixture(0).GetPosition();
    // The fixture starts near (100, 100), so it is due at (100 - 31, 100 + 43), give or take the
    // snapping.
    EXPECT_LE((dropped - QPoint(69, 143)).manhattanLength(), 4);
    EXPECT_EQ(dropped, snapToGrid(dropped));
    EXPECT_TRUE(window.modified);
    builder->setLiveMode(true);
    dragOnPlan({centreOf(0), centreOf(0) + QPointF(30, 0)});
    EXPECT_EQ(fixture(0).GetPosition(), dropped);
}

TEST_F(Plan, EscapeTakesADragBack)
{
    open({kPar});
    // The last argument runs while the button is still down, so the release that follows must not
    // store the position either.
    const auto dragAndEscape = [this](const QPointF& from) {
        dragOnPlan({from, from + QPointF(31, 33)}, Qt::LeftButton, {},
                   [this] { QTest::keyClick(&view(), Qt::Key_Escape); });
    };
    const QPoint place = fixture(0).GetPosition();
    dragAndEscape(centreOf(0));
    EXPECT_EQ(fixture(0).GetPosition(), place);

    view().setScale(1);
    const QRectF area(-100, -100, 100, 100);
    addMatrix("Plasma", area);
    // The centre moves the box and a point 3 from the corner resizes it; Escape has to undo both.
    for (const QPointF& inside : {area.center(), area.topLeft() + QPointF(3, 3)}) {
        dragAndEscape(inside);
        EXPECT_EQ(plan().boxes().first()->sceneArea(), area);
    }
}

TEST_F(Plan, ASecondButtonOpensNoMenuDuringADrag)
{
    open({kPar});
    bool isOpen = false;
    // The timer is set first because a menu may run its own event loop and return only once it is
    // closed. If no menu opens, processEvents lets the timer run out here, so that it can't close
    // a later one.
    const auto rightClick = [&] {
        QTimer::singleShot(0, view().viewport(), [&] {
            if (QWidget* menu = QApplication::activePopupWidget()) isOpen = menu->close();
        });
        QContextMenuEvent event(QContextMenuEvent::Mouse, {}, {});
        QCoreApplication::sendEvent(view().viewport(), &event);
        QCoreApplication::processEvents();
    };
    rightClick();
    EXPECT_TRUE(std::exchange(isOpen, false));
    dragOnPlan({centreOf(0), centreOf(0)}, Qt::LeftButton, {}, rightClick);
    EXPECT_FALSE(isOpen);

    const QRectF area(-100, -100, 100, 100);
    addMatrix("Plasma", area);
    dragOnPlan({area.center()}, Qt::RightButton, {}, rightClick);
    EXPECT_TRUE(isOpen) << "on the box of an effect";
}

// A window that has opened meanwhile takes the release, such as the pad of a fixture's key.
TEST_F(Plan, AMovementWithoutAButtonEndsADrag)
{
    open({kPar});
    view().setScale(1);
    const auto dragAndLose = [this](const QPointF& from) {
        dragOnPlan({from, from + QPointF(48, 48)}, Qt::LeftButton, {}, [&] { hover(from + QPointF(200, 200)); });
    };
    const QPoint place = fixture(0).GetPosition();
    dragAndLose(centreOf(0));
    EXPECT_EQ(fixture(0).GetPosition(), snapToGrid(place + QPoint(48, 48)));

    const QRectF area(-250, -250, 200, 200);
    addMatrix("Plasma", area);
    dragAndLose(area.center());
    EXPECT_EQ(plan().boxes().first()->sceneArea(), area.translated(48, 48));
    // The box now starts at -202 and ends at -2. The press is at -199, and the corner goes to
    // where the pointer is released, -199 + 48 = -151, which leaves 149 and not 200 - 48 = 152.
    dragAndLose(area.topLeft() + QPointF(51, 51));
    EXPECT_EQ(plan().boxes().first()->size(), QSizeF(149, 149)) << "by a corner";
}

TEST_F(Plan, LinesFollowTheSelectionOrder)
{
    open({kPar, kPar, kPar});
    EXPECT_FALSE(action("Move in V line").isEnabled());
    trigger("Select all fixtures");
    // In the order 2, 1, 0 the line starts with fixture 2 at 96 and steps by 60, so fixture 0 gets
    // 96 + 2 * 60 = 216.
    trigger("Invert index");
    trigger("Move in V line");
    settle();
    EXPECT_EQ(fixture(2).GetPosition(), QPoint(96, 96));
    EXPECT_EQ(fixture(0).GetPosition(), QPoint(96, 216));
}

TEST_F(Plan, RotatingTurnsABarAboutItsCentre)
{
    open({kBar}, false);
    const QPointF centre = plan().usedRect().center();
    trigger("Rotate fixture(s)");
    trigger("Rotate fixture(s)");
    EXPECT_EQ(fixture(0).GetBeam(3)->GetPosition(), QPointF(0, 156));
    EXPECT_EQ(plan().usedRect().center().toPoint(), centre.toPoint());
}

TEST_F(Plan, GroupsKeepTheirOrderAndMarkTheShowModified)
{
    open({kPar, kPar, kPar});
    trigger("New group");
    EXPECT_FALSE(window.modified);
    trigger("Select odd fixtures");
    trigger("Invert index");
    // Ten commands leave nine groups: the last has index 8, and index 9 stays empty.
    for (int i = 0; i < 10; ++i)
        trigger("New group");
    EXPECT_TRUE(window.modified);
    EXPECT_EQ(show().GetFixtureGroup(8)->GetName(), "Group9");
    EXPECT_EQ(show().GetFixtureGroup(9), nullptr);
    trigger("Delete Groups");
    EXPECT_EQ(show().GetFixtureGroup(8), nullptr);

    // Another selection comes first, so that the button has to replace it with the stored order.
    trigger("Select all fixtures");
    for (QToolButton* button : builder->findChildren<QToolButton*>())
        if (button->text() == "Group 2") button->click();
    EXPECT_EQ(selected(), (Indexes{2, 0}));
}

TEST_F(Plan, ABoxIsResizedWithinLimitsAndZoomsWithThePlan)
{
    open({kPar});
    view().setScale(1);
    addMatrix("Plasma", {-100, -100, 100, 100});
    QViewItemBox& box = *plan().boxes().first();
    dragOnPlan({{-50, -50}, {-47, -48}});
    dragOnPlan({{-97, -97}, {-96, -95}});
    EXPECT_EQ(box.sceneArea(), QRectF(-100, -100, 100, 100)) << "a press that trembles only selects";
    dragOnPlan({{-97, -97}, {-120, -110}});
    EXPECT_EQ(box.sceneArea(), QRectF(-120, -110, 120, 110));
    // The corner is pulled past the opposite one, but the box stops at 50 by 50 and keeps its top
    // left at (-120, -110). The next drag takes it by its new centre and moves it by 10.
    dragOnPlan({{-3, -3}, {-200, -200}});
    dragOnPlan({{-95, -85}, {-85, -85}});
    EXPECT_EQ(box.sceneArea(), QRectF(-110, -110, 50, 50));

    box.setPos(centreOf(0) - QPointF(47, 47));
    hover(centreOf(0));
    EXPECT_GT(box.zValue(), 0) << "a handle under a fixture can be reached";

    for (int i = 0; i < 2; ++i) {
        trigger("Zoom plus");
        settle();
    }
    EXPECT_EQ(view().scale(), 1.25);
    EXPECT_EQ(box.effect()->ratio(), QSizeF(62.5, 62.5));
}

TEST_F(Plan, BeamsShowTheLiveValues)
{
    enum { ColorWheel = 5, Gobo = 6, Rotation = 7, Iris = 10, Shutter = 13 };
    open({kSpot, kPar});
    // Each call advances the window by a tick, so two calls compare two successive pictures.
    const auto picture = [this](int index) -> const BeamPicture& {
        window.tick();
        return plan().beamItems(QViewScene2D::Order::Address).at(index)->picture();
    };
    fixture(1).SetAllLevels(127);
    EXPECT_EQ(picture(1).color(), QColor(127, 127, 127));

    EXPECT_EQ(picture(0).color(), QColor(Qt::black));
    fixture(0).OpenBeam(0);
    beam(0).SetDimmer(128);
    EXPECT_EQ(picture(0).color(), QColor(127, 127, 127));

    fixture(0).SetDmxValue(ColorWheel, 190);
    EXPECT_EQ(picture(0).color(), QColor(127, 127, 127)) << "a wheel that turns lets the light through";

    fixture(0).SetDmxValue(Gobo, 20);
    const QImage still = picture(0).image();
    // Copies of a QImage share their key until one is changed, so an equal key means that the
    // picture was not drawn again.
    EXPECT_EQ(picture(0).image().cacheKey(), still.cacheKey()) << "nothing has changed";
    fixture(0).SetDmxValue(Rotation, 150);
    const QImage turning = picture(0).image();
    EXPECT_NE(picture(0).image(), turning);
    fixture(0).SetDmxValue(Iris, 128);
    EXPECT_EQ(qAlpha(picture(0).image().pixel(22, 2)), 0);

    fixture(0).SetDmxValue(Shutter, 239);
    int dark = 0;
    for (int tick = 0; tick < 50; ++tick)
        dark += picture(0).color() == Qt::black;
    EXPECT_GT(dark, 0);
}

} // namespace
