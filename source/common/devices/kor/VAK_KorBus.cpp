#include "devices/kor/VAK_KorBus.h"

#include "devices/VAK_Device.h"
#include "devices/VAK_VakLibrary.h"
#include "runtime/VAK_Error.h"

namespace {

bool askProfile(bool (VAK_SoftwareProfile::*question)())
{
    VAK_SoftwareProfile* profile = VAK_VakLibrary::currentSoftwareProfile();
    return profile && (profile->*question)();
}

} // namespace

VAK_KorBus::VAK_KorBus() : VAK_Object("VAK_KorBus") {}

bool VAK_KorBus::probeDevice(VAK_Device* device, unsigned& reason, VAK_KeptFirmware kept)
{
    if (!device) return false;
    const bool opened = device->open(false);
    const int32_t error = opened ? VAK_NoError : lastError(); // closing may record another one
    device->close(VAK_Device::Closed);
    if (opened) {
        reason = Usable;
        return true;
    }
    createError(error);
    switch (error) {
    case VAK_FirmwareTooOld:
        reason = FirmwareTooOld;
        return kept.tooOld;
    case VAK_FirmwareTooRecent:
        reason = FirmwareTooRecent;
        return kept.tooRecent;
    case VAK_DeviceUsedByOtherProgram:
        reason = UsedByOtherProgram;
        return askProfile(&VAK_SoftwareProfile::acceptBusyDevice);
    case VAK_InvalidSerialNumber:
        reason = UnsupportedSerialNumber;
        return askProfile(&VAK_SoftwareProfile::acceptUnsupportedSerialNumber);
    case VAK_PermissionDenied:
        reason = PermissionDenied;
        return false;
    default:
        reason = OtherError;
        return false;
    }
}

bool VAK_KorBus::isUnused(const VAK_Device& device)
{
    const int state = device.getState();
    return !device.isReopenBlocked() && (state == VAK_Device::Closed || state == VAK_Device::Error ||
                                         state == VAK_Device::Disconnected || state == VAK_Device::Busy);
}
