#include "devices/interfaces/VAK_RtcInterface.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

#include <algorithm>
#include <cmath>
#include <ctime>

namespace {

// The devices compute with this value; the same minute comes out on both sides.
constexpr double kPi = 3.1415926;
constexpr double kFullCircle = 2 * kPi;
constexpr double kDegree = kPi / 180;

constexpr double kSunriseAltitude = 0.8316666666666667; // degrees below the horizon
constexpr double kCivilTwilightAltitude = 6;

// Half of the time, as an angle, that the sun is higher than `altitude` degrees below the horizon.
double halfDayArc(double latitude, double declination, double altitude)
{
    const double depression = (latitude < 0 ? -altitude : altitude) * kDegree;
    const double height = std::tan(depression + declination) * std::tan(latitude * kDegree);
    // Beyond either end the sun doesn't set, or doesn't rise.
    return std::asin(height > 0.99999 ? 1 : std::max(height, -1.0)) + kPi / 2;
}

VAK_RtcDateTime atHours(const VAK_RtcDateTime& date, double hours)
{
    constexpr double day = 24;
    hours = std::fmod(hours, day);
    if (hours < 0) hours += day;
    const int minutes = static_cast<int>(hours * 60);
    VAK_RtcDateTime result = date;
    result.hour = minutes / 60 % 24;
    result.minute = minutes % 60;
    result.second = 0;
    return result;
}

} // namespace

VAK_RtcInterface::VAK_RtcInterface() : VAK_Interface(VAK_RtcInterfaceId) {}

std::string VAK_RtcInterface::getInterfaceName() const
{
    return "RTC";
}

int VAK_RtcInterface::getUtcOffsetMinutes(const VAK_RtcDateTime& date)
{
    int timeZone = 0;
    double latitude = 0;
    double longitude = 0;
    if (!getSunriseSunsetParam(timeZone, latitude, longitude)) return 0;

    std::uint8_t summerDay = 0;
    std::uint8_t summerMonth = 0;
    std::uint8_t winterDay = 0;
    std::uint8_t winterMonth = 0;
    if (!getDaylightSavingDates(summerDay, summerMonth, winterDay, winterMonth)) return timeZone;

    constexpr int changeHour = 2;
    const VAK_RtcDateTime summerStart(summerDay, summerMonth, 0, changeHour, 0, 0);
    const VAK_RtcDateTime winterStart(winterDay, winterMonth, 0, changeHour, 0, 0);
    VAK_RtcDateTime inYear = date;
    inYear.year = 0;
    return summerStart < inYear && inYear < winterStart ? timeZone + 60 : timeZone;
}

bool VAK_RtcInterface::getSunriseSunset(const VAK_RtcDateTime& date, VAK_RtcDateTime& sunrise, VAK_RtcDateTime& sunset)
{
    int timeZone = 0;
    double latitude = 0;
    double longitude = 0;
    if (!getSunriseSunsetParam(timeZone, latitude, longitude)) return false;
    // Erased memory, all bits set, reads as "not a number".
    if (!std::isfinite(latitude) || !std::isfinite(longitude)) {
        createError(VAK_OutOfBounds);
        return false;
    }
    computeSunriseSunset(date, getUtcOffsetMinutes(date), latitude, longitude, sunrise, sunset);
    return true;
}

void VAK_RtcInterface::computeSunriseSunset(const VAK_RtcDateTime& date, int utcOffsetMinutes, double latitude,
                                            double longitude, VAK_RtcDateTime& sunrise, VAK_RtcDateTime& sunset)
{
    const double days = dayNumber(date.year, date.month, date.day, 12);
    double meanLongitude = 0;
    const double eclipticLongitude = sunEclipticLongitude(days, meanLongitude);
    const double obliquity = (23.439 - 0.0000004 * days) * kDegree;
    const double declination = std::asin(std::sin(obliquity) * std::sin(eclipticLongitude));
    const double rightAscension =
        std::atan2(std::cos(obliquity) * std::sin(eclipticLongitude), std::cos(eclipticLongitude));

    // How far the sun is behind the clock, in minutes.
    const double lead = meanLongitude - rightAscension + (meanLongitude < kPi ? kFullCircle : 0);
    const double equationOfTime = (1 - lead / kPi * 0.5) * 1440;

    const double halfDay = sunriseHourAngle(latitude, declination) * 12 / kPi;
    const int utcOffsetHours = utcOffsetMinutes / 60;
    const double noon = 12 + utcOffsetHours - longitude / 15 + equationOfTime / 60;
    sunrise = atHours(date, noon - halfDay);
    sunset = atHours(date, noon + halfDay);
}

std::vector<VAK_NamedVariant> VAK_RtcInterface::getTimeZoneChoices()
{
    std::vector<VAK_NamedVariant> choices;
    for (const VAK_Tables::TimeZone& zone : VAK_Tables::timeZones())
        choices.emplace_back("(" + std::string(zone.offsetText) + ") " + zone.name, zone.minutes);
    return choices;
}

int VAK_RtcInterface::findTimeZoneIndex(int minutes)
{
    return VAK_Tables::findTimeZone(minutes);
}

std::int64_t VAK_RtcInterface::toUnixTime(const VAK_RtcDateTime& date)
{
    std::tm local = {};
    local.tm_sec = date.second;
    local.tm_min = date.minute;
    local.tm_hour = date.hour;
    local.tm_mday = date.day;
    local.tm_mon = date.month - 1;
    local.tm_year = date.year - 1900;
    local.tm_isdst = -1; // the computer's time zone knows
    return std::mktime(&local);
}

double VAK_RtcInterface::dayNumber(int year, int month, int day, float hour)
{
    // The divisions of whole numbers carry the calendar.
    const int days = 367 * year + 275 * month / 9 + day - 7 * (year + (month + 9) / 12) / 4;
    return days - 730531.5 + hour / 24;
}

double VAK_RtcInterface::normalizeAngle(double angle)
{
    const double circles = angle / kFullCircle;
    const double rest = kFullCircle * (circles - std::trunc(circles));
    return rest < 0 ? rest + kFullCircle : rest;
}

double VAK_RtcInterface::sunEclipticLongitude(double dayNumber, double& meanLongitude)
{
    meanLongitude = normalizeAngle((280.461 + 0.9856474 * dayNumber) * kDegree);
    const double anomaly = normalizeAngle((357.528 + 0.9856003 * dayNumber) * kDegree);
    return normalizeAngle(meanLongitude + 1.915 * kDegree * std::sin(anomaly) + 0.02 * kDegree * std::sin(2 * anomaly));
}

double VAK_RtcInterface::sunriseHourAngle(double latitude, double declination)
{
    return halfDayArc(latitude, declination, kSunriseAltitude);
}

double VAK_RtcInterface::civilTwilightHourAngle(double latitude, double declination)
{
    return halfDayArc(latitude, declination, kCivilTwilightAltitude);
}
