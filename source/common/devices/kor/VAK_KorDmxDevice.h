#pragma once

#include "devices/dmx/VAK_DmxIoInterface.h"
#include "devices/kor/VAK_KorDevice.h"

#include <cstdint>

// The DMX timing of one universe as devices store it, in the raw units of its VAK_DmxTuning.
struct VAK_DmxTimingRecord
{
    std::uint16_t frameSpacing;
    std::uint16_t breakTime;
    std::uint16_t markAfterBreak;
    std::uint16_t interSlotTime;
};

// One of the maker's interfaces that has DMX universes.
class VAK_KorDmxDevice : public VAK_DmxIoInterface, public virtual VAK_KorDevice
{
public:
    // What the interface does with its DMX lines.
    enum WorkingMode : int {
        LiveDmx = 2,
        StandAlone = 3 // plays the show in its memory
    };

    // Makes the present timing of the universes lasting: it is stored with the device's settings and committed.
    bool applyDmxTimings() override;

protected:
    VAK_KorDmxDevice();

    // The model puts one universe's timing into its parameter block.
    virtual void storeDmxTiming(unsigned int universe, const VAK_DmxTimingRecord& timing) = 0;
};
