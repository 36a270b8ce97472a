/*
 * Looks up names by number, including numbers without an entry, which must give a fallback text,
 * an empty text or -1. It also checks the built-in pictures against their own file headers.
 */
#include "runtime/VAK_Tables.h"

#include <gtest/gtest.h>

namespace {

TEST(VAK_Tables, LookUpsStayInsideTheirTables)
{
    EXPECT_EQ(VAK_Tables::productTypeName(VAK_Tables::Bront3ABootloader), "BRONT3_BL");
    EXPECT_EQ(VAK_Tables::productTypeName(VAK_Tables::ArtNetDevice), "ART NET DEVICE");
    EXPECT_EQ(VAK_Tables::productTypeName(VAK_Tables::Mokki1A), "MOKKI1A");
    EXPECT_EQ(VAK_Tables::productTypeName(46), "Unkown");
    EXPECT_EQ(VAK_Tables::ethernetModelName(5), "Unkown Device");
    EXPECT_EQ(VAK_Tables::artNetPortKind(6), "");
    EXPECT_EQ(VAK_Tables::artNetNodeKind(-1), "");
    EXPECT_EQ(VAK_Tables::findTimeZone(180), 5);
    EXPECT_EQ(VAK_Tables::findTimeZone(-420), 22);
    EXPECT_EQ(VAK_Tables::findTimeZone(45), -1);
}

TEST(VAK_Tables, DayMonthTexts)
{
    // The number is the month times 100 plus the day: 1231 is month 12, day 31. Month 0 stands for
    // every month, 338 gives day 38, which reads as a weekday, and 1339 has no names and falls
    // back to its numbers.
    EXPECT_EQ(VAK_Tables::dayMonthText(0), "EveryMonth ");
    EXPECT_EQ(VAK_Tables::dayMonthText(15), "EveryMonth Day15");
    EXPECT_EQ(VAK_Tables::dayMonthText(1231), "December Day31");
    EXPECT_EQ(VAK_Tables::dayMonthText(338), "March Saturday");
    EXPECT_EQ(VAK_Tables::dayMonthText(1339), "Month13 Day39");
}

// The devices know the files by name and take them as they are.
TEST(VAK_Tables, KeypadPicturesAreWholeBmpFiles)
{
    ASSERT_EQ(VAK_Tables::keypadPictures().size(), 12u);
    for (const VAK_Tables::KeypadPicture& picture : VAK_Tables::keypadPictures()) {
        // Stops the test before the header bytes below are read from a picture that is too short.
        ASSERT_GT(picture.size, 138) << picture.fileName;
        EXPECT_EQ(picture.data[0], 'B');
        // A BMP header holds the file size from byte 2, low byte first, and the start of the
        // pixels at byte 10.
        EXPECT_EQ(picture.data[2] + picture.data[3] * 256, picture.size) << picture.fileName;
        EXPECT_EQ(picture.data[10], 138);
    }
}

} // namespace
