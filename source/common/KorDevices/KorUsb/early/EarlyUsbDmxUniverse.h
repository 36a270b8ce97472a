#pragma once

#include "KorDevices/KorUsb/VAK_KorUsbDmxUniverse.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <string>

// A DMX line of the two oldest families. A frame is the bare levels and goes out at most every 25 milliseconds; frames
// are not counted. The hardware has nothing to be told about the line's mode.
class EarlyUsbDmxUniverse : public VAK_KorUsbDmxUniverse
{
public:
    bool sendDmx(const VAK_DmxSecurisedBuffer& frame) override;
    unsigned getSize() override { return size; }
    bool hasCapability(unsigned mode) override;
    bool setMode(int mode) override;

protected:
    EarlyUsbDmxUniverse(unsigned index, VAK_KorUsbDevice* device, const VAK_DmxCapabilities& capabilities,
                        std::string logName);

    // The line's endpoint for frames to the device.
    std::uint8_t endpoint() const;

private:
    const unsigned size;
    const std::string logName;
    VAK_ElapsedTimer sinceFrame;
};
