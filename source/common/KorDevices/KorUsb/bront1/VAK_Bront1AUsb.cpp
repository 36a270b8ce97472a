#include "KorDevices/KorUsb/bront1/VAK_Bront1AUsb.h"

#include "KorDevices/KorUsb/bootloader/VAK_KorUsbBootloaderDevice.h"
#include "KorDevices/models/bront1/Bront1Models.h"

namespace {

// Null when the descriptor tells no serial number.
const ModelDescription* findModel(VAK_UsbTransfert& transfert)
{
    constexpr std::uint32_t firstFullModel = 1000;
    if (!transfert.open()) return nullptr;
    bool readable = false;
    const std::uint32_t serialNumber = transfert.getSerialNumber(&readable);
    transfert.close();
    if (!readable) return nullptr;
    return serialNumber < firstFullModel ? &Models::kBront1A1K : &Models::kBront1A;
}

} // namespace

std::unique_ptr<VAK_UsbDevice> VAK_Bront1AUsb::create(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
{
    const ModelDescription* model = findModel(*transfert);
    if (!model) return nullptr;
    if (model == &Models::kBront1A1K) return std::make_unique<VAK_Bront1A1KUsb>(std::move(transfert), bus);
    return std::make_unique<VAK_Bront1AUsb>(std::move(transfert), bus);
}

std::unique_ptr<VAK_UsbDevice> VAK_Bront1AUsb::createBootloader(std::shared_ptr<VAK_UsbTransfert> transfert)
{
    const ModelDescription* model = findModel(*transfert);
    return VAK_KorUsbBootloaderDevice::create(model ? *model : Models::kBront1A, std::move(transfert));
}

VAK_Bront1AUsb::VAK_Bront1AUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Bront1AUsb"), KorModel(Models::kBront1A), VAK_KorRtc(this),
      VAK_Bront1Usb(std::move(transfert), bus)
{
}

VAK_Bront1A1KUsb::VAK_Bront1A1KUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Bront1A1KUsb"), KorModel(Models::kBront1A1K), VAK_KorRtc(this),
      VAK_Bront1Usb(std::move(transfert), bus)
{
}
