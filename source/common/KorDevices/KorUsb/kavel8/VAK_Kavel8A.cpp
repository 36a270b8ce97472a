#include "KorDevices/KorUsb/kavel8/VAK_Kavel8A.h"

#include "KorDevices/models/kavel8/Kavel8Models.h"

VAK_Kavel8A::VAK_Kavel8A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel8A"), KorModel(Models::kKavel8A), VAK_KorRtc(this), VAK_Kavel8(std::move(transfert), bus),
      VAK_UsbCsaDevice(this), VAK_UsbRtc(this)
{
}
