#include "KorDevices/KorUsb/kavel5/VAK_Kavel5DmxUniverse.h"

#include <mutex>

namespace {

// Milliseconds
constexpr std::uint32_t kReadTimeout = 10;
constexpr int kIdlePause = 30;
constexpr int kLockPause = 1;

constexpr std::uint8_t kFromDevice = 0x80;

} // namespace

class VAK_Kavel5::VAK_Kavel5DmxUniverse::VAK_ReceivingThread : public VAK_Thread
{
public:
    explicit VAK_ReceivingThread(VAK_Kavel5DmxUniverse& universe)
        : VAK_Object(kName), VAK_Thread(std::string(kName) + "::" + universe.device->getUniqueId()), universe(universe),
          device(*universe.device)
    {
    }
    ~VAK_ReceivingThread() override { stop(); }

protected:
    intptr_t run() override
    {
        while (const std::shared_ptr<VAK_UsbTransfert> channel = takeChannel()) {
            if (universe.readDmxIn(*channel, kReadTimeout)) continue;
            if (lastError() != VAK_TimeOut)
                if (const Lock lock = lockDevice()) device.handleLastUsbError();
            sleepInterruptible(kIdlePause);
        }
        return isStopRequested() ? 0 : -1;
    }

private:
    using Lock = std::unique_lock<VAK_Mutex>;
    static constexpr const char* kName = "VAK_Kavel5::VAK_Kavel5DmxUniverse::VAK_ReceivingThread::VAK_ReceivingThread";

    // Whoever stops this thread holds the device's lock meanwhile, so the lock is only ever tried. Empty after a stop.
    Lock lockDevice()
    {
        for (; !isStopRequested(); sleep(kLockPause))
            if (device.tryLock()) return Lock(device, std::adopt_lock);
        return {};
    }

    // Null when the thread is to end.
    std::shared_ptr<VAK_UsbTransfert> takeChannel()
    {
        const Lock lock = lockDevice();
        return lock && device.checkTransferReady(false) ? device.getUsbTransfert()->shared_from_this() : nullptr;
    }

    VAK_Kavel5DmxUniverse& universe;
    VAK_KorUsbDevice& device;
};

VAK_Kavel5::VAK_Kavel5DmxUniverse::VAK_Kavel5DmxUniverse(unsigned index, VAK_Kavel5* device,
                                                         const VAK_DmxCapabilities& capabilities)
    : VAK_Object("VAK_Kavel5"), EarlyUsbDmxUniverse(index, device, capabilities, "VAK_Kavel5::VAK_Kavel5DmxUniverse")
{
}

VAK_Kavel5::VAK_Kavel5DmxUniverse::~VAK_Kavel5DmxUniverse() = default;

// Each line can have one mode only, so a line that receives never leaves that mode while the device is open.
bool VAK_Kavel5::VAK_Kavel5DmxUniverse::setMode(int newMode)
{
    VAK_MutexLocker locker(device);
    return EarlyUsbDmxUniverse::setMode(newMode) && (newMode != Input || startReceiving());
}

bool VAK_Kavel5::VAK_Kavel5DmxUniverse::startReceiving()
{
    if (!thread) thread = std::make_unique<VAK_ReceivingThread>(*this);
    thread->stop(); // one that runs may be about to end
    return thread->start();
}

void VAK_Kavel5::VAK_Kavel5DmxUniverse::stopReceiving()
{
    if (thread) thread->stop();
}

bool VAK_Kavel5::VAK_Kavel5DmxUniverse::readDmxIn(VAK_UsbTransfert& channel, std::uint32_t timeout)
{
    std::array<std::uint8_t, VAK_DmxSecurisedBuffer::UniverseSize> levels{};
    std::uint32_t count = 0;
    const std::uint8_t source = endpoint() | kFromDevice;
    if (!channel.bulkTransfert({source, levels.data(), levels.size(), &count, timeout})) return false;
    VAK_MutexLocker locker(inputMutex);
    received.resize(count);
    received.setValues(levels.data(), count);
    return true;
}

bool VAK_Kavel5::VAK_Kavel5DmxUniverse::getDmxIn(VAK_DmxSecurisedBuffer& frame)
{
    if (mode != Input) {
        createError(VAK_UsageError);
        return false;
    }
    VAK_MutexLocker locker(inputMutex);
    frame = received;
    return true;
}
