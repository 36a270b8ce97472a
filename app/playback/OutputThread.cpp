#include "app/playback/OutputThread.h"

#include "Core/show/CORVShow.h"
#include "app/playback/DmxInterface.h"
#include "app/playback/QORVTimer.h"
#include "devices/VAK_Device.h"
#include "devices/dmx/VAK_DmxIoInterface.h"
#include "devices/interfaces/VAK_IoPortInterface.h"
#include "runtime/VAK_Error.h"

#include <QDebug>

#include <atomic>
#include <ctime>
#include <utility>

namespace {
// A failed interface is opened again with every sixth frame.
constexpr int kFramesBetweenOpenings = 5;
// Milliseconds. The two clocks are read one after the other, so that less may be a busy computer.
constexpr int kShortestSleep = 500;

std::atomic<int> pretendedSleep{0};

std::int64_t milliseconds(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return std::int64_t(time.tv_sec) * 1000 + time.tv_nsec / 1000000;
}
} // namespace

OutputThread::~OutputThread()
{
    {
        const std::lock_guard<std::mutex> lock(mutex_);
        end_ = true;
    }
    changed_.notify_all();
    if (thread_.joinable()) thread_.join();
}

void OutputThread::send(VAK_Device& device, const CORVShow& show)
{
    {
        const std::lock_guard<std::mutex> lock(mutex_);
        if (paused_) return;
        const auto count = static_cast<size_t>(show.GetNbUnivers());
        if (next_.size() < count) next_.resize(count, VAK_DmxSecurisedBuffer::emptyUniverse());
        for (size_t i = 0; i < next_.size(); ++i)
            next_[i].copyFrom(i < count ? *show.GetOutputBuffer(static_cast<int>(i))
                                        : VAK_DmxSecurisedBuffer::emptyUniverse());
        waiting_ = &device;
    }
    if (!thread_.joinable()) thread_ = std::thread([this] { run(); });
    changed_.notify_all();
}

void OutputThread::setPaused(bool paused)
{
    {
        const std::lock_guard<std::mutex> lock(mutex_);
        paused_ = paused;
        if (paused) waiting_ = nullptr;
    }
    changed_.notify_all(); // it may be idle now
}

bool OutputThread::isPaused()
{
    const std::lock_guard<std::mutex> lock(mutex_);
    return paused_;
}

bool OutputThread::isIdle()
{
    const std::lock_guard<std::mutex> lock(mutex_);
    return !busy_ && !waiting_;
}

void OutputThread::waitUntilIdle()
{
    std::unique_lock<std::mutex> lock(mutex_);
    changed_.wait(lock, [this] { return !busy_ && !waiting_; });
}

void OutputThread::run()
{
    QORVTimer::raisePriority();
    std::unique_lock<std::mutex> lock(mutex_);
    for (;;) {
        changed_.wait(lock, [this] { return end_ || waiting_; });
        if (end_) return;
        VAK_Device& device = *std::exchange(waiting_, nullptr);
        frame_.resize(next_.size(), VAK_DmxSecurisedBuffer::emptyUniverse());
        frame_.swap(next_);
        busy_ = true;
        lock.unlock();
        serve(device);
        lock.lock();
        busy_ = false;
        changed_.notify_all();
    }
}

bool OutputThread::canBeReopened(const VAK_Device& device)
{
    const int state = device.getState();
    return state == VAK_Device::NotInitialised || state == VAK_Device::Error || state == VAK_Device::Disconnected;
}

void OutputThread::serve(VAK_Device& device)
{
    closeAfterSleep(device);
    if (canBeReopened(device) && framesSinceOpening_++ >= kFramesBetweenOpenings) {
        framesSinceOpening_ = 0;
        reopen(device);
        return; // the frame is old by now
    }
    if (device.isOpen()) {
        framesSinceOpening_ = 0;
        sendFrame(device);
    }
    readInputPorts(device);
}

std::int64_t OutputThread::sleptTime()
{
    return milliseconds(CLOCK_BOOTTIME) - milliseconds(CLOCK_MONOTONIC) + pretendedSleep;
}

void OutputThread::pretendSleep(int milliseconds)
{
    pretendedSleep += milliseconds;
}

// A USB interface may have lost its power meanwhile. Then it has started anew and plays its own memory, though nobody
// was told that it was gone. Closed with an error, it is opened again.
void OutputThread::closeAfterSleep(VAK_Device& device)
{
    const std::int64_t slept = sleptTime();
    if (slept - sleptBefore_ < kShortestSleep) return;
    sleptBefore_ = slept;
    const VAK_MutexLocker locker(device); // one that is closed in the meantime stays closed
    if (device.isOpen() && device.getBusType() == VAK_UsbBus) device.close(VAK_Device::Error);
}

void OutputThread::reopen(VAK_Device& device)
{
    const VAK_MutexLocker locker(device); // it may have been closed, or opened by its bus, in the meantime
    if (canBeReopened(device) && !DmxInterface::openForOutput(device, true))
        qDebug() << "open again failed" << VAK_Object::getLastError();
}

void OutputThread::sendFrame(VAK_Device& device)
{
    auto* dmx = device.findInterface<VAK_DmxIoInterface>();
    const size_t lines = dmx ? dmx->getUniverseCount() : 0;
    for (size_t i = 0; i < std::min(frame_.size(), lines); ++i) {
        VAK_DmxUniverse* universe = dmx->getUniverse(static_cast<unsigned>(i));
        if (!universe) break;
        if (!universe->hasCapability(VAK_DmxUniverse::Output)) continue; // the Kavel5's second line only receives
        if (!universe->sendDmx(frame_[i])) qDebug("DmxOut failed");
    }
}

void OutputThread::readInputPorts(VAK_Device& device)
{
    int input = 0;
    auto* ports = device.findInterface<VAK_IoPortInterface>();
    if (ports && ports->getInputPorts(input)) onInput_(input);
}
