#include "KorDevices/KorUsb/kavel9/VAK_Kavel9A.h"

#include "KorDevices/models/kavel9/Kavel9Models.h"

VAK_Kavel9A::VAK_Kavel9A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel9A"), KorModel(Models::kKavel9A), VAK_Kavel9(std::move(transfert), bus),
      VAK_UsbCsaDevice(this), VAK_UsbIoPortDevice<2>(this), VAK_UsbKorDhRsaCryptography<1024>(*this,
                                                                                              getModel().productType)
{
}

std::size_t VAK_Kavel9A::getParameterReadSize()
{
    return hasSettings() ? parameters.size() : kPieceSize;
}

void VAK_Kavel9A::buildSettings()
{
    addNameItem();
    if (hasSettings()) addStartingSceneSettings();
}
