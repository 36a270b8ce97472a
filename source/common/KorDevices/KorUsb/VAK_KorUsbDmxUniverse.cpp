#include "KorDevices/KorUsb/VAK_KorUsbDmxUniverse.h"

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"
#include "runtime/VAK_Error.h"

#include <array>

namespace {

constexpr std::uint32_t kWriteTimeout = 5000; // milliseconds
constexpr std::uint32_t kReadTimeout = 1000;

} // namespace

VAK_KorUsbDmxUniverse::VAK_KorUsbDmxUniverse(unsigned index, VAK_KorUsbDevice* device,
                                             const VAK_DmxCapabilities& capabilities)
    : VAK_Object("VAK_KorUsbDmxUniverse"), VAK_DmxUniverse(capabilities), index(index), device(device)
{
}

std::uint8_t VAK_KorUsbDmxUniverse::outputEndpoint() const
{
    return static_cast<std::uint8_t>(0x02 + 3 * index);
}

std::uint8_t VAK_KorUsbDmxUniverse::inputEndpoint() const
{
    return outputEndpoint() | 0x80;
}

bool VAK_KorUsbDmxUniverse::isDeviceLive() const
{
    if (device->getMode() == VAK_KorUsbDevice::LiveDmx) return true;
    createError(VAK_UsageError);
    return false;
}

bool VAK_KorUsbDmxUniverse::isWorkingAs(int universeMode) const
{
    if (!isDeviceLive()) return false;
    if (mode == universeMode) return true;
    createError(VAK_UsageError);
    return false;
}

bool VAK_KorUsbDmxUniverse::writeFrame(const void* frame, std::uint32_t size)
{
    VAK_UsbTransfert& transfert = *device->getUsbTransfert();
    const auto writeMode = device->getDmxWriteMode();
    const bool async = writeMode != VAK_KorUsbDevice::DmxWriteMode::Synchronous && transfert.supportsAsyncTransfert();
    if (async) {
        if (writeMode == VAK_KorUsbDevice::DmxWriteMode::AfterPrevious &&
            !transfert.waitAsyncTransfert(outputEndpoint(), kWriteTimeout))
            return false;
        if (transfert.isAsyncTransfertPending(outputEndpoint())) {
            createError(VAK_TryAgain);
            ++skippedCount;
            return false;
        }
    }
    ++frameCount;
    void* bytes = const_cast<void*>(frame); // written data is only read
    const bool written = async ? transfert.asyncBulkTransfert({outputEndpoint(), bytes, size, kWriteTimeout})
                               : transfert.bulkTransfert({outputEndpoint(), bytes, size, nullptr, kWriteTimeout});
    if (written) return true;
    logError("[" + getClassName() + "::sendDmx]bulkTransfert failed");
    device->handleLastUsbError();
    return false;
}

bool VAK_KorUsbDmxUniverse::readFrame(VAK_DmxSecurisedBuffer& frame)
{
    std::array<std::uint8_t, VAK_DmxSecurisedBuffer::UniverseSize> received{};
    if (!device->getUsbTransfert()->bulkTransfert(
            {inputEndpoint(), received.data(), received.size(), nullptr, kReadTimeout})) {
        // Nothing comes in where no desk is connected.
        if (lastError() != VAK_TimeOut) device->handleLastUsbError();
        return false;
    }
    frame.resize(received.size());
    frame.setValues(received.data(), received.size());
    return true;
}
