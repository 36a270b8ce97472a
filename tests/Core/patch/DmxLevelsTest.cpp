/*
 * Checks channel addresses, level stores and ramps against worked values. An address is a channel
 * from 1 to 512 and a universe from 1, and adding to it carries into the next universe. Runs of
 * levels written to CDmxUniverses and CDmxOutBuffers follow the same arithmetic, also where a run
 * leaves the last universe.
 */
#include "Core/patch/DmxLevels.h"
#include "Core/patch/CDmxOutBuffers.h"
#include "Core/patch/CDmxUniverses.h"

#include <gtest/gtest.h>

TEST(CDmxAddrTest, carriesIntoTheNextUniverse)
{
    // Counted in one row, {512, 2} is channel 1024; 513 more make 1537, which is channel 1 of
    // universe 4.
    const struct
    {
        CDmxAddr from;
        int channels;
        CDmxAddr to;
    } cases[] = {
        {{1, 1}, 0, {1, 1}},         {{510, 1}, 2, {512, 1}},      {{510, 1}, 4, {2, 2}},      {{512, 1}, 1, {1, 2}},
        {{512, 2}, 1 + 512, {1, 4}}, {CDmxAddr(512), 0, {512, 1}}, {CDmxAddr(513), 0, {1, 2}},
    };
    for (const auto& each : cases)
        EXPECT_EQ((each.from + each.channels).ToString(), each.to.ToString()) << each.from.ToString().toStdString();
    EXPECT_TRUE(CDmxAddr(512, 1) < CDmxAddr(1, 2));
    // The channels alone count here: 7 - 5 is 2, whatever the universes are.
    EXPECT_EQ(CDmxAddr(5, 1).Distance(CDmxAddr(7, 3)), 2);
}

TEST(CDmxUniversesTest, runsPassIntoTheNextUniverseAndEndWithTheLast)
{
    const uchar written[] = {1, 2, 3, 4};
    uchar read[4] = {};
    CDmxUniverses levels;
    levels.SetValues({511, 1}, written, 4);
    // GetUniverse and its array count from 0, so this is channel 2 of the second universe, where
    // the fourth level lands.
    EXPECT_EQ(levels.GetUniverse(1)[1], 4);
    // Channels 511 and 512 take 1 and 2; the levels 3 and 4 have no place behind universe 10 and
    // are dropped.
    levels.SetValues({511, 10}, written, 4);
    levels.GetValues({511, 10}, read, 4);
    EXPECT_EQ(std::vector<uchar>(read, read + 4), (std::vector<uchar>{1, 2, 0, 0}));
    EXPECT_EQ(levels.GetUniverse(10), nullptr);

    CDmxOutBuffers frame;
    frame.SetValues({511, 1}, written, 4);
    EXPECT_EQ(frame.GetValue({512, 1}), 2);
    EXPECT_EQ(frame.GetValue({1, 2}), 3);
    frame.SetValues({511, 10}, written, 4);
    EXPECT_EQ(frame.GetValue({1, 11}), 0);
}

TEST(CDmxUniversesTest, aCopyHoldsTenUniverses)
{
    CDmxUniverses levels;
    levels.Resize(12);
    levels.Resize(3);
    // The smaller size takes nothing away.
    EXPECT_EQ(levels.GetCount(), 12);
    levels.SetValue({7, 10}, 70);
    const CDmxUniverses copy(levels);
    EXPECT_EQ(copy.GetCount(), 10);
    EXPECT_EQ(copy.GetValue({7, 10}), 70);
    // A tolerance of 255 lets any two levels pass, so the counts, 10 against 12, have to make the
    // difference.
    EXPECT_FALSE(copy.IsSimilar(levels, 255));
}

TEST(CDmxUniversesTest, comparesWithinTheTolerance)
{
    CDmxUniverses a;
    CDmxUniverses b;
    a.SetValue({3, 4}, 100);
    b.SetValue({3, 4}, 103);
    EXPECT_TRUE(a.IsSimilar(b, 3));
    EXPECT_FALSE(a.IsSimilar(b, 2));
    EXPECT_FALSE(a.IsSimilar(b, 0));
}

TEST(generateRampTest, shapes)
{
    // Values are cut, not rounded: half of 255 gives 127. Shapes 2 and 3 turn in the middle, so a
    // single value of shape 2 is its peak. A shape without a meaning still fills its count, with
    // zeros.
    const struct
    {
        ushort start, end;
        int count;
        int shape;
        QVector<short> expected;
    } cases[] = {
        {0, 255, 4, 0, {0, 85, 170, 255}},
        {0, 255, 4, 1, {255, 170, 85, 0}},
        {0, 255, 5, 2, {0, 127, 255, 127, 0}},
        {0, 255, 5, 3, {255, 127, 0, 127, 255}},
        {10, 20, 1, 0, {10}},
        {10, 20, 1, 2, {20}},
        {40, 40, 3, 2, {40, 40, 40}},
        {0, 100, 3, 7, {0, 0, 0}},
        {0, 100, 0, 0, {}},
    };
    for (const auto& each : cases)
        EXPECT_EQ(generateRamp(each.start, each.end, each.count, RampShape(each.shape)), each.expected)
            << each.start << " to " << each.end << ", shape " << each.shape;
}
