#include "KorDevices/KorUsb/kavel5/VAK_Kavel5D.h"

#include "KorDevices/models/kavel5/Kavel5Models.h"

VAK_Kavel5D::VAK_Kavel5D(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel5D"), KorModel(Models::kKavel5D), VAK_Kavel5(std::move(transfert), bus)
{
    offerInterface(VAK_IoPortInterfaceId, nullptr);
}
