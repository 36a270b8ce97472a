#include "KorDevices/KorUsb/VAK_UsbSsaDevice.h"

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"
#include "KorDevices/models/MemoryTest.h"
#include "StandAlone/transfer/VAK_CRC.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Text.h"
#include "runtime/threads/VAK_Thread.h"

#include <array>

namespace {

constexpr std::uint8_t kWriteRequest = 3;
constexpr std::uint8_t kReadRequest = 4;
constexpr std::uint8_t kEraseRequest = 5;
constexpr std::uint8_t kRequest23 = 23;

// The value of a file request.
constexpr std::uint16_t kOpen = 0;
constexpr std::uint16_t kData = 1;
constexpr std::uint16_t kClose = 0xFFFF;

constexpr std::size_t kNameBlockSize = 32; // with the closing zero
constexpr std::uint32_t kChunkSize = 512;
constexpr std::uint32_t kPieceSize = 64;

// Milliseconds.
constexpr std::uint32_t kShortTimeout = 5000;
constexpr std::uint32_t kLongTimeout = 10000;
constexpr std::uint32_t kEraseTimeout = 28800;
constexpr int kRetryDelay = 100;
constexpr int kOpenAttempts = 3;

std::string writtenText(std::uint64_t written, std::uint64_t size)
{
    if (size != 0) return formatString("%4.2f %%", double(written) * 100 / double(size));
    return written != 0 ? std::to_string(written) + " bytes written " : "";
}

} // namespace

VAK_UsbSsaDevice::VAK_UsbSsaDevice(VAK_KorUsbDevice* device)
    : VAK_Object("VAK_UsbSsaDevice"), VAK_SSAForFileManagerDevices(device), device(device)
{
}

std::uint64_t VAK_UsbSsaDevice::getStorageSize()
{
    return device->readStorageSize();
}

bool VAK_UsbSsaDevice::checkFileTransfer(const std::string& path, std::uint64_t storageSize)
{
    if (storageSize == 0) return false; // the model has recorded why
    if (path.size() >= kNameBlockSize) return refuse(VAK_UsageError);
    return device->checkTransferReady(false);
}

bool VAK_UsbSsaDevice::sendName(std::uint8_t request, std::uint16_t value, std::uint16_t index, const std::string& path,
                                std::uint32_t timeout)
{
    std::array<char, kNameBlockSize> block{};
    path.copy(block.data(), block.size());
    return device->writeControlTransfert({request, value, index, block.data(), kNameBlockSize, nullptr, timeout});
}

bool VAK_UsbSsaDevice::writeFile(const std::string& path, std::istream& data, std::uint64_t size)
{
    VAK_MutexLocker locker(device);
    if (!checkFileTransfer(path, readMemorySize())) return false;
    VAK_FileManagerInterface::notifyWriteProgress(device, 0, 0, "Opening File for writing");
    std::uint16_t crc = VAK_CRC::kStart;
    if (!openFile(kWriteRequest, path, kLongTimeout)) {
        device->handleLastUsbError();
        return false;
    }
    if (!writeChunks(data, size, crc)) return false;
    VAK_FileManagerInterface::notifyWriteProgress(device, 0, 0, "Closing File ");
    return sendName(kWriteRequest, kClose, crc, path, kShortTimeout);
}

// A device whose storage is busy refuses for a moment, so only one that keeps refusing means it.
bool VAK_UsbSsaDevice::openFile(std::uint8_t request, const std::string& path, std::uint32_t timeout)
{
    for (int attempt = 1; !sendName(request, kOpen, 0, path, timeout); ++attempt) {
        if (!VAK_UsbTransfert::isWorthRepeating(lastError()) || attempt == kOpenAttempts) return false;
        VAK_Thread::sleep(kRetryDelay);
    }
    return true;
}

bool VAK_UsbSsaDevice::writeChunks(std::istream& data, std::uint64_t size, std::uint16_t& crc)
{
    std::uint64_t written = 0;
    while (!data.eof()) {
        std::array<char, kChunkSize> chunk;
        data.read(chunk.data(), chunk.size());
        // Closing the file would confirm what is only its beginning.
        if (data.fail() && !data.eof()) return refuse(VAK_InputOutputError);
        const auto length = std::uint32_t(data.gcount());
        crc = VAK_CRC::compute(chunk.data(), length, crc);
        written += length;
        VAK_FileManagerInterface::notifyWriteProgress(device, std::uint32_t(written), std::uint32_t(size),
                                                      "Writing... " + writtenText(written, size));
        if (length > 0 &&
            !device->writeControlTransfert({kWriteRequest, kData, 0, chunk.data(), length, nullptr, kLongTimeout}))
            return false;
    }
    return true;
}

bool VAK_UsbSsaDevice::readFile(const std::string& path, VAK_ByteArray& data)
{
    VAK_MutexLocker locker(device);
    data.clear();
    const std::uint64_t storageSize = readMemorySize();
    if (!checkFileTransfer(path, storageSize)) return false;
    VAK_FileManagerInterface::notifyReadProgress(device, 0, 0, "Opening File " + path + " for reading");
    if (!openFile(kReadRequest, path, kShortTimeout)) {
        if (lastError() == VAK_UsbPipeError) return refuse(VAK_FileNotFound);
        device->handleLastUsbError();
        return false;
    }
    if (readPieces(path, storageSize, data)) return true;
    data.clear();
    return false;
}

bool VAK_UsbSsaDevice::readPiece(std::uint8_t* piece, std::uint32_t& length)
{
    const VAK_UsbControlRequest request{kReadRequest, kData, 0, piece, kPieceSize, &length, kLongTimeout};
    if (device->readControlTransfert(request)) return true;
    // Some firmware ends a file of whole pieces by refusing the next one, as often as it is asked. When there is more
    // after all, a piece may be missing.
    if (lastError() == VAK_UsbPipeError) {
        if (device->readControlTransfert(request)) return length == 0 || refuse(VAK_CommunicationError);
        length = 0;
        if (lastError() == VAK_UsbPipeError) return true;
    }
    device->handleLastUsbError();
    return false;
}

bool VAK_UsbSsaDevice::readPieces(const std::string& path, std::uint64_t storageSize, VAK_ByteArray& data)
{
    std::uint32_t length = 0;
    do {
        std::array<std::uint8_t, kPieceSize> piece;
        if (!readPiece(piece.data(), length)) return false;
        data.insert(data.end(), piece.begin(), piece.begin() + length);
        if (data.size() > storageSize) return refuse(VAK_CommunicationError);
        const auto received = std::uint32_t(data.size());
        VAK_DmxComputedStandAloneInterface::notifyReadProgress(device, received, 0,
                                                               "Read " + std::to_string(received) + "Bytes");
        VAK_FileManagerInterface::notifyReadProgress(device, received, 0, "Reading File" + path);
    } while (length == kPieceSize);
    return true;
}

bool VAK_UsbSsaDevice::sendStorageCommand(std::uint8_t request, std::uint32_t timeout)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false)) return false;
    if (device->sendCommand(request, 0, timeout)) return true;
    device->handleLastUsbError();
    return false;
}

bool VAK_UsbSsaDevice::vendorCommand23()
{
    return sendStorageCommand(kRequest23, kLongTimeout);
}

bool VAK_UsbSsaDevice::eraseStorage()
{
    return sendStorageCommand(kEraseRequest, kEraseTimeout);
}

bool VAK_UsbSsaDevice::startTest()
{
    return startMemoryTest(*device);
}

bool VAK_UsbSsaDevice::stopTest()
{
    return stopMemoryTest(*device);
}
