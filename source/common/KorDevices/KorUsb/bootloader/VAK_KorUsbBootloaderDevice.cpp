#include "KorDevices/KorUsb/bootloader/VAK_KorUsbBootloaderDevice.h"

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"
#include "KorDevices/KorUsb/bootloader/VAK_KorUsbAsyncCipherBootloaderDevice.h"
#include "KorDevices/KorUsb/transport/VAK_KorUsbBus.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_Thread.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::uint8_t kRestartRequest = 1;
constexpr int kPageTries = 3;
constexpr std::uint32_t kPageTimeout = 5000; // milliseconds
constexpr int kPauseAfterStall = 1000;
constexpr int kRestartTries = 3;
constexpr int kPauseAfterRestart = 200; // in which it leaves the bus

bool refuse()
{
    createError(VAK_NotSupported);
    return false;
}

} // namespace

std::unique_ptr<VAK_UsbDevice> VAK_KorUsbBootloaderDevice::create(const ModelDescription& model,
                                                                  std::shared_ptr<VAK_UsbTransfert> transfert)
{
    using Protocol = ModelDescription::FlashProtocol;
    switch (model.bootloader.protocol) {
    case Protocol::None: // it can only be restarted
    case Protocol::Plain:
        return std::make_unique<VAK_KorUsbBootloaderDevice>(model, std::move(transfert));
    case Protocol::Cipher:
        return std::make_unique<VAK_KorUsbCipherBootloaderDevice>(model, std::move(transfert));
    case Protocol::PolledCipher:
    case Protocol::PolledCipher1:
        return std::make_unique<VAK_KorUsbAsyncCipherBootloaderDevice>(model, std::move(transfert));
    }
    return nullptr;
}

VAK_KorUsbBootloaderDevice::VAK_KorUsbBootloaderDevice(const ModelDescription& model,
                                                       std::shared_ptr<VAK_UsbTransfert> transfert)
    : VAK_Object(model.bootloader.className), model(model), transfert(std::move(transfert))
{
    offerInterface(VAK_UsbInterfaceId, static_cast<VAK_UsbInterface*>(this), Availability::Always);
    offerInterface(VAK_BootloaderInterfaceId, static_cast<VAK_BootloaderInterface*>(this),
                   Availability::WhileCommunicating);
}

bool VAK_KorUsbBootloaderDevice::connect(bool)
{
    if (transfert) return transfert->open();
    createError(VAK_InvalidUsbTransfer);
    return false;
}

void VAK_KorUsbBootloaderDevice::close(int newState)
{
    VAK_MutexLocker locker(this);
    if (transfert && (newState == Closed || newState == Error || newState == Disconnected || newState == Busy))
        transfert->close();
    VAK_UsbDevice::close(newState);
}

void VAK_KorUsbBootloaderDevice::setUsbTransfert(std::shared_ptr<VAK_UsbTransfert> newTransfert)
{
    VAK_MutexLocker locker(this);
    transfert = std::move(newTransfert);
    if (transfert && getState() == Disconnected) close(Closed);
}

int VAK_KorUsbBootloaderDevice::getProductType()
{
    return model.bootloader.productType;
}

std::string VAK_KorUsbBootloaderDevice::getUniqueId()
{
    return VAK_KorDevice::makeUniqueId(getProductType(), getSerialNumber());
}

int VAK_KorUsbBootloaderDevice::getBusType()
{
    return VAK_UsbBus;
}

std::string VAK_KorUsbBootloaderDevice::getSvgPicture()
{
    return model.picture ? model.picture : VAK_UsbDevice::getSvgPicture();
}

std::int32_t VAK_KorUsbBootloaderDevice::getVendorId()
{
    return VAK_KorUsbBus::kMakerVendorId;
}

std::int32_t VAK_KorUsbBootloaderDevice::getProductId()
{
    return model.bootloader.productId;
}

std::string VAK_KorUsbBootloaderDevice::getPath()
{
    VAK_MutexLocker locker(this);
    return checkTransfert("VAK_KorUsbBootloaderDevice::getPath") ? transfert->getPath() : std::string();
}

std::string VAK_KorUsbBootloaderDevice::getUsbDescriptorProductName()
{
    VAK_MutexLocker locker(this);
    if (!checkTransfert("VAK_KorUsbDevice::getUsbDescriptorProductName")) return {};
    return transfert->getUsbDescriptorProductName();
}

bool VAK_KorUsbBootloaderDevice::checkTransfert(const char* operation)
{
    if (transfert) return true;
    logError("[" + std::string(operation) + "]try to use a null usbTranfert");
    createError(VAK_InvalidUsbTransfer);
    return false;
}

std::uint16_t VAK_KorUsbBootloaderDevice::getImageVersion(VAK_FirmwareChannel channel)
{
    return model.firmware.getImage(channel).version;
}

std::int64_t VAK_KorUsbBootloaderDevice::getImageBuildTime(VAK_FirmwareChannel channel)
{
    return model.firmware.getImage(channel).buildTime;
}

