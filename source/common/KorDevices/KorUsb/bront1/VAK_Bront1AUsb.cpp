#include "KorDevices/KorUsb/bront1/VAK_Bront1AUsb.h"

#include "KorDevices/models/bront1/Bront1Models.h"

std::unique_ptr<VAK_UsbDevice> VAK_Bront1AUsb::create(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
{
    constexpr std::uint32_t firstFullModel = 1000;
    if (!transfert->open()) return nullptr;
    bool readable = false;
    const std::uint32_t serialNumber = transfert->getSerialNumber(&readable);
    transfert->close();
    if (!readable) return nullptr;
    if (serialNumber < firstFullModel) return std::make_unique<VAK_Bront1A1KUsb>(std::move(transfert), bus);
    return std::make_unique<VAK_Bront1AUsb>(std::move(transfert), bus);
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
