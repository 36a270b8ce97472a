#pragma once

#include "devices/kor/VAK_KorRtc.h"
#include "runtime/VAK_Error.h"

// The clock of an interface on Ethernet: its place and time zone are setting items; the time can't be read or set over
// the network. A part of its device.
class VAK_KorNetRtc : public virtual VAK_KorRtc
{
public:
    bool getDateTime(VAK_RtcDateTime&) override { return refuseClock(); }
    bool setDateTime(const VAK_RtcDateTime&) override { return refuseClock(); }

protected:
    explicit VAK_KorNetRtc(VAK_KorDevice* device) : VAK_Object("VAK_KorNetRtc"), VAK_KorRtc(device) {}

private:
    static bool refuseClock()
    {
        createError(VAK_NotSupported);
        return false;
    }
};
