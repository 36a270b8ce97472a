#include "KorDevices/KorUsb/bront2/VAK_Bront2A.h"

#include "KorDevices/models/bront2/Bront2Models.h"

VAK_Bront2A::VAK_Bront2A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Bront2"), KorModel(Models::kBront2A),
      VAK_Bront2AC(std::move(transfert), bus, KeyAgreement::Never, /*powerUpSceneOffset*/ 88, /*programOffset*/ 102),
      VAK_KorSimpleCryptography()
{
}
