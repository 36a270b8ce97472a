#pragma once

#include <cstdint>

// A day of a month in any year, as the clocks keep the start and the end of daylight-saving time. No range is checked.
struct VAK_DayMonth
{
    std::uint32_t day = 0;
    std::uint32_t month = 0;

    bool operator==(const VAK_DayMonth& other) const { return day == other.day && month == other.month; }
    bool operator!=(const VAK_DayMonth& other) const { return !(*this == other); }
};
