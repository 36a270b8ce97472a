#pragma once

#include "runtime/threads/VAK_ElapsedTimer.h"

// Lets the hardware library's time pass faster for a test: its waits, its time-outs, and with them the simulated
// hardware. Make it before anything that has threads.
class FastClock
{
public:
    explicit FastClock(int factor = 10) { setClockSpeed(factor); }
    ~FastClock() { setClockSpeed(1); }
    FastClock(const FastClock&) = delete;
    FastClock& operator=(const FastClock&) = delete;
};
