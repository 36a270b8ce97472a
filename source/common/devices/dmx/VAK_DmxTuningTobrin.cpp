/*
 * Converts raw timing values to microseconds: frame spacing by a fixed factor of 1000, the other
 * three by dividing by clockDivisor, which must not be 0.
 */
#include "devices/dmx/VAK_DmxTuningTobrin.h"

VAK_DmxTuningTobrin::VAK_DmxTuningTobrin(VAK_UsbRequests* device, int universe, std::uint16_t slotCount,
                                         unsigned int clockDivisor)
    : VAK_Object("VAK_DmxTuningTobrin"), VAK_UsbDmxTuning(device, universe, slotCount, true), clockDivisor(clockDivisor)
{
}

int VAK_DmxTuningTobrin::frameSpacingToMicroseconds(std::uint16_t raw)
{
    return raw * 1000;
}

int VAK_DmxTuningTobrin::breakTimeToMicroseconds(std::uint16_t raw)
{
    // Rounds down: with 12 ticks, 1056 to 1067 all give 88, and the longest break is 5461.
    return raw / clockDivisor;
}

int VAK_DmxTuningTobrin::markAfterBreakToMicroseconds(std::uint16_t raw)
{
    return raw / clockDivisor;
}

int VAK_DmxTuningTobrin::interSlotTimeToMicroseconds(std::uint16_t raw)
{
    return raw / clockDivisor;
}
