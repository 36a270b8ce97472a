#pragma once

#include "devices/dmx/VAK_UsbDmxTuning.h"

// The timing of the first NXP family: frame spacing in milliseconds, the rest in ticks of the device's clock.
class VAK_DmxTuningTobrin : public VAK_UsbDmxTuning
{
public:
    // `clockDivisor`: ticks per microsecond, 12 or 24 by model.
    VAK_DmxTuningTobrin(VAK_UsbRequests* device, int universe, std::uint16_t slotCount, unsigned int clockDivisor);

    int frameSpacingToMicroseconds(std::uint16_t raw) override;
    int breakTimeToMicroseconds(std::uint16_t raw) override;
    int markAfterBreakToMicroseconds(std::uint16_t raw) override;
    int interSlotTimeToMicroseconds(std::uint16_t raw) override;

private:
    int clockDivisor;
};
