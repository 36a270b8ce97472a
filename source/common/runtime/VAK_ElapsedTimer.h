#pragma once

#include <cstdint>

// Microseconds of a clock that never jumps; only differences mean something.
uint64_t currentMicroseconds();

// Measures the time since it was made or restarted.
class VAK_ElapsedTimer
{
public:
    VAK_ElapsedTimer() : start(currentMicroseconds()) {}

    // Starts anew and returns the new start, not the time that had passed.
    uint64_t restart() { return start = currentMicroseconds(); }

    uint64_t elapsedMicroseconds() const { return currentMicroseconds() - start; }
    uint64_t elapsedMilliseconds() const { return elapsedMicroseconds() / 1000; }
    uint64_t elapsedSeconds() const { return elapsedMicroseconds() / 1000000; }

private:
    uint64_t start;
};
