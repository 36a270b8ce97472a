#include "KorDevices/KorUsb/bootloader/VAK_KorUsbCipherBootloaderDevice.h"

#include "KorDevices/models/ModelDescription.h"
#include "devices/kor/VAK_UsbRequests.h"
#include "runtime/VAK_ByteOrder.h"
#include "runtime/VAK_Error.h"

namespace {

enum Request : std::uint8_t {
    ProductionPageRequest = 22,
    HeaderRequest = 34,
    ChipIdRequest = 35,
    SerialNumberRequest = 36
};

constexpr int kAttempts = 3;
constexpr std::uint32_t kHeaderTimeout = 60000; // milliseconds
constexpr std::size_t kWordSize = 4;

} // namespace

VAK_KorUsbCipherBootloaderDevice::VAK_KorUsbCipherBootloaderDevice(const ModelDescription& model,
                                                                   std::shared_ptr<VAK_UsbTransfert> transfert)
    : VAK_Object(model.bootloader.className), VAK_KorUsbBootloaderDevice(model, std::move(transfert))
{
}

int VAK_KorUsbCipherBootloaderDevice::getCipherAlgorithm() const
{
    return model.bootloader.protocol == ModelDescription::FlashProtocol::PolledCipher1 ? 1 : 0;
}

std::uint32_t VAK_KorUsbCipherBootloaderDevice::getSerialNumber()
{
    VAK_MutexLocker locker(this);
    if (serialNumber) return *serialNumber;
    std::uint8_t bytes[kWordSize] = {};
    if (!readControl({SerialNumberRequest, 0, 0, bytes, sizeof bytes})) {
        handleUsbError();
        return 0;
    }
    serialNumber = static_cast<std::uint32_t>(readLowByteFirst(bytes, sizeof bytes));
    return *serialNumber;
}

bool VAK_KorUsbCipherBootloaderDevice::readChipId(ChipId& id)
{
    VAK_MutexLocker locker(this);
    std::uint8_t bytes[sizeof(ChipId)] = {};
    if (!readControl({ChipIdRequest, 0, 0, bytes, sizeof bytes})) {
        handleUsbError();
        return false;
    }
    for (std::size_t word = 0; word < id.size(); ++word)
        id[word] = static_cast<std::uint32_t>(readLowByteFirst(bytes + word * kWordSize, kWordSize));
    return true;
}

bool VAK_KorUsbCipherBootloaderDevice::writeImage(VAK_FirmwareChannel channel)
{
    const VAK_FirmwareSet& firmware = model.firmware;
    return writeCrypedFlashBuffer(firmware.getHeader(channel), kFirmwarePageRequest, firmware.getImage(channel).size,
                                  firmware.getBytes(channel), kUpdateText);
}

bool VAK_KorUsbCipherBootloaderDevice::writeProduction(const std::uint8_t* header, std::vector<std::uint8_t> data)
{
    VAK_MutexLocker locker(this);
    return writeCrypedFlashBuffer(header, ProductionPageRequest, static_cast<std::uint32_t>(data.size()), data.data(),
                                  "Production Progress");
}

bool VAK_KorUsbCipherBootloaderDevice::writeCrypedFlashBuffer(const std::uint8_t* header, std::uint8_t request,
                                                              std::uint32_t size, const std::uint8_t* data,
                                                              const std::string& text)
{
    void* headerBytes = const_cast<std::uint8_t*>(header); // written data is only read
    for (int attemptsLeft = kAttempts; attemptsLeft > 0; --attemptsLeft) {
        notifyProgress(0, 0, "Initialize Communication");
        if (!writeControl({HeaderRequest, 0, 0, headerBytes, model.firmware.headerSize, nullptr, kHeaderTimeout})) {
            logFailure("Send C2 failed error num:", attemptsLeft);
            continue;
        }
        // A boot loader that can't tell its status may still take the pages; one that stays busy won't.
        if (!waitDeviceReady(kHeaderTimeout) && lastError() == VAK_TimeOut) return false;
        if (writeFlashBuffer(request, size, data, text)) return true;
        logFailure("Error during writeFlash: ", attemptsLeft);
        if (attemptsLeft > 1) notifyProgress(0, 0, "Flash writing failled, will try again");
    }
    handleUsbError();
    return false;
}

bool VAK_KorUsbCipherBootloaderDevice::writeFlashBuffer(std::uint8_t request, std::uint32_t size,
                                                        const std::uint8_t* data, const std::string& text)
{
    const std::uint32_t wholePages = size / kPageSize;
    for (std::uint32_t page = 0; page * kPageSize < size; ++page) {
        if (page < wholePages && !text.empty()) notifyProgress(page, wholePages - 1, text);
        if (!writePage(request, page * kPageSize, size, data)) return false;
    }
    return true;
}

void VAK_KorUsbCipherBootloaderDevice::logFailure(const char* text, int attemptsLeft)
{
    logError("[VAK_KorUsbCipherBootloaderDevice<CIPHER_ALGO>::writeCrypedFlashBuffer] " + std::string(text) +
             std::to_string(lastError()) + "try again :" + std::to_string(attemptsLeft));
}
