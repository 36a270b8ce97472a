#include "KorDevices/models/MemoryTest.h"

#include "devices/kor/VAK_KorDmxDevice.h"

bool startMemoryTest(VAK_KorDmxDevice& device)
{
    VAK_MutexLocker locker(device);
    device.VAK_DmxIoInterface::saveUniverseModes();
    return device.setMode(VAK_KorDmxDevice::StandAlone);
}

bool stopMemoryTest(VAK_KorDmxDevice& device)
{
    VAK_MutexLocker locker(device);
    if (!device.setMode(VAK_KorDmxDevice::LiveDmx)) return false;
    device.VAK_DmxIoInterface::restoreUniverseModes();
    return true;
}
