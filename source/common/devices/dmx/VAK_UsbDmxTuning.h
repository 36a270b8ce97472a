/*
 * Ties the four timing values of VAK_DmxTuning to USB: each getter and setter passes its parameter
 * to the shared read or write, which makes one control request of it. A derived class adds the
 * conversions to microseconds and tells the constructor whether its setting requests carry a byte.
 * Raw values aren't cached, so each of their getters asks the device, while the slot count is
 * fixed at construction.
 */
#pragma once

#include "devices/dmx/VAK_DmxTuning.h"

class VAK_UsbRequests;

// DMX timing that is read and set with one vendor request for each value, as both USB families do.
class VAK_UsbDmxTuning : public VAK_DmxTuning
{
public:
    bool isFrameSpacingSupported() override { return true; }
    bool setFrameSpacing(std::uint16_t raw) override { return write(FrameSpacing, raw); }
    bool getFrameSpacing(std::uint16_t& raw) override { return read(FrameSpacing, raw); }
    bool setBreakTime(std::uint16_t raw) override { return write(BreakTime, raw); }
    bool getBreakTime(std::uint16_t& raw) override { return read(BreakTime, raw); }
    bool setMarkAfterBreak(std::uint16_t raw) override { return write(MarkAfterBreak, raw); }
    bool getMarkAfterBreak(std::uint16_t& raw) override { return read(MarkAfterBreak, raw); }
    bool setInterSlotTime(std::uint16_t raw) override { return write(InterSlotTime, raw); }
    bool getInterSlotTime(std::uint16_t& raw) override { return read(InterSlotTime, raw); }

    bool getSlotCount(std::uint16_t& count) override;
    bool isSlotCountSupported(std::uint16_t count) override { return count == slotCount; }

protected:
    // `sendsByte`: a request that sets a value carries one byte.
    VAK_UsbDmxTuning(VAK_UsbRequests* device, int universe, std::uint16_t slotCount, bool sendsByte);

private:
    // These numbers go out in the low byte of the request's index, so their order must stay as it
    // is.
    enum Parameter : std::uint8_t { FrameSpacing, BreakTime, MarkAfterBreak, InterSlotTime };

    std::uint16_t indexOf(Parameter parameter) const;
    bool read(Parameter parameter, std::uint16_t& raw);
    bool write(Parameter parameter, std::uint16_t raw);

    // Not owned, and locked during each transfer; it must outlive this object.
    VAK_UsbRequests* device;
    int universe;
    std::uint16_t slotCount;
    bool sendsByte;
};
