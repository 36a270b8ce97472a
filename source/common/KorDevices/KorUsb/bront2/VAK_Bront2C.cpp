#include "KorDevices/KorUsb/bront2/VAK_Bront2C.h"

#include "KorDevices/models/bront2/Bront2Models.h"

VAK_Bront2C::VAK_Bront2C(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Bront2"), KorModel(Models::kBront2C),
      VAK_Bront2AC(std::move(transfert), bus, KeyAgreement::BeforeLiveDmx, /*powerUpSceneOffset*/ 84,
                   /*programOffset*/ 96),
      VAK_UsbKorDhRsaCryptography<512>(*this, getModel().productType)
{
}
