#include "KorDevices/KorUsb/UsbRegistration.h"
#include "KorDevices/KorUsb/kavel7/VAK_Kavel7A.h"
#include "KorDevices/KorUsb/transport/VAK_KorUsbBus.h"
#include "KorDevices/models/kavel7/Kavel7Models.h"

namespace {

template <class Device>
std::unique_ptr<VAK_UsbDevice> construct(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
{
    return std::make_unique<Device>(std::move(transfert), bus);
}

void add(const ModelDescription& model, const VAK_KorUsbBus::ModelConstructor& constructor)
{
    VAK_KorUsbBus::registerModel(model.usb.productId, constructor);
}

} // namespace

void registerUsbModels()
{
    // Models that keep their shows as files
    add(Models::kKavel7A, construct<VAK_Kavel7A>);

    // Models that keep one image of a show, or none
}
