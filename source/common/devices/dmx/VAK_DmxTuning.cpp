/*
 * Works out the frame rate and applies timing presets on top of the raw values that a derived
 * class reads, writes and converts. Presets are given in microseconds, and rawFor searches for the
 * matching raw value through the derived class's own conversion, so no inverse conversion is
 * needed. No timing is kept here: getFrameRate asks the getters each time.
 */
#include "devices/dmx/VAK_DmxTuning.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

VAK_DmxTuning::VAK_DmxTuning() : VAK_Object("VAK_DmxTuning") {}

float VAK_DmxTuning::getFrameRate()
{
    std::uint16_t frameSpacing = 0;
    std::uint16_t breakTime = 0;
    std::uint16_t markAfterBreak = 0;
    std::uint16_t interSlotTime = 0;
    std::uint16_t slotCount = 0;
    if (!getFrameSpacing(frameSpacing) || !getBreakTime(breakTime) || !getMarkAfterBreak(markAfterBreak) ||
        !getInterSlotTime(interSlotTime) || !getSlotCount(slotCount))
        return 0;

    constexpr int slotMicroseconds = 44; // 11 bits of 4 microseconds
    const int slots = slotCount + 1;     // with the start code
    // With 512 slots, a break of 100, a mark of 12 and no idle time this is 513 * 44 + 112 = 22684
    // microseconds, about 44.1 frames per second.
    const int frame = frameSpacingToMicroseconds(frameSpacing) + breakTimeToMicroseconds(breakTime) +
                      markAfterBreakToMicroseconds(markAfterBreak) +
                      slots * (interSlotTimeToMicroseconds(interSlotTime) + slotMicroseconds);
    return 1000000.0f / frame;
}

unsigned int VAK_DmxTuning::getPresetCount()
{
    return VAK_Tables::dmxTimingPresets().size();
}

VAK_WString VAK_DmxTuning::getPresetName(unsigned int preset)
{
    return preset < VAK_Tables::dmxTimingPresets().size() ? VAK_Tables::dmxTimingPresets()[preset].name : VAK_WString();
}

bool VAK_DmxTuning::applyPreset(unsigned int preset)
{
    if (preset >= VAK_Tables::dmxTimingPresets().size()) {
        createError(VAK_OutOfBounds);
        return false;
    }
    const VAK_Tables::DmxTimingPreset& times = VAK_Tables::dmxTimingPresets()[preset];
    // The first setter that fails ends the chain, and the times set before it stay set.
    return (!isFrameSpacingSupported() ||
            setFrameSpacing(rawFor(times.frameSpacing, &VAK_DmxTuning::frameSpacingToMicroseconds))) &&
           setBreakTime(rawFor(times.breakTime, &VAK_DmxTuning::breakTimeToMicroseconds)) &&
           setMarkAfterBreak(rawFor(times.markAfterBreak, &VAK_DmxTuning::markAfterBreakToMicroseconds)) &&
           setInterSlotTime(rawFor(times.interSlotTime, &VAK_DmxTuning::interSlotTimeToMicroseconds));
}

std::uint16_t VAK_DmxTuning::rawFor(int microseconds, int (VAK_DmxTuning::*toMicroseconds)(std::uint16_t))
{
    std::uint16_t raw = 0;
    // Where a step is 10 microseconds, 88 gives raw 9, which lasts 90. The bound keeps raw from
    // wrapping to 0 and looping forever; a time out of reach gives 65535.
    while (raw < UINT16_MAX && (this->*toMicroseconds)(raw) < microseconds)
        ++raw;
    return raw;
}
