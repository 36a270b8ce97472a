#include "KorDevices/KorUsb/kavel6/VAK_Kavel6C.h"

#include "KorDevices/models/kavel6/Kavel6Models.h"

VAK_Kavel6C::VAK_Kavel6C(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel6C"), KorModel(Models::kKavel6C), VAK_Kavel6(std::move(transfert), bus)
{
}
