#pragma once

#include "KorDevices/KorNet/bus/KorNetRecord.h"
#include "runtime/threads/VAK_WaitCondition.h"

#include <deque>
#include <optional>

// Carries discovery answers from the receive thread to the one thread that acts on them. An interface that is waiting
// already is not queued again, and a flood is cut off.
class KorNetRecordQueue
{
public:
    void add(const KorNetRecord& record);
    // The oldest record; nothing when none came in time (milliseconds, -1 for no limit) or after `wake`.
    std::optional<KorNetRecord> take(int milliseconds);
    // Ends the wait of the present or the next `take`.
    void wake();
    std::deque<KorNetRecord> takeAll();

private:
    VAK_Mutex mutex;
    VAK_WaitCondition changed;
    std::deque<KorNetRecord> records;
    bool woken = false;
};
