#include "KorDevices/KorUsb/mokki1/VAK_Mokki1A.h"

#include "KorDevices/models/mokki1/MokkiModels.h"
#include "devices/kor/VAK_MakerData.h"

VAK_Mokki1A::VAK_Mokki1A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Mokki1"), KorModel(Models::kMokki1A), VAK_Mokki(std::move(transfert), bus),
      VAK_UsbCsaDevice(this), VAK_UsbIoPortDevice<2>(this),
      VAK_UsbKorEccCryptography(static_cast<VAK_UsbRequests&>(*this))
{
    offerInterface(VAK_ComputedStandAloneInterfaceId, nullptr); // the model has the memory, but doesn't offer it
}

const P256CompressedKey& VAK_Mokki1A::getModelKey() const
{
    return VAK_MakerData::publicKey(getModel().productType);
}

void VAK_Mokki1A::buildSettings()
{
    addNameItem();
    addStartingSceneSettings();
}
