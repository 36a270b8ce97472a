#pragma once

#include "devices/dmx/VAK_UsbDmxTuning.h"

// The timing of the second NXP family: all times in steps of 10 microseconds.
class VAK_DmxTuningV1 : public VAK_UsbDmxTuning
{
public:
    VAK_DmxTuningV1(VAK_UsbRequests* device, int universe, std::uint16_t slotCount);

    int frameSpacingToMicroseconds(std::uint16_t raw) override;
    int breakTimeToMicroseconds(std::uint16_t raw) override;
    int markAfterBreakToMicroseconds(std::uint16_t raw) override;
    // Half steps: an odd number adds 4 microseconds.
    int interSlotTimeToMicroseconds(std::uint16_t raw) override;
};
