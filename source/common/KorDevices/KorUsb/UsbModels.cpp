#include "KorDevices/KorUsb/UsbRegistration.h"
#include "KorDevices/KorUsb/bootloader/VAK_KorUsbBootloaderDevice.h"
#include "KorDevices/KorUsb/bront1/VAK_Bront1AUsb.h"
#include "KorDevices/KorUsb/bront1/VAK_Bront1BUsb.h"
#include "KorDevices/KorUsb/bront2/VAK_Bront2A.h"
#include "KorDevices/KorUsb/bront2/VAK_Bront2B.h"
#include "KorDevices/KorUsb/bront2/VAK_Bront2C.h"
#include "KorDevices/KorUsb/bront3/VAK_Bront3AUsb.h"
#include "KorDevices/KorUsb/kavel5/VAK_Kavel5A.h"
#include "KorDevices/KorUsb/kavel5/VAK_Kavel5C.h"
#include "KorDevices/KorUsb/kavel5/VAK_Kavel5D.h"
#include "KorDevices/KorUsb/kavel6/VAK_Kavel6A.h"
#include "KorDevices/KorUsb/kavel6/VAK_Kavel6C.h"
#include "KorDevices/KorUsb/kavel7/VAK_Kavel7A.h"
#include "KorDevices/KorUsb/kavel7/VAK_Kavel7BUsb.h"
#include "KorDevices/KorUsb/kavel7/VAK_Kavel7CUsb.h"
#include "KorDevices/KorUsb/kavel8/VAK_Kavel8A.h"
#include "KorDevices/KorUsb/kavel8/VAK_Kavel8C.h"
#include "KorDevices/KorUsb/kavel9/VAK_Kavel9A.h"
#include "KorDevices/KorUsb/kavel9/VAK_Kavel9B.h"
#include "KorDevices/KorUsb/kavel9/VAK_Kavel9C.h"
#include "KorDevices/KorUsb/mokki1/VAK_Mokki1A.h"
#include "KorDevices/KorUsb/transport/VAK_KorUsbBus.h"
#include "KorDevices/models/bront1/Bront1Models.h"
#include "KorDevices/models/bront2/Bront2Models.h"
#include "KorDevices/models/bront3/Bront3Models.h"
#include "KorDevices/models/kavel5/Kavel5Models.h"
#include "KorDevices/models/kavel6/Kavel6Models.h"
#include "KorDevices/models/kavel7/Kavel7Models.h"
#include "KorDevices/models/kavel8/Kavel8Models.h"
#include "KorDevices/models/kavel9/Kavel9Models.h"
#include "KorDevices/models/mokki1/MokkiModels.h"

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
    VAK_KorUsbBus::registerModel(Models::kBront1A.bootloader.productId,
                                 [](std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus*) {
                                     return VAK_Bront1AUsb::createBootloader(std::move(transfert));
                                 });
    add(Models::kBront1B, construct<VAK_Bront1BUsb>);
    add(Models::kBront3A, construct<VAK_Bront3AUsb>);

    // Models that keep one image of a show, or none
    add(Models::kKavel5A, construct<VAK_Kavel5A>);
    add(Models::kKavel5C, construct<VAK_Kavel5C>);
    add(Models::kKavel5D, construct<VAK_Kavel5D>);
    add(Models::kKavel6A, construct<VAK_Kavel6A>);
    add(Models::kKavel6C, construct<VAK_Kavel6C>);
    add(Models::kKavel8A, construct<VAK_Kavel8A>);
    add(Models::kKavel8C, construct<VAK_Kavel8C>);
    add(Models::kKavel9A, construct<VAK_Kavel9A>);
    add(Models::kKavel9B, construct<VAK_Kavel9B>);
    add(Models::kKavel9C, construct<VAK_Kavel9C>);
    add(Models::kMokki1A, construct<VAK_Mokki1A>);
    add(Models::kBront2A, construct<VAK_Bront2A>);
    add(Models::kBront2B, construct<VAK_Bront2B>);
    add(Models::kBront2C, construct<VAK_Bront2C>);
}
