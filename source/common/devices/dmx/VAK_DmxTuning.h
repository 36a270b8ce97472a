#pragma once

#include "runtime/VAK_Object.h"
#include "runtime/VAK_WString.h"

#include <cstdint>

// The timing of the DMX512 signal on one universe of an interface. The four times are read from and written to the
// device in its own units; a conversion beside each gives microseconds. Owned by the universe; usable from any thread.
class VAK_DmxTuning : public virtual VAK_Object
{
public:
    // Idle time between the end of a frame and the next break.
    virtual bool isFrameSpacingSupported() = 0;
    virtual bool setFrameSpacing(std::uint16_t raw) = 0;
    virtual bool getFrameSpacing(std::uint16_t& raw) = 0;
    virtual int frameSpacingToMicroseconds(std::uint16_t raw) = 0;

    virtual bool setBreakTime(std::uint16_t raw) = 0;
    virtual bool getBreakTime(std::uint16_t& raw) = 0;
    virtual int breakTimeToMicroseconds(std::uint16_t raw) = 0;

    virtual bool setMarkAfterBreak(std::uint16_t raw) = 0;
    virtual bool getMarkAfterBreak(std::uint16_t& raw) = 0;
    virtual int markAfterBreakToMicroseconds(std::uint16_t raw) = 0;

    // Idle time between two slots.
    virtual bool setInterSlotTime(std::uint16_t raw) = 0;
    virtual bool getInterSlotTime(std::uint16_t& raw) = 0;
    virtual int interSlotTimeToMicroseconds(std::uint16_t raw) = 0;

    virtual bool getSlotCount(std::uint16_t& count) = 0;
    virtual bool isSlotCountSupported(std::uint16_t count) = 0;

    // Frames per second with the present timing, 0 when it can't be read.
    virtual float getFrameRate();

    virtual unsigned int getPresetCount();
    virtual VAK_WString getPresetName(unsigned int preset);
    virtual bool applyPreset(unsigned int preset);

protected:
    VAK_DmxTuning();

    // The smallest raw value that lasts at least `microseconds`, by one of the conversions above.
    std::uint16_t rawFor(int microseconds, int (VAK_DmxTuning::*toMicroseconds)(std::uint16_t));
};
