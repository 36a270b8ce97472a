#include "KorDevices/KorUsb/kavel5/VAK_Kavel5C.h"

#include "KorDevices/models/kavel5/Kavel5Models.h"

VAK_Kavel5C::VAK_Kavel5C(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel5C"), KorModel(Models::kKavel5C), VAK_Kavel5(std::move(transfert), bus)
{
}
