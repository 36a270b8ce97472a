/*
 * Converts raw timing values to microseconds in steps of 10, with a finer rule for the time
 * between slots.
 */
#include "devices/dmx/VAK_DmxTuningV1.h"

VAK_DmxTuningV1::VAK_DmxTuningV1(VAK_UsbRequests* device, int universe, std::uint16_t slotCount)
    : VAK_Object("VAK_DmxTuningV1"), VAK_UsbDmxTuning(device, universe, slotCount, false)
{
}

int VAK_DmxTuningV1::frameSpacingToMicroseconds(std::uint16_t raw)
{
    return raw * 10;
}

int VAK_DmxTuningV1::breakTimeToMicroseconds(std::uint16_t raw)
{
    return raw * 10;
}

int VAK_DmxTuningV1::markAfterBreakToMicroseconds(std::uint16_t raw)
{
    return raw * 10;
}

int VAK_DmxTuningV1::interSlotTimeToMicroseconds(std::uint16_t raw)
{
    // Raw 0, 1, 2 and 3 give 0, 4, 10 and 14. The result keeps rising with raw.
    return raw / 2 * 10 + (raw % 2 != 0 ? 4 : 0);
}
