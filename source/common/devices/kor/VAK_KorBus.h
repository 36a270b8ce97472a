#pragma once

#include "devices/VAK_Bus.h"

// Base of the buses of the maker's own devices.
class VAK_KorBus : public VAK_Bus
{
public:
    // The result of the first, partial opening of a found device. Listeners and hosts rely on the numbers.
    enum ProbeReason : unsigned {
        Usable = 0,
        UnsupportedSerialNumber = 2,
        FirmwareTooOld = 3,
        FirmwareTooRecent = 4,
        UsedByOtherProgram = 7,
        OtherError = 8,
        PermissionDenied = 9
    };

    VAK_KorBus();

    // Opens a found device partly and closes it again: true when the bus shall list it.
    static bool probeDevice(VAK_Device* device, unsigned& reason, VAK_KeptFirmware kept);

protected:
    // Whether a new search may drop the device. The caller holds its lock.
    static bool isUnused(const VAK_Device& device);
};
