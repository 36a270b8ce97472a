#include "KorDevices/KorUsb/UsbRegistration.h"

#include "KorDevices/KorUsb/transport/VAK_CypressUsbBus.h"
#include "KorDevices/KorUsb/transport/VAK_WinUsbBus.h"
#include "devices/VAK_VakLibrary.h"

void registerUsbBuses()
{
    registerUsbModels();
    VAK_VakLibrary::registerBus(VAK_UsbBus, [] { return std::make_unique<VAK_WinUsbBus>(UsbPlatform::instance()); });
    VAK_VakLibrary::registerBus(VAK_SecondaryUsbBus,
                                [] { return std::make_unique<VAK_CypressUsbBus>(UsbPlatform::instance()); });
}
