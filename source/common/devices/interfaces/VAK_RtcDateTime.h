#pragma once

// The date and time of a device's clock.
struct VAK_RtcDateTime
{
    static constexpr int kNotKnown = 0xFFFF;

    VAK_RtcDateTime() = default;
    VAK_RtcDateTime(int day, int month, int year, int hour, int minute, int second)
        : second(second), minute(minute), hour(hour), day(day), month(month), year(year), dayOfWeek(kNotKnown),
          dayOfYear(kNotKnown)
    {
    }

    int second = 0;
    int minute = 0;
    int hour = 0;
    int day = 0;       // of the month, from 1
    int month = 0;     // from 1
    int year = 0;      // all four digits
    int dayOfWeek = 0; // 0 is Sunday
    int dayOfYear = 0; // from 1; 0 from clocks that don't report it
};

// Compare the moment, from year to second; the days of the week and of the year take no part.
bool operator==(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b);
bool operator!=(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b);
bool operator<(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b);
bool operator<=(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b);
bool operator>(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b);
bool operator>=(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b);