std::string VAK_KorUsbBootloaderDevice::getFirmwareChannelName(VAK_FirmwareChannel channel)
{
    return model.bootloader.channelNames(static_cast<int>(channel));
}

std::int32_t VAK_KorUsbBootloaderDevice::getCipherIndex()
{
    return model.bootloader.cipherIndex;
}

std::uint32_t VAK_KorUsbBootloaderDevice::getSerialNumber()
{
    createError(VAK_NotSupported);
    return 0;
}

bool VAK_KorUsbBootloaderDevice::readChipId(ChipId&)
{
    return refuse();
}

bool VAK_KorUsbBootloaderDevice::writeProduction(const std::uint8_t*, std::vector<std::uint8_t>)
{
    return refuse();
}

bool VAK_KorUsbBootloaderDevice::updateFirmware(VAK_FirmwareChannel channel)
{
    VAK_MutexLocker locker(this);
    if (model.bootloader.protocol == ModelDescription::FlashProtocol::None) return refuse();
    return model.firmware.checkWritable(channel) && writeImage(channel);
}

bool VAK_KorUsbBootloaderDevice::writeImage(VAK_FirmwareChannel channel)
{
    return writeFlashBuffer(kFirmwarePageRequest, model.firmware.getImage(channel).size,
                            model.firmware.getBytes(channel), kUpdateText);
}

bool VAK_KorUsbBootloaderDevice::writeFlashBuffer(std::uint8_t request, std::uint32_t size, const std::uint8_t* data,
                                                  const std::string& text)
{
    const std::uint32_t pages = size / kPageSize;
    bool written = true;
    for (std::uint32_t page = 0; written && page < pages; ++page) {
        notifyProgress(page, pages, text);
        written = writePageWithRetries(request, page * kPageSize, size, data);
    }
    if (written && size % kPageSize != 0) written = writePage(request, pages * kPageSize, size, data);
    if (!written) handleUsbError();
    return written;
}

bool VAK_KorUsbBootloaderDevice::writePageWithRetries(std::uint8_t request, std::uint32_t address, std::uint32_t size,
                                                      const std::uint8_t* data)
{
    for (int attempt = 0; attempt < kPageTries; ++attempt) {
        if (writePage(request, address, size, data)) return true;
        if (!VAK_UsbTransfert::isWorthRepeating(lastError())) return false;
        VAK_Thread::sleep(kPauseAfterStall);
    }
    return false;
}

bool VAK_KorUsbBootloaderDevice::writePage(std::uint8_t request, std::uint32_t address, std::uint32_t size,
                                           const std::uint8_t* data)
{
    std::array<std::uint8_t, kPageSize> page{};
    std::copy_n(data + address, std::min(kPageSize, size - address), page.begin());
    return writeControl({request, static_cast<std::uint16_t>(address), static_cast<std::uint16_t>(address >> 16),
                         page.data(), kPageSize, nullptr, kPageTimeout});
}

bool VAK_KorUsbBootloaderDevice::restartDevice(bool hotPlugExpected)
{
    VAK_MutexLocker locker(this);
    if (!checkReady()) return false;
    if (!hotPlugExpected) transfert->expectRestart();
    for (int attempt = 0; attempt < kRestartTries; ++attempt) {
        std::uint8_t data = 0;
        if (writeControl({kRestartRequest, 0, 0, &data, sizeof data})) return true;
        // It may leave the bus before it has replied. One that is still there is asked again.
        if (lastError() == VAK_DeviceDisconnected) return true;
        VAK_Thread::sleep(kPauseAfterRestart);
    }
    transfert->cancelRestart();
    handleUsbError();
    return false;
}

bool VAK_KorUsbBootloaderDevice::restartIntoApplication(bool hotPlugExpected, VAK_Device* application)
{
    auto* device = dynamic_cast<VAK_KorUsbDevice*>(application);
    if (!device) {
        createError(VAK_InvalidArgument);
        return false;
    }
    device->expectHardware();
    if (!restartDevice(hotPlugExpected)) return false;
    close(Closed);
    setUsbTransfert(nullptr);
    return device->reloadUsbTransfert();
}

bool VAK_KorUsbBootloaderDevice::checkReady()
{
    if (isCommunicationOpen() && transfert) return true;
    createError(isCommunicationOpen() ? VAK_InvalidUsbTransfer : VAK_DeviceNotOpen);
    return false;
}

bool VAK_KorUsbBootloaderDevice::readControl(const VAK_UsbControlRequest& request)
{
    return checkReady() && transfert->readWholeAnswer(request);
}

bool VAK_KorUsbBootloaderDevice::writeControl(const VAK_UsbControlRequest& request)
{
    return checkReady() && transfert->writeControlTransfert(request);
}

void VAK_KorUsbBootloaderDevice::handleUsbError()
{
    const std::int32_t error = lastError();
    if (error != VAK_DeviceDisconnected && error != VAK_InternalUsbError && error != VAK_UsbPipeError) return;
    close(Disconnected);
    createError(error);
}
