#include "host/usb/UsbPlatform.h"

#include "host/usb/LibUsbPlatform.h"
#include "runtime/VAK_Text.h"

#include <atomic>

namespace {

std::atomic<UsbPlatform*> replacement{nullptr};

} // namespace

std::string makeUsbPath(std::uint16_t vendorId, std::uint16_t productId, const std::string& socket)
{
    return formatString("USB#VID_%04X&PID_%04X#%s", vendorId, productId, socket.c_str());
}

std::string socketOfUsbPath(const std::string& path)
{
    return path.substr(path.rfind('#') + 1);
}

UsbPlatform& UsbPlatform::instance()
{
    if (UsbPlatform* platform = replacement) return *platform;
    static auto* platform = new LibUsbPlatform; // buses use it until the very end of the process
    return *platform;
}

void UsbPlatform::setInstance(UsbPlatform* platform)
{
    replacement = platform;
}
