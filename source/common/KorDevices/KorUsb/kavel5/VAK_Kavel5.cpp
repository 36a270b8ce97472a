#include "KorDevices/KorUsb/kavel5/VAK_Kavel5.h"

#include "KorDevices/KorUsb/kavel5/VAK_Kavel5DmxUniverse.h"
#include "runtime/VAK_ByteOrder.h"

namespace {

enum Request : std::uint8_t {
    PortsRequest = 23,
    ButtonsRequest = 25,
    ModeRequest = 34,
    AreaAddressRequest = 35,
    MemoryRequest = 36
};

constexpr std::uint32_t kHardwareWord = 0xCAFE;
constexpr std::uint32_t kChunkSize = 1024;
constexpr std::uint16_t kMemoryIndex = 1;

// Milliseconds
constexpr std::uint32_t kMemoryTimeout = 2000;
constexpr int kChunkPause = 10;
constexpr std::uint32_t kModeTimeout = 5000;

bool refuse()
{
    createError(VAK_NotSupported);
    return false;
}

} // namespace

VAK_Kavel5::VAK_Kavel5(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel5"), EarlyUsbDevice(std::move(transfert), bus), VAK_UsbIoPortDevice<2>(this)
{
}

// The universes go after this part of the device, which their thread uses.
VAK_Kavel5::~VAK_Kavel5()
{
    stopReceiving();
}

void VAK_Kavel5::close(int newState)
{
    VAK_MutexLocker locker(this);
    stopReceiving();
    EarlyUsbDevice::close(newState);
}

void VAK_Kavel5::stopReceiving()
{
    if (VAK_Kavel5DmxUniverse* line = inputLine) line->stopReceiving();
}

std::unique_ptr<VAK_DmxUniverse> VAK_Kavel5::makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities)
{
    auto universe = std::make_unique<VAK_Kavel5DmxUniverse>(index, this, capabilities);
    if (capabilities.input) inputLine = universe.get();
    return universe;
}

bool VAK_Kavel5::setMode(int mode)
{
    VAK_MutexLocker locker(this);
    if (sendCommand(ModeRequest, static_cast<std::uint16_t>(mode), kModeTimeout)) return KorModel::setMode(mode);
    handleLastUsbError();
    return false;
}

bool VAK_Kavel5::refresh()
{
    VAK_MutexLocker locker(this);
    return checkTransferReady(false) && readControlTransfert({PortsRequest, 0, 0, &states[PortsByte], 1}) &&
           readControlTransfert({ButtonsRequest, 0, 0, &states[ButtonsByte], 1});
}

bool VAK_Kavel5::writeParameterBlock(const void*, std::size_t)
{
    return refuse();
}

bool VAK_Kavel5::readParameterBlock(void*, std::size_t)
{
    return refuse();
}

bool VAK_Kavel5::readIdentity(Identity& identity)
{
    identity.hardwareWord = kHardwareWord;
    return readParameterAreaAddress() && readAreaWord(kSerialNumber, identity.serialNumber) &&
           readAreaField(kIdentityBlock, identityBlock.data()) && readAreaWord(kAreaWord48, identity.deviceWord);
}

bool VAK_Kavel5::readParameterAreaAddress()
{
    std::uint8_t answer[2] = {};
    if (!readControlTransfert({AreaAddressRequest, 0, 0, answer, sizeof answer})) {
        handleLastUsbError();
        return false;
    }
    parameterAreaAddress = wordFromBytes(answer[0], answer[1], HighByteFirst);
    return true;
}

bool VAK_Kavel5::readAreaField(const AreaField& field, void* buffer)
{
    return readMemory(parameterAreaAddress + field.offset, field.readSize, buffer);
}

bool VAK_Kavel5::writeAreaField(const AreaField& field, const void* data)
{
    return writeMemory(parameterAreaAddress + field.offset, field.writeSize, data);
}

bool VAK_Kavel5::readAreaWord(const AreaField& field, std::uint32_t& word)
{
    std::uint8_t bytes[sizeof word] = {};
    if (!readAreaField(field, bytes)) return false;
    word = static_cast<std::uint32_t>(readLowByteFirst(bytes, sizeof bytes));
    return true;
}

bool VAK_Kavel5::readMemory(std::uint32_t address, std::uint32_t length, void* buffer)
{
    return moveMemory(&VAK_KorUsbDevice::readControlTransfert, address, length, buffer);
}

bool VAK_Kavel5::writeMemory(std::uint32_t address, std::uint32_t length, const void* data)
{
    return moveMemory(&VAK_KorUsbDevice::writeControlTransfert, address, length, const_cast<void*>(data));
}

bool VAK_Kavel5::moveMemory(Transfer transfer, std::uint32_t address, std::uint32_t length, void* buffer)
{
    VAK_MutexLocker locker(this);
    if (!checkCommunication()) return false;
    for (std::uint32_t done = 0; done < length; done += kChunkSize) {
        const std::uint32_t size = std::min(kChunkSize, length - done);
        const auto word = static_cast<std::uint16_t>((address + done) / 2); // wraps at 128 KiB
        std::uint8_t* chunk = static_cast<std::uint8_t*>(buffer) + done;
        if (!(this->*transfer)({MemoryRequest, word, kMemoryIndex, chunk, size, nullptr, kMemoryTimeout})) {
            handleLastUsbError();
            return false;
        }
        if (size == kChunkSize) VAK_Thread::sleep(kChunkPause);
    }
    return true;
}
