/*
 * Reads the steady clock, which setting the system time doesn't move.
 */
#include "runtime/VAK_ElapsedTimer.h"

#include <chrono>

uint64_t currentMicroseconds()
{
    using namespace std::chrono;
    return duration_cast<microseconds>(steady_clock::now().time_since_epoch()).count();
}
