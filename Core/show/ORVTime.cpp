/*
 * Does the arithmetic and the text of show durations on top of QTime. Sums are made by QTime,
 * which wraps at midnight, and then pass through `limited`, which turns a wrapped or too long
 * result into one of the two ends of the range. Division and remainder take the total of this
 * duration and the clock of the other.
 */
#include "Core/show/ORVTime.h"

namespace {

// A total of up to 39 ms above the longest duration is clamped to it.
bool isTooLong(int milliseconds)
{
    return milliseconds / ORVTime::kTickMSecs > ORVTime::kMaxTicks;
}

// The result of adding clock times. A clock wraps at midnight, so a negative sum ends up far above the longest
// duration.
ORVTime limited(const QTime& sum, bool wasLowered)
{
    // 1 s minus 2 s wraps to 23:59:59, which is 2159975 ticks and so too long; as it was lowered,
    // the result is 0. A raised sum ends at 65535 ticks instead.
    const ORVTime duration(sum);
    if (!isTooLong(duration.toMSecs())) return duration;
    return ORVTime(wasLowered ? 0 : ORVTime::kMaxTicks);
}

QString twoDigits(int number)
{
    // The width is a minimum: 5 becomes "05", while 400 milliseconds keep their three digits in
    // toShortString.
    return QStringLiteral("%1").arg(number, 2, 10, QLatin1Char('0'));
}

} // namespace

ORVTime::ORVTime() : QTime(0, 0) {}

ORVTime::ORVTime(int ticks) : QTime(QTime::fromMSecsSinceStartOfDay(ticks * kTickMSecs)), total_(ticks * kTickMSecs) {}

ORVTime::ORVTime(const QTime& clock) : QTime(clock), total_(clock.msecsSinceStartOfDay()) {}

ORVTime::ORVTime(int minutes, int seconds, int milliseconds)
    : QTime(minutes / 60, minutes % 60, seconds, milliseconds), total_((minute() * 60 + second()) * 1000 + msec())
{
}

void ORVTime::setTime(const QTime& clock)
{
    // Assigns the clock half only; the total has to be set separately.
    QTime::operator=(clock);
    total_ = clock.msecsSinceStartOfDay() % (60 * 60 * 1000);
    // 50 minutes are 75000 ticks and become 65535, with both halves replaced.
    if (isTooLong(total_)) *this = ORVTime(kMaxTicks);
}

void ORVTime::clear()
{
    *this = ORVTime();
}

ORVTime ORVTime::addMSecs(int milliseconds) const
{
    return limited(QTime::addMSecs(milliseconds), milliseconds < 0);
}

ORVTime ORVTime::addSecs(int seconds) const
{
    return limited(QTime::addSecs(seconds), seconds < 0);
}

ORVTime ORVTime::addTicks(int ticks) const
{
    return addMSecs(ticks * kTickMSecs);
}

int ORVTime::operator/(const ORVTime& other) const
{
    const int divisor = other.msecsSinceStartOfDay();
    // Whole times only: 1000 ms by 300 ms is 3.
    return divisor == 0 ? 0 : total_ / divisor;
}

ORVTime& ORVTime::operator%=(const ORVTime& other)
{
    const int divisor = other.msecsSinceStartOfDay();
    if (divisor == 0) return *this;
    total_ %= divisor;
    // The clock is rebuilt from the remainder: 65400 ms by 60000 ms leaves 5400, so 0:00:05.400.
    QTime::operator=(QTime(0, total_ / 60000 % 60, total_ / 1000 % 60, total_ % 1000));
    return *this;
}

QString ORVTime::toString() const
{
    const QString withoutHours =
        QStringLiteral("%1m%2s%3").arg(twoDigits(minute()), twoDigits(second()), twoDigits(msec() / 10));
    return hour() >= 1 ? QStringLiteral("%1h%2").arg(hour()).arg(withoutHours) : withoutHours;
}

QString ORVTime::toString(const QString&) const
{
    return toString();
}

QString ORVTime::toShortString() const
{
    return QStringLiteral("%1m%2s%3").arg(twoDigits(minute()), twoDigits(second()), twoDigits(msec()));
}
