#pragma once

#include <cstdint>

// The time since the process started, as the log's time stamps show it.
class VAK_System
{
public:
    static uint64_t elapsedMicroseconds();
    static uint64_t elapsedMilliseconds();
    static uint64_t elapsedSeconds();
};
