#include "KorDevices/KorUsb/kavel8/VAK_Kavel8C.h"

#include "KorDevices/models/kavel8/Kavel8Models.h"

VAK_Kavel8C::VAK_Kavel8C(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel8C"), KorModel(Models::kKavel8C), VAK_Kavel8(std::move(transfert), bus)
{
}
