#include "KorDevices/KorUsb/kavel9/VAK_Kavel9B.h"

#include "KorDevices/models/kavel9/Kavel9Models.h"

VAK_Kavel9B::VAK_Kavel9B(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel9B"), KorModel(Models::kKavel9B), VAK_Kavel9(std::move(transfert), bus),
      VAK_UsbCsaDevice(this), VAK_UsbIoPortDevice<2>(this), VAK_UsbKorDhRsaCryptography<512>(*this,
                                                                                             getModel().productType)
{
}
