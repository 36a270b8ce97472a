/*
 * Follows the movement effects along their control points, on axes from 0 to 65535. Most tests use
 * the default diamond around the middle: left, bottom, right and top corner, in that order. They
 * check where a tick lands on the path and what a new number of points does to the list.
 */
#include "scenebuilder/effects/position/ArcGeometry.h"
#include "scenebuilder/effects/position/Movements.h"

#include <gtest/gtest.h>

namespace {

TEST(Position, CircleRunsClockwiseThroughTheDiamond)
{
    QEffectPosCircle circle;
    circle.setPeriod(ORVTime(100));
    // The circle starts at the last point and reaches the first a quarter later: tick 25 belongs
    // to point 0.
    for (int i = 0; i < 4; ++i)
        EXPECT_LE((circle.point(25 * i) - circle.points().at((i + 3) % 4)).manhattanLength(), 2) << i;
    for (int tick = 0; tick < 100; ++tick)
        EXPECT_NEAR(pointDistance(circle.point(tick), {32767, 32767}), 16384, 3) << tick;
    EXPECT_LT(circle.point(12).x(), 32767);
    EXPECT_LT(circle.point(12).y(), 32767);
}

TEST(Position, CircleNeverJumpsWhateverItsPoints)
{
    const QVector<QPoint> shapes[] = {
        {{10000, 30000}, {50000, 30000}},                                 // a diameter
        {{10000, 10000}, {20000, 20000}, {30000, 30000}},                 // in line
        {{10000, 10000}, {50000, 40000}, {50000, 10000}, {10000, 40000}}, // a figure of eight
        {{0, 0}, {0, 0}, {0, 0}},
    };
    for (const QVector<QPoint>& shape : shapes) {
        QEffectPosCircle circle;
        circle.setPeriod(ORVTime(1200));
        // The number comes first, because setting it adds or drops points and would alter a shape
        // already put in.
        circle.setParameter(QEffectPosition::NumberOfPoints, shape.size());
        circle.points() = shape;
        for (int tick = 0; tick < 1200; ++tick)
            ASSERT_LT(pointDistance(circle.point(tick), circle.point(tick + 1)), 1000) << shape.size() << " " << tick;
        circle.setPeriod(ORVTime(1));
        EXPECT_GE(circle.point(0).x(), 0) << "fewer ticks than points";
    }
}

TEST(Position, LineGoesThereAndBack)
{
    QEffectPosLine line;
    line.setPeriod(2);
    EXPECT_EQ(line.point(25), QPoint(49151, 32767));
    // Two seconds are 50 ticks, so tick 25 is the far end and tick 50 the start again.
    EXPECT_EQ(line.point(50), QPoint(16383, 32767));
}

TEST(Position, NewPointsHalveTheClosingEdge)
{
    QEffectPosPolygon polygon;
    polygon.setPeriod(ORVTime(8));
    // Four edges take two ticks each, so tick 7 is halfway from the top corner back to the left
    // one.
    EXPECT_EQ(polygon.point(7), QPoint(24575, 24575));
    polygon.setParameter(QEffectPosition::NumberOfPoints, 5);
    EXPECT_EQ(polygon.points().last(), QPoint(24575, 24575));
    // Points are dropped from the end, which leaves the right corner as the last.
    polygon.setParameter(QEffectPosition::NumberOfPoints, 3);
    EXPECT_EQ(polygon.points().last(), QPoint(49151, 32767));
}

TEST(Position, RandomKeepsItsPoints)
{
    QEffectPosRandom random;
    random.setPeriod(ORVTime(8));
    const QVector<QPoint> points = random.points();
    random.setParameter(QEffectPosition::NumberOfPoints, 2);
    random.setParameter(QEffectPosition::NumberOfPoints, 4);
    // Four points in eight ticks are held for two each: tick 5 shows point 2. Shrinking to two
    // points and growing again must bring back the same four.
    for (int tick = 0; tick < 8; ++tick)
        EXPECT_EQ(random.point(tick), points.at(tick / 2));
}

} // namespace
