#pragma once

#include <chrono>
#include <thread>

// For what other threads bring about: looks again and again. Gives up after a minute of the world's time, which no
// machine is too busy for, whatever a FastClock does to the library's.
template <class Condition>
bool waitUntil(Condition condition)
{
    using Clock = std::chrono::steady_clock;
    const Clock::time_point end = Clock::now() + std::chrono::minutes(1);
    while (!condition()) {
        if (Clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}
