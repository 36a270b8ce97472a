#pragma once

#include "devices/dmx/VAK_DmxUniverse.h"

#include <cstdint>

class VAK_KorUsbDevice;

// Base of the DMX lines of the maker's USB interfaces: how frames travel over the endpoints of a line. The families add
// what a frame looks like. Call the protected operations with the device's lock held.
class VAK_KorUsbDmxUniverse : public VAK_DmxUniverse
{
protected:
    VAK_KorUsbDmxUniverse(unsigned index, VAK_KorUsbDevice* device, const VAK_DmxCapabilities& capabilities);

    // Whether the device takes live DMX now; else false with VAK_UsageError.
    bool isDeviceLive() const;
    // The same, and the line is in this mode.
    bool isWorkingAs(int universeMode);

    // Writes a frame the way the device's family does, and counts it. While the line is busy the frame is dropped:
    // false with VAK_TryAgain.
    bool writeFrame(const void* frame, std::uint32_t size);
    // Its two halves: whether the endpoint can take a frame, after the wait that the family allows; and the write.
    bool isEndpointFree(std::uint8_t endpoint);
    bool transmit(const void* frame, std::uint32_t size);
    // Fetches a received frame of 512 slots. False when none comes within a second, which leaves the device as it is.
    bool readFrame(VAK_DmxSecurisedBuffer& frame);

    // The value of the direction request: 1 and 2 make the first line an output and an input, 3 and 4 the second, ...
    std::uint16_t directionOf(int universeMode) const;

    static std::uint8_t outputEndpoint(unsigned line);
    std::uint8_t outputEndpoint() const { return outputEndpoint(index); }
    std::uint8_t inputEndpoint() const;

    const unsigned index;
    VAK_KorUsbDevice* const device;
};
