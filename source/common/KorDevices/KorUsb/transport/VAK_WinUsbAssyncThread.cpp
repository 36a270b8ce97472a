#include "KorDevices/KorUsb/transport/VAK_WinUsbAssyncThread.h"

#include "KorDevices/KorUsb/transport/VAK_WinUsbBus.h"
#include "KorDevices/KorUsb/transport/VAK_WinUsbTransfert.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr std::uint8_t kDirectionBit = 0x80; // of an endpoint that reads

// Milliseconds for which a bus that goes waits for its last transfers.
constexpr int kLastTransfersTime = 500;
constexpr int kPollTime = 10;
constexpr int kPostponedTime = 10;

} // namespace

VAK_WinUsbAssyncThread::VAK_WinUsbAssyncThread(UsbPlatform& platform, VAK_WinUsbBus& bus)
    : VAK_Object("VAK_WinUsbAssyncThread"), VAK_Thread("VAK_WinUsbAssyncThread"), platform(platform), bus(bus)
{
    pending.reserve(kMaximumPending); // the playback starts a transfer with each frame
}

VAK_WinUsbAssyncThread::~VAK_WinUsbAssyncThread()
{
    stopThread();
}

bool VAK_WinUsbAssyncThread::startThread()
{
    if (!start()) return false;
    // Without notices the bus still works: devices are found when the program enumerates.
    if (const std::int32_t result = platform.addWatcher(*this)) setSystemError(result);
    return true;
}

void VAK_WinUsbAssyncThread::stopThread()
{
    if (isCurrentThread()) {
        requestStop();
        return;
    }
    platform.removeWatcher(*this);
    const VAK_ElapsedTimer timer;
    const auto hasPending = [this] {
        VAK_MutexLocker locker(listMutex);
        return !pending.empty();
    };
    while (isRunning() && hasPending() && timer.elapsedMilliseconds() < kLastTransfersTime)
        sleep(kPollTime);

    requestStop();
    {
        VAK_MutexLocker locker(listMutex);
        eventPosted.wakeAll();
    }
    wait();
    // Closing a channel ends its transfers, so that nothing writes into their memory any more.
    for (const PendingTransfert& left : takePendingTransferts([](const PendingTransfert&) { return true; }))
        left.transfert->close();
}

std::uint64_t VAK_WinUsbAssyncThread::addPendingTransfert(std::shared_ptr<VAK_UsbTransfert> transfert,
                                                          std::uint8_t endpoint)
{
    VAK_MutexLocker locker(listMutex);
    const std::size_t inFlight =
        std::count_if(pending.begin(), pending.end(), [](const PendingTransfert& entry) { return !entry.ended; });
    if (inFlight >= kMaximumPending) {
        createError(VAK_InternalError);
        return 0;
    }
    pending.push_back({++lastId, std::move(transfert), endpoint});
    return lastId;
}

void VAK_WinUsbAssyncThread::finishTransfert(std::uint64_t id, std::int32_t result, std::uint32_t count)
{
    VAK_MutexLocker locker(listMutex);
    for (PendingTransfert& entry : pending) {
        if (entry.id != id) continue;
        // First, since the next frame may leave as soon as this one has ended.
        if (result != UsbSuccess && !(entry.endpoint & kDirectionBit)) entry.transfert->setWriteLost(true);
        entry.ended = true;
    }
    transfertEnded.wakeAll();
    post({Event::TransfertDone, {}, id, result, count});
}

void VAK_WinUsbAssyncThread::removePendingTransfert(std::uint64_t id)
{
    takePendingTransferts([id](const PendingTransfert& entry) { return entry.id == id; });
}

void VAK_WinUsbAssyncThread::removePendingTransferts(const VAK_UsbTransfert* transfert)
{
    takePendingTransferts([transfert](const PendingTransfert& entry) { return entry.transfert.get() == transfert; });
}

