#include "KorDevices/KorUsb/early/EarlyUsbDmxUniverse.h"

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"
#include "runtime/VAK_Error.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::uint64_t kFrameInterval = 25; // milliseconds
constexpr std::uint32_t kWriteTimeout = 5000;

} // namespace

EarlyUsbDmxUniverse::EarlyUsbDmxUniverse(unsigned index, VAK_KorUsbDevice* device,
                                         const VAK_DmxCapabilities& capabilities, std::string logName)
    : VAK_Object("EarlyUsbDmxUniverse"), VAK_KorUsbDmxUniverse(index, device, capabilities),
      size(capabilities.maximumChannelCount), logName(std::move(logName))
{
}

std::uint8_t EarlyUsbDmxUniverse::endpoint() const
{
    return index == 0 ? 0x02 : 0x06;
}

bool EarlyUsbDmxUniverse::sendDmx(const VAK_DmxSecurisedBuffer& frame)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false)) return false;
    if (sinceFrame.elapsedMilliseconds() < kFrameInterval) {
        createError(VAK_TryAgain);
        return true;
    }
    sinceFrame.restart();
    if (!isWorkingAs(Output)) return false;

    std::array<std::uint8_t, VAK_DmxSecurisedBuffer::UniverseSize> levels{};
    frame.getValues(levels.data(), std::min(frame.size(), size));
    if (device->getUsbTransfert()->bulkTransfert({endpoint(), levels.data(), size, nullptr, kWriteTimeout}))
        return true;
    logError("[" + logName + "::sendDmx]syncBulkTransfert failed");
    device->handleLastUsbError();
    return false;
}

bool EarlyUsbDmxUniverse::hasCapability(unsigned wantedMode)
{
    return wantedMode != InputEvents && VAK_KorUsbDmxUniverse::hasCapability(wantedMode);
}

bool EarlyUsbDmxUniverse::setMode(int newMode)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false) || !isDeviceLive()) return false;
    if (newMode != mode && !hasCapability(static_cast<unsigned>(newMode))) {
        createError(VAK_NotSupported);
        return false;
    }
    mode = newMode;
    return true;
}
