#include "KorDevices/KorUsb/kavel7/VAK_Kavel7CUsb.h"

#include "KorDevices/models/kavel7/Kavel7Models.h"
#include "devices/kor/VAK_MakerData.h"

VAK_Kavel7CUsb::VAK_Kavel7CUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel7CUsb"), KorModel(Models::kKavel7C), VAK_KorRtc(this),
      VAK_KorVarnakNxpDevice(std::move(transfert), bus, KeyAgreement::AfterLiveDmx), VAK_UsbRtc(this),
      VAK_UsbSsaDevice(this), VAK_UsbIoPortDevice<2>(this), VAK_UsbEthernetInterface(this),
      VAK_UsbKorEccCryptography(static_cast<VAK_UsbRequests&>(*this))
{
}

const P256CompressedKey& VAK_Kavel7CUsb::getModelKey() const
{
    return VAK_MakerData::publicKey(getModel().productType);
}
