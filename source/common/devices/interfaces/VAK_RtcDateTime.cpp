#include "devices/interfaces/VAK_RtcDateTime.h"

#include <tuple>

namespace {

auto moment(const VAK_RtcDateTime& date)
{
    return std::tie(date.year, date.month, date.day, date.hour, date.minute, date.second);
}

} // namespace

bool operator==(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b)
{
    return moment(a) == moment(b);
}

bool operator!=(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b)
{
    return moment(a) != moment(b);
}

bool operator<(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b)
{
    return moment(a) < moment(b);
}

bool operator<=(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b)
{
    return moment(a) <= moment(b);
}

bool operator>(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b)
{
    return moment(a) > moment(b);
}

bool operator>=(const VAK_RtcDateTime& a, const VAK_RtcDateTime& b)
{
    return moment(a) >= moment(b);
}
