#include "runtime/VAK_System.h"

#include "runtime/threads/VAK_ElapsedTimer.h"

namespace {

const VAK_ElapsedTimer& processTimer()
{
    static const VAK_ElapsedTimer timer;
    return timer;
}

// The first use may come late: the clock starts with the process.
[[maybe_unused]] const VAK_ElapsedTimer& startedWithProcess = processTimer();

} // namespace

uint64_t VAK_System::elapsedMicroseconds()
{
    return processTimer().elapsedMicroseconds();
}

uint64_t VAK_System::elapsedMilliseconds()
{
    return processTimer().elapsedMilliseconds();
}

uint64_t VAK_System::elapsedSeconds()
{
    return processTimer().elapsedSeconds();
}
