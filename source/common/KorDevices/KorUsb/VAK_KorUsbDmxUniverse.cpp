/*
 * Moves the DMX frames of one universe over the bulk endpoints of its USB device. Writing first
 * makes sure that the endpoint is free, then sends at once or in the background, depending on the
 * model's write mode. Reading waits for one whole universe. The channel is fetched from the device
 * for each step and used without a null check, so callers must hold the device's lock and have
 * checked that it is ready.
 */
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

std::uint8_t VAK_KorUsbDmxUniverse::outputEndpoint(unsigned line)
{
    return static_cast<std::uint8_t>(0x02 + 3 * line);
}

std::uint8_t VAK_KorUsbDmxUniverse::inputEndpoint() const
{
    // The top bit marks an endpoint as IN in USB, so 0x02 becomes 0x82.
    return outputEndpoint() | 0x80;
}

std::uint16_t VAK_KorUsbDmxUniverse::directionOf(int universeMode) const
{
    // Universe 0 gives 1 for output and 2 for input, universe 1 gives 3 and 4. Modes other than
    // Output count as input.
    return static_cast<std::uint16_t>(2 * index + (universeMode == Output ? 1 : 2));
}

bool VAK_KorUsbDmxUniverse::isDeviceLive() const
{
    if (device->getMode() == VAK_KorUsbDevice::LiveDmx) return true;
    createError(VAK_UsageError);
    return false;
}

bool VAK_KorUsbDmxUniverse::isWorkingAs(int universeMode)
{
    if (!isDeviceLive()) return false;
    if (getMode() == universeMode) return true;
    createError(VAK_UsageError);
    return false;
}

bool VAK_KorUsbDmxUniverse::writeFrame(const void* frame, std::uint32_t size)
{
    return isEndpointFree(outputEndpoint()) && transmit(frame, size);
}

bool VAK_KorUsbDmxUniverse::isEndpointFree(std::uint8_t endpoint)
{
    VAK_UsbTransfert& transfert = *device->getUsbTransfert();
    // Whether the wait succeeded shows in the check below. In the other write modes a frame that
    // finds the endpoint busy is skipped at once with VAK_TryAgain, and the device stays open.
    if (device->getDmxWriteMode() == VAK_KorUsbDevice::DmxWriteMode::AfterPrevious)
        transfert.waitAsyncTransfert(endpoint, kWriteTimeout);
    if (!transfert.isAsyncTransfertPending(endpoint)) return true;
    createError(VAK_TryAgain);
    ++skippedCount;
    return false;
}

bool VAK_KorUsbDmxUniverse::transmit(const void* frame, std::uint32_t size)
{
    VAK_UsbTransfert& transfert = *device->getUsbTransfert();
    const bool async =
        device->getDmxWriteMode() != VAK_KorUsbDevice::DmxWriteMode::Synchronous && transfert.supportsAsyncTransfert();
    // Counts attempts, so failed frames are included, while those skipped by isEndpointFree() are
    // not.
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
    // Touched only after a successful transfer, so a timeout leaves the caller's last frame as it
    // was.
    frame.resize(received.size());
    frame.setValues(received.data(), received.size());
    return true;
}
