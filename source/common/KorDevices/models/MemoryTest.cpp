#include "KorDevices/models/MemoryTest.h"

#include "devices/kor/VAK_KorDmxDevice.h"
#include "runtime/VAK_Error.h"

namespace {

// An interface that doesn't confirm its new mode may be in either. It is closed: the host opens it again, and so tells
// it to play live.
bool changeMode(VAK_KorDmxDevice& device, int mode)
{
    if (device.setMode(mode)) return true;
    const int error = lastError();
    if (device.isOpen()) device.close(VAK_Device::Error);
    createError(error);
    return false;
}

} // namespace

bool startMemoryTest(VAK_KorDmxDevice& device)
{
    VAK_MutexLocker locker(device);
    device.VAK_DmxIoInterface::saveUniverseModes();
    return changeMode(device, VAK_KorDmxDevice::StandAlone);
}

bool stopMemoryTest(VAK_KorDmxDevice& device)
{
    VAK_MutexLocker locker(device);
    if (!changeMode(device, VAK_KorDmxDevice::LiveDmx)) return false;
    device.VAK_DmxIoInterface::restoreUniverseModes();
    return true;
}
