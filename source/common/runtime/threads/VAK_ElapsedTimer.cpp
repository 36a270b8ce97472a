/*
 * Derives an adjustable clock from the steady one: real time times a speed, plus an offset that
 * keeps readings continuous.
 */
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <algorithm>
#include <atomic>
#include <chrono>

namespace {

std::atomic<int64_t> clockSpeed{1};
std::atomic<int64_t> clockOffset{0}; // so that a change of speed is no jump

int64_t realMicroseconds()
{
    using namespace std::chrono;
    return duration_cast<microseconds>(steady_clock::now().time_since_epoch()).count();
}

} // namespace

uint64_t currentMicroseconds()
{
    return realMicroseconds() * clockSpeed + clockOffset;
}

void setClockSpeed(int factor)
{
    // Needs the old speed, so it comes first: at real time 100, going from 1 to 10 adds -900, and
    // 100 * 10 - 900 is still 100.
    clockOffset += realMicroseconds() * (clockSpeed - factor);
    clockSpeed = factor;
}

int64_t realNanoseconds(int64_t milliseconds)
{
    // With speed 0 the divisor becomes 1, so a stopped clock causes no division by zero.
    return milliseconds * 1000000 / std::max<int64_t>(clockSpeed, 1);
}
