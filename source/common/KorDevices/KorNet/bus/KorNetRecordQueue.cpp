/*
 * Hands records from one thread to another under a mutex, with a flag that remembers a wake-up
 * until a take has used it.
 */
#include "KorDevices/KorNet/bus/KorNetRecordQueue.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::size_t kMostRecords = 1024;

} // namespace

void KorNetRecordQueue::add(const KorNetRecord& record)
{
    VAK_MutexLocker locker(mutex);
    // The address counts too: an interface that answers from a new address is queued beside its
    // old record.
    const bool isWaiting = std::any_of(records.begin(), records.end(), [&](const KorNetRecord& waiting) {
        return waiting.answer.isFromSameInterface(record.answer) && waiting.address == record.address;
    });
    if (!isWaiting && records.size() < kMostRecords) records.push_back(record);
    changed.wakeAll();
}

std::optional<KorNetRecord> KorNetRecordQueue::take(int milliseconds)
{
    VAK_MutexLocker locker(mutex);
    // The flag is tested before waiting, so a wake that came earlier isn't lost.
    if (records.empty() && !woken) changed.wait(&mutex, milliseconds);
    woken = false;
    if (records.empty()) return {};
    KorNetRecord record = std::move(records.front());
    records.pop_front();
    return record;
}

void KorNetRecordQueue::wake()
{
    VAK_MutexLocker locker(mutex);
    woken = true;
    changed.wakeAll();
}

std::deque<KorNetRecord> KorNetRecordQueue::takeAll()
{
    VAK_MutexLocker locker(mutex);
    return std::exchange(records, {});
}
