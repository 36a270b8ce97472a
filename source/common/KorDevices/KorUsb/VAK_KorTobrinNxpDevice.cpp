#include "KorDevices/KorUsb/VAK_KorTobrinNxpDevice.h"

#include "KorDevices/KorUsb/bootloader/VAK_BootloaderInterface.h"
#include "devices/dmx/VAK_DmxTuning.h"
#include "runtime/VAK_Error.h"

#include <algorithm>

namespace {

enum Request : std::uint8_t { DirectionRequest = 17, InputRequest = 18 };

constexpr std::uint64_t kFrameInterval = 25; // milliseconds

constexpr std::uint32_t kParameterAreaSize = 256;
using ParameterArea = std::array<std::uint8_t, kParameterAreaSize>;

ParameterArea padded(const void* block, std::size_t length)
{
    ParameterArea area{};
    std::copy_n(static_cast<const std::uint8_t*>(block), std::min(length, area.size()), area.begin());
    return area;
}

} // namespace

VAK_KorTobrinNxpDevice::VAK_KorTobrinNxpDevice(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_KorTobrinNxpDevice"), VAK_KorRtc(this), VAK_KorUsbDevice(std::move(transfert), bus),
      VAK_UsbRtc(this)
{
}

bool VAK_KorTobrinNxpDevice::restart(bool hotPlugExpected, bool waitForDevice)
{
    if (VAK_KorUsbDevice::restart(hotPlugExpected, waitForDevice)) return true;
    return lastError() == VAK_NotSupported && pRestart(hotPlugExpected, waitForDevice);
}

bool VAK_KorTobrinNxpDevice::pRestart(bool hotPlugExpected, bool waitForDevice)
{
    Bootloader bootloader = openBootloader(hotPlugExpected);
    if (!bootloader.device) return false;
    if (!bootloader.firmware->restartDevice(false)) return leaveToHost(lastError());
    bootloader.device.reset();
    return !waitForDevice || reloadUsbTransfert();
}

bool VAK_KorTobrinNxpDevice::writeLargeParameterBlock(const void* data, std::size_t length)
{
    VAK_MutexLocker locker(this);
    ParameterArea area = padded(data, length);
    for (std::uint16_t offset = 0; offset < area.size(); offset += kPieceSize)
        if (!writeControlTransfert({kParametersRequest, offset, 0, area.data() + offset, kPieceSize})) {
            handleLastUsbError();
            return false;
        }
    return true;
}

bool VAK_KorTobrinNxpDevice::writePaddedParameterBlock(const void* data, std::size_t length)
{
    VAK_MutexLocker locker(this);
    if (!checkTransferReady(false)) return false;
    if (length > kParameterAreaSize) {
        createError(VAK_InternalError);
        return false;
    }
    ParameterArea area = padded(data, length);
    return writeControlTransfert({kParametersRequest, 0, 0, area.data(), kParameterAreaSize});
}

bool VAK_KorTobrinNxpDevice::readLargeParameterBlock(void* buffer, std::size_t length)
{
    VAK_MutexLocker locker(this);
    if (readInPieces(kParametersRequest, 0, static_cast<std::uint32_t>(length), buffer, 1)) return true;
    handleLastUsbError();
    return false;
}

VAK_KorTobrinNxpDevice::VAK_KorTobrinNxpDmxUniverse::VAK_KorTobrinNxpDmxUniverse(
    unsigned index, VAK_KorTobrinNxpDevice* device, const VAK_DmxCapabilities& capabilities,
    std::unique_ptr<VAK_DmxTuning> tuning)
    : VAK_Object("VAK_KorTobrinNxpDevice::VAK_KorTobrinNxpDmxUniverse"),
      VAK_KorUsbDmxUniverse(index, device, capabilities), tuning(std::move(tuning))
{
}

VAK_KorTobrinNxpDevice::VAK_KorTobrinNxpDmxUniverse::~VAK_KorTobrinNxpDmxUniverse() = default;

bool VAK_KorTobrinNxpDevice::VAK_KorTobrinNxpDmxUniverse::sendDmx(const VAK_DmxSecurisedBuffer& frame)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false)) return false;
    if (sinceFrame.elapsedMilliseconds() < kFrameInterval) {
        createError(VAK_TryAgain);
        ++skippedCount;
        return true;
    }
    sinceFrame.restart();
    if (!isWorkingAs(Output)) return false;
    fillPackets(frame);
    return writeFrame(packets.data(), packets.size());
}

void VAK_KorTobrinNxpDevice::VAK_KorTobrinNxpDmxUniverse::fillPackets(const VAK_DmxSecurisedBuffer& frame)
{
    const unsigned slotCount = std::min(frame.size(), getChannelCount());
    packets.fill(0);
    for (unsigned packet = 0; packet < kPacketCount; ++packet) {
        std::uint8_t* bytes = packets.data() + packet * kPacketSize;
        const unsigned firstSlot = packet * kSlotsPerPacket;
        bytes[0] = static_cast<std::uint8_t>(packet);
        if (firstSlot < slotCount)
            frame.getValues(firstSlot, bytes + 1, std::min(kSlotsPerPacket, slotCount - firstSlot));
    }
    packets.back() = 0xFF;
}

bool VAK_KorTobrinNxpDevice::VAK_KorTobrinNxpDmxUniverse::getDmxIn(VAK_DmxSecurisedBuffer& frame)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false) || !isWorkingAs(Input)) return false;
    if (device->sendCommand(InputRequest, static_cast<std::uint16_t>(index + 1))) return readFrame(frame);
    device->handleLastUsbError();
    return false;
}

bool VAK_KorTobrinNxpDevice::VAK_KorTobrinNxpDmxUniverse::hasCapability(unsigned wantedMode)
{
    return wantedMode != InputEvents && VAK_KorUsbDmxUniverse::hasCapability(wantedMode);
}

bool VAK_KorTobrinNxpDevice::VAK_KorTobrinNxpDmxUniverse::setMode(int newMode)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false) || !isDeviceLive()) return false;
    if (newMode == mode) return true;
    if (!hasCapability(static_cast<unsigned>(newMode))) {
        createError(VAK_NotSupported);
        return false;
    }
    if (!device->sendCommand(DirectionRequest, directionOf(newMode))) {
        device->handleLastUsbError();
        return false;
    }
    mode = newMode;
    return true;
}

VAK_DmxTuning* VAK_KorTobrinNxpDevice::VAK_KorTobrinNxpDmxUniverse::getDmxTuning()
{
    return tuning ? tuning.get() : VAK_KorUsbDmxUniverse::getDmxTuning();
}

VAK_KorTobrinNxpDevice::VAK_Kavel7UsbDmxUniverse::VAK_Kavel7UsbDmxUniverse(unsigned index,
                                                                           VAK_KorTobrinNxpDevice* device,
                                                                           const VAK_DmxCapabilities& capabilities,
                                                                           std::unique_ptr<VAK_DmxTuning> tuning)
    : VAK_Object("VAK_KorTobrinNxpDevice::VAK_Kavel7UsbDmxUniverse"),
      VAK_KorTobrinNxpDmxUniverse(index, device, capabilities, std::move(tuning))
{
}

bool VAK_KorTobrinNxpDevice::VAK_Kavel7UsbDmxUniverse::getDmxIn(VAK_DmxSecurisedBuffer& frame)
{
    VAK_MutexLocker locker(device);
    return device->checkTransferReady(false) && readFrame(frame);
}
