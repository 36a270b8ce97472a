/*
 * Tests the clock settings of a KOR device and the sun times calculated from them. The fixture's
 * clock adds its items when the device builds its settings; time zone, place and daylight saving
 * dates are stored there and read back by getUtcOffsetMinutes() and getSunriseSunset(). The last
 * tests call the static calculation and the time zone list directly, without a device.
 */
#include "devices/kor/VAK_KorRtc.h"

#include "runtime/VAK_Error.h"
#include "tests/devices/kor/SimulatedKorDevice.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

class Clock : public VAK_KorRtc
{
public:
    explicit Clock(VAK_KorDevice* device) : VAK_Object("Clock"), VAK_KorRtc(device) {}
    bool getDateTime(VAK_RtcDateTime&) override { return false; }
    bool setDateTime(const VAK_RtcDateTime&) override { return false; }
};

class VAK_KorRtcTest : public testing::Test
{
protected:
    void SetUp() override
    {
        // Set before opening, so that the clock's items are there whenever the settings are first
        // built.
        device.onBuildSettings = [this] { clock.addRtcSettingItems(&device); };
        ASSERT_TRUE(device.open(true));
    }

    SimulatedKorDevice device;
    Clock clock{&device};
};

// Minutes since midnight, without date or seconds: 5:48 gives 348.
int minutesOf(const VAK_RtcDateTime& time)
{
    return time.hour * 60 + time.minute;
}

TEST_F(VAK_KorRtcTest, SunriseAndSunsetOfParisInSummer)
{
    ASSERT_TRUE(clock.setSunriseSunsetParam(60, 48.85, 2.35));
    ASSERT_TRUE(clock.setDaylightSavingDates(31, 3, 27, 10));
    VAK_RtcDateTime sunrise;
    VAK_RtcDateTime sunset;
    ASSERT_TRUE(clock.getSunriseSunset(VAK_RtcDateTime(21, 6, 2015, 12, 0, 30), sunrise, sunset));
    // The summer offset is 60 + 60 minutes. Sunrise at 5:48 and sunset at 21:56 lie evenly around
    // 13:52, the solar noon of longitude 2.35 on a clock two hours ahead of UTC. The 30 seconds of
    // the input do not reach the results.
    EXPECT_EQ(sunrise, VAK_RtcDateTime(21, 6, 2015, 5, 48, 0));
    EXPECT_EQ(sunset, VAK_RtcDateTime(21, 6, 2015, 21, 56, 0));
}

TEST_F(VAK_KorRtcTest, APlaceThatWasNeverSetHasNoSunrise)
{
    // The setter stores NAN without complaint; it is the calculation that refuses it.
    ASSERT_TRUE(clock.setSunriseSunsetParam(60, NAN, NAN));
    VAK_RtcDateTime sunrise;
    VAK_RtcDateTime sunset;
    EXPECT_FALSE(clock.getSunriseSunset(VAK_RtcDateTime(21, 6, 2015, 12, 0, 30), sunrise, sunset));
    EXPECT_EQ(lastError(), VAK_OutOfBounds);
}

TEST_F(VAK_KorRtcTest, DaylightSavingTimeLiesBetweenItsDays)
{
    ASSERT_TRUE(clock.setSunriseSunsetParam(60, 0, 0));
    ASSERT_TRUE(clock.setDaylightSavingDates(31, 3, 27, 10));
    // The change falls at 2:00 on both days. On the first day 2:00:00 itself still has the plain
    // offset and one second later has 120, while on the last day 2:00:00 is already back at 60.
    EXPECT_EQ(clock.getUtcOffsetMinutes({31, 3, 2020, 2, 0, 0}), 60);
    EXPECT_EQ(clock.getUtcOffsetMinutes({31, 3, 2020, 2, 0, 1}), 120);
    EXPECT_EQ(clock.getUtcOffsetMinutes({15, 7, 2020, 0, 0, 0}), 120);
    EXPECT_EQ(clock.getUtcOffsetMinutes({27, 10, 2020, 2, 0, 0}), 60);
    // With the first day later in the year than the last, 15 January gets the plain offset.
    ASSERT_TRUE(clock.setDaylightSavingDates(1, 10, 1, 4));
    EXPECT_EQ(clock.getUtcOffsetMinutes({15, 1, 2020, 0, 0, 0}), 60);
}

TEST_F(VAK_KorRtcTest, RefusesADeviceWithoutTheSettings)
{
    device.onBuildSettings = [] {};
    // Opening may have built the items already; removing them makes the next access run the
    // builder that adds nothing.
    device.removeAllSettingItems();
    int timeZone = 7;
    double latitude = 0;
    double longitude = 0;
    EXPECT_FALSE(clock.getSunriseSunsetParam(timeZone, latitude, longitude));
    EXPECT_EQ(lastError(), VAK_NotSupported);
    EXPECT_FALSE(clock.setDaylightSavingDates(1, 1, 1, 1));
    // This function has no way to report failure, so without settings the offset is simply 0.
    EXPECT_EQ(clock.getUtcOffsetMinutes({15, 7, 2020, 0, 0, 0}), 0);
}

// A wrong time zone or place, and the polar day and night, must still give times of a day.
TEST(VAK_RtcInterface, SunTimesStayWithinTheDay)
{
    for (int month = 1; month <= 12; ++month)
        for (int offset = -720; offset <= 720; offset += 360)
            for (double latitude : {-80.0, 0.0, 48.0, 80.0})
                for (double longitude : {-180.0, 2.0, 180.0}) {
                    VAK_RtcDateTime sunrise;
                    VAK_RtcDateTime sunset;
                    VAK_RtcInterface::computeSunriseSunset({22, month, 2020, 0, 0, 0}, offset, latitude, longitude,
                                                           sunrise, sunset);
                    for (const VAK_RtcDateTime& time : {sunrise, sunset}) {
                        // Some combinations leave the day before wrapping: at longitude -180 solar
                        // noon is about 24:00 UTC, which an offset of 720 turns into 36:00. At
                        // latitude 80 in June the sun does not set at all, so no ordinary solution
                        // exists.
                        ASSERT_TRUE(time.hour >= 0 && time.hour < 24 && time.minute >= 0 && time.minute < 60);
                    }
                }
}

TEST(VAK_RtcInterface, HalfHoursOfTheTimeZoneDoNotMoveTheSun)
{
    VAK_RtcDateTime whole;
    VAK_RtcDateTime half;
    VAK_RtcDateTime sunset;
    VAK_RtcInterface::computeSunriseSunset({1, 3, 2020, 0, 0, 0}, 300, 28.6, 77.2, whole, sunset);
    VAK_RtcInterface::computeSunriseSunset({1, 3, 2020, 0, 0, 0}, 330, 28.6, 77.2, half, sunset);
    EXPECT_EQ(minutesOf(whole), minutesOf(half));
}

TEST(VAK_RtcInterface, TimeZonesAreChoicesWithMinutes)
{
    const std::vector<VAK_NamedVariant> choices = VAK_RtcInterface::getTimeZoneChoices();
    // An assertion that stops the test, because the next lines index into the list.
    ASSERT_EQ(choices.size(), 32u);
    EXPECT_EQ(choices[2].getName(), "(GMT+1:00) European Central Time");
    EXPECT_EQ(choices[2].toInt(), 60);
}

} // namespace
