#pragma once

#include "devices/dmx/VAK_DmxInEvent.h"
#include "runtime/VAK_Object.h"

#include <atomic>
#include <cstdint>

class VAK_DmxTuning;

// Something to which DMX can be sent.
class VAK_DmxOut
{
public:
    virtual ~VAK_DmxOut() = default;
    virtual bool sendDmx(const VAK_DmxSecurisedBuffer& frame) = 0;
};

// What the hardware line of a universe can do; by default nothing.
struct VAK_DmxCapabilities
{
    unsigned maximumChannelCount = 0;
    bool input = false;
    bool output = false;
};

// One DMX512 line of a device. Each family of devices derives its own and implements the sending. Made on first request
// by the device's VAK_DmxIoInterface, which owns it.
class VAK_DmxUniverse : public VAK_DmxOut, public VAK_DmxInEvent, public virtual VAK_Object
{
public:
    enum Mode : int {
        Unassigned = -1,
        Input = 0,
        Output = 1,
        InputEvents = 3 // listeners hear of each frame
    };

    explicit VAK_DmxUniverse(const VAK_DmxCapabilities& capabilities = {});

    // Sends the first getChannelCount slots, under the device's lock and only in mode Output (else VAK_UsageError).
    // True when the frame went out, and when it was dropped because it followed the previous one too closely; each is
    // counted.
    bool sendDmx(const VAK_DmxSecurisedBuffer& frame) override = 0;

    // The number of slots that the hardware carries.
    virtual unsigned getSize() = 0;
    // Whether the universe can be set to a mode.
    virtual bool hasCapability(unsigned mode);
    virtual int getMode() { return mode; }
    // Tells the hardware, where it must know, and keeps the mode; false without the capability.
    virtual bool setMode(int mode) = 0;
    // Forgets the mode without telling the hardware: the device is closed.
    void unassign() { mode = Unassigned; }

    virtual bool hasDmxTuning() { return false; }
    // Null with VAK_NotSupported when the universe's timing cannot be changed.
    virtual VAK_DmxTuning* getDmxTuning();

    virtual unsigned getChannelCount();
    // A constant of the family and the line: -1, 0 or 1. Only checkUniverses reads it; a line with 0 works all the
    // same.
    virtual int getKindCode() = 0;

    // Frames handed to the transport (in an input mode: received), and frames dropped.
    virtual uint64_t getFrameCount() { return frameCount; }
    virtual uint64_t getSkippedFrameCount() { return skippedCount; }
    // Dropped frames: of all for an input, for each one sent for an output; 0 before the first frame.
    virtual double getSkipRatio();
    virtual void resetFrameCount() { frameCount = 0; }

protected:
    // Written by the families under the device's lock, read on any thread.
    std::atomic<int> mode{Unassigned};
    std::atomic<uint64_t> frameCount{0};
    std::atomic<uint64_t> skippedCount{0};

private:
    const VAK_DmxCapabilities capabilities;
};
