#include "Core/show/ORVTime.h"

#include <gtest/gtest.h>

namespace {

constexpr int kLongest = 2621400;

TEST(ORVTime, WritesItselfInHundredths)
{
    EXPECT_EQ(ORVTime(65535).toString(), "43m41s40");
    EXPECT_EQ(ORVTime(0, 5, 40).toString(), "00m05s04");
    EXPECT_EQ(ORVTime(0, 5, 40).toShortString(), "00m05s40");
    EXPECT_EQ(ORVTime(QTime(1, 2, 3, 450)).toString(), "1h02m03s45");
}

TEST(ORVTime, StaysBetweenZeroAndTheLongestDuration)
{
    const struct
    {
        ORVTime result;
        int expected;
    } cases[] = {{ORVTime(0, 0, 500).addMSecs(-1000), 0},
                 {ORVTime(43, 41, 0).addMSecs(1000), kLongest},
                 {ORVTime(43, 41, 0).addSecs(-1), kLongest - 1400},
                 {ORVTime(10).addTicks(-11), 0},
                 {ORVTime(65535).addTicks(1), kLongest}};
    for (const auto& [result, expected] : cases) {
        EXPECT_EQ(result.toMSecs(), expected);
        EXPECT_EQ(result.msecsSinceStartOfDay(), expected);
    }

    ORVTime edited;
    edited.setTime(QTime(0, 50));
    EXPECT_EQ(edited, ORVTime(65535));
    EXPECT_EQ(edited.toMSecs(), kLongest);
}

TEST(ORVTime, DividesByAnotherDuration)
{
    EXPECT_EQ(ORVTime(0, 2, 500) / ORVTime(0, 1, 0), 2);
    ORVTime rest(0, 2, 500);
    rest %= ORVTime();
    EXPECT_EQ(rest.toMSecs(), 2500);
    rest %= ORVTime(0, 1, 0);
    EXPECT_EQ(rest.toMSecs(), 500);
    EXPECT_EQ(rest, QTime(0, 0, 0, 500));
}

} // namespace
