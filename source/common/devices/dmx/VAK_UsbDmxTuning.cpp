/*
 * Carries each timing value in one USB control transfer, with the universe and the parameter
 * packed into its index. Both directions hold the device's lock from the readiness check to the
 * error handling, so that the error handled belongs to this transfer. The slot count comes from
 * the constructor and not from the device.
 */
#include "devices/dmx/VAK_UsbDmxTuning.h"

#include "devices/kor/VAK_UsbRequests.h"
#include "runtime/VAK_ByteOrder.h"

namespace {

constexpr std::uint8_t kTimingRequest = 32;

} // namespace

VAK_UsbDmxTuning::VAK_UsbDmxTuning(VAK_UsbRequests* device, int universe, std::uint16_t slotCount, bool sendsByte)
    : VAK_Object("VAK_UsbDmxTuning"), device(device), universe(universe), slotCount(slotCount), sendsByte(sendsByte)
{
}

bool VAK_UsbDmxTuning::getSlotCount(std::uint16_t& count)
{
    count = slotCount;
    return true;
}

std::uint16_t VAK_UsbDmxTuning::indexOf(Parameter parameter) const
{
    // Universe 1 with MarkAfterBreak gives 1 * 256 + 2 = 258.
    return static_cast<std::uint16_t>(universe * 256 + parameter);
}

bool VAK_UsbDmxTuning::read(Parameter parameter, std::uint16_t& raw)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false)) return false;
    std::uint8_t bytes[2] = {};
    if (!device->readControlTransfert({kTimingRequest, 0, indexOf(parameter), bytes, sizeof bytes})) {
        device->handleLastUsbError();
        return false;
    }
    // The bytes 0x10, 0x01 give 0x0110 = 272. raw is set only here, so a failed read leaves it
    // untouched.
    raw = static_cast<std::uint16_t>(readLowByteFirst(bytes, sizeof bytes));
    return true;
}

bool VAK_UsbDmxTuning::write(Parameter parameter, std::uint16_t raw)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false)) return false;
    // The setting itself travels in the request as raw. This byte stays 0 and goes along only with
    // sendsByte, which also serves as the length, 1 or 0.
    std::uint8_t data = 0;
    if (!device->writeControlTransfert(
            {kTimingRequest, raw, indexOf(parameter), sendsByte ? &data : nullptr, sendsByte})) {
        device->handleLastUsbError();
        return false;
    }
    return true;
}
