#include "KorDevices/KorUsb/UsbMemoryTest.h"

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"

bool startMemoryTest(VAK_KorUsbDevice& device)
{
    VAK_MutexLocker locker(device);
    if (auto* dmx = device.findInterface<VAK_DmxIoInterface>()) dmx->saveUniverseModes();
    return device.setMode(VAK_KorUsbDevice::StandAlone);
}

bool stopMemoryTest(VAK_KorUsbDevice& device)
{
    VAK_MutexLocker locker(device);
    if (!device.setMode(VAK_KorUsbDevice::LiveDmx)) return false;
    if (auto* dmx = device.findInterface<VAK_DmxIoInterface>()) dmx->restoreUniverseModes();
    return true;
}
