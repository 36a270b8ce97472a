#include "KorDevices/KorUsb/UsbRegistration.h"
#include "KorDevices/KorUsb/kavel7/VAK_Kavel7A.h"
#include "KorDevices/KorUsb/transport/VAK_KorUsbBus.h"

namespace {

template <class Model>
std::unique_ptr<VAK_UsbDevice> construct(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
{
    return std::make_unique<Model>(std::move(transfert), bus);
}

template <class Model>
void registerModel()
{
    VAK_KorUsbBus::registerModel(Model::kProductId, construct<Model>);
}

} // namespace

void registerUsbModels()
{
    registerModel<VAK_Kavel7A>();
}
