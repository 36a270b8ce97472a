#pragma once

#include "devices/kor/VAK_KorRtc.h"

class VAK_KorUsbDevice;

// The clock of one of the maker's USB interfaces. A part of its device.
class VAK_UsbRtc : public virtual VAK_KorRtc
{
public:
    explicit VAK_UsbRtc(VAK_KorUsbDevice* device);

    bool getDateTime(VAK_RtcDateTime& dateTime) override;
    bool setDateTime(const VAK_RtcDateTime& dateTime) override;

private:
    VAK_KorUsbDevice* const device;
};
