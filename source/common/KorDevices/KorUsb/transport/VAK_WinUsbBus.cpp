#include "KorDevices/KorUsb/transport/VAK_WinUsbBus.h"

#include "KorDevices/KorUsb/transport/VAK_CypressUsbBus.h"
#include "KorDevices/KorUsb/transport/VAK_WinUsbTransfert.h"
#include "runtime/VAK_Error.h"

VAK_WinUsbBus::VAK_WinUsbBus(UsbPlatform& platform)
    : VAK_Object("VAK_WinUsbBus"), platform(platform), thread(platform, *this)
{
    thread.startThread();
}

VAK_WinUsbBus::~VAK_WinUsbBus()
{
    thread.stopThread(); // first, so that nothing arrives any more
    removeAllDevices();
}

bool VAK_WinUsbBus::checkCallingThread(bool allowListenerThread)
{
    if (allowListenerThread || !thread.isCurrentThread()) return true;
    createError(VAK_WrongThread);
    return false;
}

bool VAK_WinUsbBus::listUsbTransferts(Transferts& found)
{
    const std::uint64_t time = currentMicroseconds();
    std::vector<UsbDeviceInfo> devices;
    if (const std::int32_t result = platform.list(devices)) {
        setSystemError(result);
        return false;
    }
    for (const UsbDeviceInfo& device : devices)
        if (!VAK_CypressUsbBus::isResponsible(device)) found.push_back(makeTransfert(device, time));
    return true;
}

void VAK_WinUsbBus::onUsbArrival(const UsbDeviceInfo& device, std::uint64_t time)
{
    if (!VAK_CypressUsbBus::isResponsible(device)) onDeviceArrival(makeTransfert(device, time));
}

std::shared_ptr<VAK_UsbTransfert> VAK_WinUsbBus::makeTransfert(const UsbDeviceInfo& device, std::uint64_t foundTime)
{
    return std::make_shared<VAK_WinUsbTransfert>(platform, thread, device, foundTime);
}