bool VAK_WinUsbAssyncThread::isTransfertPending(const VAK_UsbTransfert* transfert, std::optional<std::uint8_t> endpoint)
{
    VAK_MutexLocker locker(listMutex);
    return std::any_of(pending.begin(), pending.end(), [&](const PendingTransfert& entry) {
        return entry.transfert.get() == transfert && entry.endpoint == endpoint.value_or(entry.endpoint) &&
               !entry.ended;
    });
}

std::uint64_t VAK_WinUsbAssyncThread::getRemovalTime(const std::string& path)
{
    VAK_MutexLocker locker(listMutex);
    const auto removal = removalTimes.find(path);
    return removal == removalTimes.end() ? 0 : removal->second;
}

bool VAK_WinUsbAssyncThread::waitTransfert(const VAK_UsbTransfert* transfert, std::uint8_t endpoint,
                                           std::uint32_t timeout)
{
    const VAK_ElapsedTimer timer;
    VAK_MutexLocker locker(listMutex);
    while (isTransfertPending(transfert, endpoint)) {
        const std::uint64_t elapsed = timer.elapsedMilliseconds();
        if (elapsed >= timeout) return false;
        transfertEnded.wait(&listMutex, timeout - elapsed);
    }
    return true;
}

intptr_t VAK_WinUsbAssyncThread::run()
{
    Event event;
    while (waitForEvent(event)) {
        switch (event.kind) {
        case Event::Arrival:
            logInfo("DBT_DEVICEARRIVAL: " + event.device.path);
            bus.onUsbArrival(event.device, event.time);
            break;
        case Event::Removal:
            logInfo("DBT_DEVICEREMOVECOMPLETE " + event.device.path);
            bus.onUsbRemoval(event.device, event.time);
            break;
        case Event::TransfertDone:
            completeTransfert(event);
            break;
        }
    }
    return 0;
}

void VAK_WinUsbAssyncThread::post(Event event)
{
    VAK_MutexLocker locker(listMutex);
    event.time = lastEventTime = std::max(currentMicroseconds(), lastEventTime + 1);
    if (event.kind == Event::Removal) removalTimes[event.device.path] = event.time;
    events.push_back(std::move(event));
    eventPosted.wakeAll();
}

bool VAK_WinUsbAssyncThread::waitForEvent(Event& event)
{
    VAK_MutexLocker locker(listMutex);
    while (events.empty() && !isStopRequested()) {
        eventPosted.wait(&listMutex, postponed.empty() ? -1 : kPostponedTime);
        std::move(postponed.begin(), postponed.end(), std::back_inserter(events));
        postponed.clear();
    }
    if (isStopRequested()) return false;
    event = std::move(events.front());
    events.pop_front();
    return true;
}

void VAK_WinUsbAssyncThread::completeTransfert(const Event& event)
{
    std::shared_ptr<VAK_UsbTransfert> transfert;
    std::uint8_t endpoint = 0;
    {
        VAK_MutexLocker locker(listMutex);
        for (const PendingTransfert& entry : pending) {
            if (entry.id != event.id) continue;
            transfert = entry.transfert;
            endpoint = entry.endpoint;
        }
    }
    if (!transfert) return; // the channel was closed meanwhile

    const std::int32_t status =
        event.result == UsbSuccess ? VAK_NoError : VAK_WinUsbTransfert::catchWinUsbErrorD(event.result);
    if (!transfert->notifyAsynchonousTransfertDone(endpoint, status, event.count)) {
        removePendingTransfert(event.id);
        return;
    }
    VAK_MutexLocker locker(listMutex);
    postponed.push_back(event);
}

// The caller lets the channels go, after the lock.
template <class Condition>
std::vector<VAK_WinUsbAssyncThread::PendingTransfert> VAK_WinUsbAssyncThread::takePendingTransferts(Condition condition)
{
    VAK_MutexLocker locker(listMutex);
    const auto rest = std::stable_partition(pending.begin(), pending.end(),
                                            [&](const PendingTransfert& entry) { return !condition(entry); });
    std::vector<PendingTransfert> taken(std::make_move_iterator(rest), std::make_move_iterator(pending.end()));
    pending.erase(rest, pending.end());
    transfertEnded.wakeAll();
    return taken;
}
