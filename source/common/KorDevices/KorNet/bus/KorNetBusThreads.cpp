#include "KorDevices/KorNet/bus/KorNetBusThreads.h"

#include "KorDevices/KorNet/session/VAK_KorNetDevice.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <mutex>

namespace {

// Milliseconds.
constexpr int kBusyDevicePause = 50;
constexpr int kKeepAlivePause = 5000;
constexpr int kBusyBusPause = 500;

constexpr unsigned kSecondsBetweenPolls = 10; // exceeded on every third keep-alive

} // namespace

VAK_KorNetBus::AnswerThread::AnswerThread(VAK_KorNetBus& bus)
    : VAK_Object("VAK_KorNetBus::AnswerThread"), VAK_Thread("KorNetBus Answers"), bus(bus)
{
}

intptr_t VAK_KorNetBus::AnswerThread::run()
{
    while (!isStopRequested()) {
        bool applied = true;
        for (const DevicePointer& device : bus.getDevices())
            applied &= device->applyPoolAnswer();
        if (isStopRequested()) break;
        if (const auto record = bus.newRecords.take(applied ? -1 : kBusyDevicePause)) bus.offerDevice(*record);
    }
    return 0;
}

VAK_KorNetBus::KorNetAlive::KorNetAlive(VAK_KorNetBus& bus)
    : VAK_Object("VAK_KorNetBus::KorNetAlive"), VAK_Thread("KorNetBus Alive"), bus(bus)
{
}

intptr_t VAK_KorNetBus::KorNetAlive::run()
{
    VAK_ElapsedTimer sincePoll;
    for (int pause = kKeepAlivePause; sleepInterruptible(pause);) {
        if (sincePoll.elapsedSeconds() > kSecondsBetweenPolls && isHotPlugHeard()) {
            sincePoll.restart();
            bus.port.broadcastPoll();
        }
        // The lock is not kept: a dead interface takes seconds to show it.
        pause = kBusyBusPause;
        if (!bus.tryLock()) continue;
        bus.unlock();
        pause = kKeepAlivePause;
        for (const DevicePointer& device : bus.getDevices())
            if (!isStopRequested() && checkDevice(*device)) bus.offerRemoval(device);
    }
    return 0;
}

bool VAK_KorNetBus::KorNetAlive::isHotPlugHeard()
{
    return bus.hotPlugListeners.notify([](CallBackHotPlug&) { return true; });
}

bool VAK_KorNetBus::KorNetAlive::checkDevice(VAK_KorNetDevice& device)
{
    if (!device.tryLock()) return false; // a command is under way
    const std::lock_guard<VAK_Mutex> locker(device, std::adopt_lock);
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
        device.close(VAK_Device::Error);
        return false;
    }
}
