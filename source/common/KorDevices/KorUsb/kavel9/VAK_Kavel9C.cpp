#include "KorDevices/KorUsb/kavel9/VAK_Kavel9C.h"

#include "KorDevices/models/kavel9/Kavel9Models.h"

VAK_Kavel9C::VAK_Kavel9C(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel9C"), KorModel(Models::kKavel9C),
      VAK_Kavel9(std::move(transfert), bus), VAK_UsbKorDhRsaCryptography<1024>(*this, getModel().productType)
{
}
