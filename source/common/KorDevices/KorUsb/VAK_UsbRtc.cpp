#include "KorDevices/KorUsb/VAK_UsbRtc.h"

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"

namespace {

constexpr std::uint8_t kClockRequest = 7;
constexpr int kFirstYear = 2000;

// The clock as it travels, a byte each.
struct WireTime
{
    std::int8_t second;
    std::int8_t minute;
    std::int8_t hour;
    std::int8_t day;
    std::int8_t dayOfWeek;
    std::int8_t month;
    std::int8_t year; // since 2000
    std::int8_t unused;
};

} // namespace

VAK_UsbRtc::VAK_UsbRtc(VAK_KorUsbDevice* device) : VAK_Object("VAK_UsbRtc"), VAK_KorRtc(device), device(device)
{
    device->offerInterface(InterfaceId, this);
}

bool VAK_UsbRtc::getDateTime(VAK_RtcDateTime& dateTime)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false)) return false;
    WireTime time{};
    if (!device->readControlTransfert({kClockRequest, 0, 0, &time, sizeof time})) {
        device->handleLastUsbError();
        return false;
    }
    dateTime = VAK_RtcDateTime(time.day, time.month, time.year + kFirstYear, time.hour, time.minute, time.second);
    dateTime.dayOfWeek = time.dayOfWeek;
    dateTime.dayOfYear = 0;
    return true;
}

bool VAK_UsbRtc::setDateTime(const VAK_RtcDateTime& dateTime)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false)) return false;
    const auto byte = [](int value) { return static_cast<std::int8_t>(value); };
    WireTime time{byte(dateTime.second),
                  byte(dateTime.minute),
                  byte(dateTime.hour),
                  byte(dateTime.day),
                  byte(dateTime.dayOfWeek),
                  byte(dateTime.month),
                  byte(dateTime.year - kFirstYear),
                  0};
    if (device->writeControlTransfert({kClockRequest, 0, 0, &time, sizeof time})) return true;
    device->handleLastUsbError();
    return false;
}
