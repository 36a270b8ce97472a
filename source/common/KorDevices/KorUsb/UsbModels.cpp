#include "KorDevices/KorUsb/UsbRegistration.h"
#include "KorDevices/KorUsb/bootloader/VAK_KorUsbBootloaderDevice.h"
#include "KorDevices/KorUsb/bront1/VAK_Bront1AUsb.h"
#include "KorDevices/KorUsb/bront1/VAK_Bront1BUsb.h"
#include "KorDevices/KorUsb/bront3/VAK_Bront3AUsb.h"
#include "KorDevices/KorUsb/kavel7/VAK_Kavel7A.h"
#include "KorDevices/KorUsb/kavel7/VAK_Kavel7BUsb.h"
#include "KorDevices/KorUsb/kavel7/VAK_Kavel7CUsb.h"
#include "KorDevices/KorUsb/transport/VAK_KorUsbBus.h"
#include "KorDevices/models/bront1/Bront1Models.h"
#include "KorDevices/models/bront3/Bront3Models.h"
#include "KorDevices/models/kavel7/Kavel7Models.h"

namespace {

template <class Device>
std::unique_ptr<VAK_UsbDevice> construct(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
{
    return std::make_unique<Device>(std::move(transfert), bus);
}

// The model, and its boot loader where it has one.
void add(const ModelDescription& model, const VAK_KorUsbBus::ModelConstructor& constructor)
{
    VAK_KorUsbBus::registerModel(model.usb.productId, constructor);
    if (model.bootloader.protocol == ModelDescription::FlashProtocol::None) return;
    VAK_KorUsbBus::registerModel(model.bootloader.productId,
                                 [&model](std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus*) {
                                     return VAK_KorUsbBootloaderDevice::create(model, std::move(transfert));
                                 });
}

} // namespace

void registerUsbModels()
{
    // Models that keep their shows as files
    add(Models::kKavel7A, construct<VAK_Kavel7A>);
    add(Models::kKavel7B, construct<VAK_Kavel7BUsb>);
    add(Models::kKavel7C, construct<VAK_Kavel7CUsb>);
    add(Models::kBront1A, VAK_Bront1AUsb::create);
    add(Models::kBront1B, construct<VAK_Bront1BUsb>);
    add(Models::kBront3A, construct<VAK_Bront3AUsb>);

    // Models that keep one image of a show, or none
}
