#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDmxUniverse.h"

#include "cryptography/VAK_KorCryptography.h"
#include "runtime/VAK_ByteOrder.h"
#include "runtime/VAK_Error.h"

#include <algorithm>

namespace {

enum Request : std::uint8_t { DirectionRequest = 17, InputRequest = 18, CounterRequest = 32 };

constexpr unsigned kDroppedFramesCode = 5;
constexpr std::uint32_t kAbortTimeout = 1000; // milliseconds

using Universe = VAK_KorVarnakNxpDevice::VAK_KorVarnakNxpDmxUniverse;

} // namespace

Universe::VAK_KorVarnakNxpDmxUniverse(unsigned index, VAK_KorVarnakNxpDevice* device,
                                      const VAK_DmxCapabilities& capabilities)
    : VAK_Object("VAK_KorVarnakNxpDevice::VAK_KorVarnakNxpDmxUniverse"),
      VAK_KorUsbDmxUniverse(index, device, capabilities), owner(device), size(capabilities.maximumChannelCount),
      tuning(device, static_cast<int>(index), static_cast<std::uint16_t>(size))
{
    if (device->getModel().universes.startAsOutputs) mode = Output;
}

bool Universe::sendDmx(const VAK_DmxSecurisedBuffer& frame)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false) || !isWorkingAs(Output) || !isKeyStreamReady()) return false;

    Frame bytes{};
    frame.getValues(bytes.data(), std::min(frame.size(), getChannelCount()));
    if (!encryptDmxBuffer(bytes.data(), size)) return false;
    if (transmit(bytes.data(), size)) return true;
    owner->frameLost = true;
    return false;
}

// Every reason to drop a frame must be found before it is enciphered. A frame on another line of the device counts too:
// if this one overtook it, the device would decipher each with the other's part of the key stream.
bool Universe::isKeyStreamReady()
{
    const auto isFrameLost = [this] { return owner->frameLost || device->getUsbTransfert()->isWriteLost(); };
    for (unsigned line = 0; line < device->getUniverseCount() && !isFrameLost(); ++line)
        if (!isEndpointFree(outputEndpoint(line))) return false;
    if (!isFrameLost()) return true;
    device->close(VAK_Device::Error);
    createError(VAK_CommunicationError);
    return false;
}

bool Universe::encryptDmxBuffer(std::uint8_t* buffer, std::size_t length)
{
    if (owner->getCipher().encrypt(buffer, length)) return true;
    logError("[VAK_KorVarnakNxpDevice::VAK_KorVarnakNxpDmxUniverse::sendDmx]encryptDmxBuffer failed");
    device->handleLastUsbError();
    return false;
}

bool Universe::getDmxIn(VAK_DmxSecurisedBuffer& frame)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false) || !isWorkingAs(Input)) return false;
    if (inputStartDue &&
        !device->writeControlTransfert({InputRequest, static_cast<std::uint16_t>(index + 1), 0, nullptr, 0})) {
        device->handleLastUsbError();
        return false;
    }
    inputStartDue = false;
    if (!readFrame(frame)) return false;
    ++frameCount;
    return true;
}

bool Universe::hasCapability(unsigned wantedMode)
{
    if (!VAK_KorUsbDmxUniverse::hasCapability(wantedMode)) return false;
    if (wantedMode != InputEvents) return true;
    VAK_MutexLocker locker(device);
    return device->checkTransferReady(false) && device->getUsbTransfert()->supportsAsyncTransfert();
}

bool Universe::setMode(int newMode)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false) || !isDeviceLive()) return false;
    if (newMode == mode) return true;
    if (!hasCapability(static_cast<unsigned>(newMode))) {
        createError(VAK_NotSupported);
        return false;
    }
    if (changeMode(newMode)) return true;
    // Its line would stay dark: the host opens the device again.
    device->handleLastUsbError();
    return false;
}

bool Universe::changeMode(int newMode)
{
    if (!stopInputEvents() || !requestMode(newMode)) return false;
    mode = newMode;
    inputStartDue = true;
    return owner->waitDeviceReady() && (newMode != InputEvents || startInputEvents());
}

bool Universe::requestMode(int newMode)
{
    const auto word = [](unsigned number) { return static_cast<std::uint16_t>(number); };
    if (owner->supportsUniverseModeRequest())
        return device->writeControlTransfert({kModeRequest, word(index), word(newMode), nullptr, 0});
    return device->writeControlTransfert({DirectionRequest, directionOf(newMode), 0, nullptr, 0});
}

bool Universe::startInputEvents()
{
    VAK_UsbTransfert* transfert = device->getUsbTransfert();
    if (!transfert) return false;
    VAK_MutexLocker locker(inputMutex);
    inputChannel = transfert->weak_from_this();
    return transfert->asyncBulkTransfert({inputEndpoint(), received.data(), size, 0});
}

bool Universe::stopInputEvents()
{
    {
        VAK_MutexLocker locker(inputMutex);
        inputChannel.reset();
    }
    VAK_UsbTransfert* transfert = device->getUsbTransfert();
    if (!transfert) return false;
    if (!transfert->isAsyncTransfertPending(inputEndpoint())) return true;
    if (!transfert->abortTransfert(inputEndpoint())) return false;
    if (transfert->waitAsyncTransfert(inputEndpoint(), kAbortTimeout)) return true;
    createError(VAK_TimeOut);
    return false;
}

bool Universe::onTransfertDone(std::uint8_t endpoint, std::int32_t status, std::uint32_t count)
{
    return endpoint != inputEndpoint() || status != VAK_NoError || onInputFrame(count);
}

bool Universe::onInputFrame(std::uint32_t count)
{
    Frame levels;
    bool goesOn = false;
    {
        VAK_MutexLocker locker(inputMutex);
        const std::shared_ptr<VAK_UsbTransfert> channel = inputChannel.lock();
        // When a read is pending, this completion dates from before the mode was set again.
        if (mode != InputEvents || !channel || channel->isAsyncTransfertPending(inputEndpoint())) return true;
        levels = received;
        goesOn = channel->asyncBulkTransfert({inputEndpoint(), received.data(), size, 0});
    }
    ++frameCount;
    dispatchDmxInBytes(device, static_cast<int>(index), 0, levels.data(), std::min(count, size));
    return goesOn;
}

std::uint16_t Universe::counterIndex() const
{
    return static_cast<std::uint16_t>(index << 8 | kDroppedFramesCode);
}

std::uint64_t Universe::getSkippedFrameCount()
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false)) return 0;
    if (!deviceCountsFrames) return skippedCount;
    if (!isDeviceLive()) return 0;

    std::uint8_t dropped[4] = {};
    if (device->readControlTransfert({CounterRequest, 0, counterIndex(), dropped, sizeof dropped}))
        return skippedCount + readLowByteFirst(dropped, sizeof dropped);
    if (lastError() == VAK_UsbPipeError) {
        createError(VAK_NoError);
        deviceCountsFrames = false;
    } else {
        device->handleLastUsbError();
    }
    return skippedCount;
}

void Universe::resetFrameCount()
{
    VAK_KorUsbDmxUniverse::resetFrameCount();
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false) || !isDeviceLive()) return;
    if (!device->writeControlTransfert({CounterRequest, 0, counterIndex(), nullptr, 0}) &&
        lastError() != VAK_UsbPipeError)
        device->handleLastUsbError();
}
