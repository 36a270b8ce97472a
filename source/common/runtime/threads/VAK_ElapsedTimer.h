#pragma once

#include <cstdint>

// Microseconds of a clock that never jumps; only differences mean something.
uint64_t currentMicroseconds();

// Lets this clock run faster, and with it every sleep and time-out of the library, so that tests need not wait minutes.
// With 0 it stands still, for tests of what happens within a moment; sleeps then last their real time. Set it
// while nothing waits or measures.
void setClockSpeed(int factor);
// The real time in which that many milliseconds pass on this clock.
int64_t realNanoseconds(int64_t milliseconds);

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
