#include "KorDevices/KorUsb/VAK_UsbCsaDevice.h"

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"
#include "KorDevices/models/MemoryTest.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_Thread.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::uint8_t kMemoryRequest = 21;
constexpr std::uint8_t kInformationRequest = 32;
constexpr std::uint16_t kMemorySizeIndex = 4;

constexpr std::uint32_t kPageSize = 256;
constexpr std::uint32_t kBlockSize = 64;
constexpr std::uint32_t kImageSizeAt = 4; // in the image: its size in KiB, rounded down
constexpr int kWriteAttempts = 3;
constexpr int kRetryDelay = 200;

VAK_UsbControlRequest memoryRequest(std::uint32_t offset, void* data, std::uint32_t length)
{
    return {kMemoryRequest, std::uint16_t(offset), std::uint16_t(offset >> 16), data, length};
}

} // namespace

VAK_UsbCsaDevice::VAK_UsbCsaDevice(VAK_KorUsbDevice* device) : VAK_Object("UsbCsaDevice"), device(device)
{
    device->offerInterface(InterfaceId, this);
}

std::uint64_t VAK_UsbCsaDevice::readMemorySize()
{
    VAK_MutexLocker locker(device);
    std::uint8_t size[4] = {};
    if (!device->checkTransferReady(false) ||
        !device->readControlTransfert({kInformationRequest, 0, kMemorySizeIndex, size, sizeof size}))
        return 0;
    return readLowByteFirst(size, sizeof size);
}

bool VAK_UsbCsaDevice::startTest()
{
    return startMemoryTest(*device);
}

bool VAK_UsbCsaDevice::stopTest()
{
    return stopMemoryTest(*device);
}

bool VAK_UsbCsaDevice::writeShowImage(const VAK_ByteArray& image)
{
    VAK_MutexLocker locker(device);
    if (device->getMode() != VAK_KorUsbDevice::LiveDmx) return refuse(VAK_OperationNotPermitted);
    return writeFlash(std::uint32_t(image.size()), image.data());
}

bool VAK_UsbCsaDevice::writeFlash(std::uint32_t length, const std::uint8_t* bytes)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false)) return false;
    beginChange();
    for (int attempt = 0; attempt < kWriteAttempts; ++attempt) {
        if (writePages(length, bytes)) return true;
        if (!VAK_UsbTransfert::isWorthRepeating(lastError())) break;
        VAK_Thread::sleep(kRetryDelay);
    }
    // Only now: it closes the device, which would leave nothing to try again with.
    device->handleLastUsbError();
    return false;
}

bool VAK_UsbCsaDevice::writePages(std::uint32_t length, const std::uint8_t* bytes)
{
    const std::uint32_t wholePages = length / kPageSize;
    for (std::uint32_t number = 0; number <= wholePages; ++number) {
        notifyWriteProgress(device, number, wholePages, "Writing Flash");
        const std::uint32_t offset = number * kPageSize;
        if (offset == length) break;
        std::array<std::uint8_t, kPageSize> page{};
        std::copy_n(bytes + offset, std::min(kPageSize, length - offset), page.begin());
        if (!device->writeControlTransfert(memoryRequest(offset, page.data(), kPageSize))) return false;
    }
    return true;
}

bool VAK_UsbCsaDevice::readShowImage(VAK_ByteArray& image)
{
    VAK_MutexLocker locker(device);
    std::uint8_t kibibytes = 0;
    if (!device->checkTransferReady(false) || !readBlock(kImageSizeAt, 1, &kibibytes)) return false;
    image.assign((kibibytes + 1) * 1024, 0);
    return readFlash(std::uint32_t(image.size()), image.data());
}

bool VAK_UsbCsaDevice::readFlash(std::uint32_t length, std::uint8_t* bytes)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false)) return false;
    const std::uint32_t wholeBlocks = length / kBlockSize;
    for (std::uint32_t number = 0; number <= wholeBlocks; ++number) {
        notifyReadProgress(device, number, wholeBlocks, "Reading Flash");
        const std::uint32_t offset = number * kBlockSize;
        if (offset < length && !readBlock(offset, std::min(kBlockSize, length - offset), bytes + offset)) return false;
    }
    return true;
}

bool VAK_UsbCsaDevice::readBlock(std::uint32_t offset, std::uint32_t length, std::uint8_t* bytes)
{
    if (device->readControlTransfert(memoryRequest(offset, bytes, length))) return true;
    device->handleLastUsbError();
    return false;
}
