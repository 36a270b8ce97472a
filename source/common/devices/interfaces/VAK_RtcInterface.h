#pragma once

#include "devices/interfaces/VAK_Interface.h"
#include "devices/interfaces/VAK_RtcDateTime.h"
#include "runtime/values/VAK_Variant.h"

#include <cstdint>
#include <string>
#include <vector>

// The clock of a device (interface id 8), with what the device needs to run time triggers at sunrise and sunset: its
// time zone in minutes east of Greenwich, its place in degrees (north and east positive), and the two days between
// which daylight-saving time applies. The computations behind them are offered here too.
class VAK_RtcInterface : public VAK_Interface
{
public:
    static constexpr int InterfaceId = VAK_RtcInterfaceId;

    VAK_RtcInterface();

    std::string getInterfaceName() const override;

    virtual bool getDateTime(VAK_RtcDateTime& dateTime) = 0;
    virtual bool setDateTime(const VAK_RtcDateTime& dateTime) = 0;

    virtual bool isSunriseSunsetSupported() = 0;
    virtual bool getSunriseSunsetParam(int& timeZone, double& latitude, double& longitude) = 0;
    virtual bool setSunriseSunsetParam(int timeZone, double latitude, double longitude) = 0;
    virtual bool getDaylightSavingDates(std::uint8_t& summerDay, std::uint8_t& summerMonth, std::uint8_t& winterDay,
                                        std::uint8_t& winterMonth) = 0;
    virtual bool setDaylightSavingDates(std::uint8_t summerDay, std::uint8_t summerMonth, std::uint8_t winterDay,
                                        std::uint8_t winterMonth) = 0;

    // The time zone, with the hour of daylight-saving time when it applies. It never does where summer begins late in
    // the year: the devices don't know it either.
    int getUtcOffsetMinutes(const VAK_RtcDateTime& date);

    // Local times at the device's place, to the minute. VAK_OutOfBounds when its place is not a number.
    bool getSunriseSunset(const VAK_RtcDateTime& date, VAK_RtcDateTime& sunrise, VAK_RtcDateTime& sunset);
    // Of the offset only whole hours count. Where the sun doesn't set or rise that day, both times are those of noon or
    // midnight.
    static void computeSunriseSunset(const VAK_RtcDateTime& date, int utcOffsetMinutes, double latitude,
                                     double longitude, VAK_RtcDateTime& sunrise, VAK_RtcDateTime& sunset);

    // "(GMT+1:00) European Central Time" with the minutes as value, one for each row of the time zone table.
    static std::vector<VAK_NamedVariant> getTimeZoneChoices();
    // The first row with this offset, or -1.
    static int findTimeZoneIndex(int minutes);

    // Seconds since 1970, the date taken as the computer's local time.
    static std::int64_t toUnixTime(const VAK_RtcDateTime& date);

    // Steps of the computation. Days are counted from noon of the first day of 2000; angles are in radians unless said.
    static double dayNumber(int year, int month, int day, float hour);
    static double normalizeAngle(double angle); // to 0 ..< 2 pi
    static double sunEclipticLongitude(double dayNumber, double& meanLongitude);
    // Half of the time that the sun is above the horizon, or above civil twilight. The latitude is in degrees.
    static double sunriseHourAngle(double latitude, double declination);
    static double civilTwilightHourAngle(double latitude, double declination);
};
