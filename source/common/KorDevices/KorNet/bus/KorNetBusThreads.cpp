/*
 * Runs the two periodic loops of the bus. One applies stored answers to the devices, offers
 * removals, polls and then sleeps on the queue of new records; the other tests the open devices
 * side by side and puts those that are gone on the bus's lost list, which wakes the first loop to
 * offer their removal.
 */
#include "KorDevices/KorNet/bus/KorNetBusThreads.h"

#include "KorDevices/KorNet/protocol/KorNetTimes.h"
#include "KorDevices/KorNet/session/VAK_KorNetDevice.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <algorithm>
#include <future>
#include <mutex>

namespace {

constexpr int kBusyDevicePause = 50; // milliseconds

int timeLeft(int period, const VAK_ElapsedTimer& timer)
{
    // Not below 0, because KorNetRecordQueue::take would read -1 as a wait without limit.
    return std::max(0, period - static_cast<int>(timer.elapsedMilliseconds()));
}

} // namespace

VAK_KorNetBus::AnswerThread::AnswerThread(VAK_KorNetBus& bus)
    : VAK_Object("VAK_KorNetBus::AnswerThread"), VAK_Thread("KorNetBus Answers"), bus(bus)
{
}

intptr_t VAK_KorNetBus::AnswerThread::run()
{
    VAK_ElapsedTimer sincePoll;
    while (!isStopRequested()) {
        // Stays true only if each device could apply its answer; otherwise the wait below is cut
        // to 50 ms, so that the next round tries again soon.
        bool applied = true;
        for (const DevicePointer& device : bus.getDevices())
            applied &= device->applyPoolAnswer();
        bus.offerRemovals();
        if (timeLeft(KorNet::kPollPeriod, sincePoll) == 0) {
            sincePoll.restart();
            if (isHotPlugHeard()) bus.port.broadcastPoll();
        }
        if (isStopRequested()) break;
        const int pause = applied ? timeLeft(KorNet::kPollPeriod, sincePoll) : kBusyDevicePause;
        if (const auto record = bus.newRecords.take(pause)) bus.offerDevice(*record);
    }
    return 0;
}

bool VAK_KorNetBus::AnswerThread::isHotPlugHeard()
{
    return bus.hotPlugListeners.notify([](CallBackHotPlug&) { return true; });
}

VAK_KorNetBus::KorNetAlive::KorNetAlive(VAK_KorNetBus& bus)
    : VAK_Object("VAK_KorNetBus::KorNetAlive"), VAK_Thread("KorNetBus Alive"), bus(bus)
{
}

intptr_t VAK_KorNetBus::KorNetAlive::run()
{
    // What the checks took comes off the next pause: with a period of 1000 ms, checks of 300 ms
    // leave 700.
    for (int pause = KorNet::kKeepAlivePeriod; sleepInterruptible(pause);) {
        const VAK_ElapsedTimer sinceStart;
        // Side by side: an interface that is gone takes seconds to show it.
        std::vector<std::future<void>> checks;
        // The task holds its own shared pointer, so the device outlives a removal from the list
        // during the check.
        for (const DevicePointer& device : bus.getDevices())
            if (device->isOpen())
                checks.push_back(std::async([this, device] {
                    if (checkDevice(*device)) bus.addLostDevice(device);
                }));
        for (const std::future<void>& check : checks)
            check.wait();
        pause = timeLeft(KorNet::kKeepAlivePeriod, sinceStart);
    }
    return 0;
}

bool VAK_KorNetBus::KorNetAlive::checkDevice(VAK_KorNetDevice& device)
{
    if (!device.tryLock()) return false; // a command is under way
    const std::lock_guard<VAK_Mutex> locker(device, std::adopt_lock);
    // Looked at again under the lock, since the device may have been closed after the loop saw it
    // open.
    if (!device.isOpen() || device.sendAlive()) return false;
    switch (lastError()) {
    case VAK_NetworkTimeOut:
    case VAK_BrokenPipe:
    case VAK_DisconnectedByPeer:
    case VAK_TryAgain:
    case VAK_InvalidHandle:
        device.close(VAK_Device::Disconnected);
        return true;
    case VAK_DeviceNotOpen:
    case VAK_Interrupted:
        return false;
    default:
        // Closed with an error but not reported as gone, so its removal is not offered to the
        // listeners.
        device.close(VAK_Device::Error);
        return false;
    }
}
