/*
 * Gives the base bus a new, closed channel for each interface whose vendor and product id belong
 * here, provided the software profile enables the secondary bus. The base calls this on each
 * enumeration and each scan of a search.
 */
#include "KorDevices/KorUsb/transport/VAK_CypressUsbBus.h"

#include "KorDevices/KorUsb/transport/VAK_CypressUsbTransfert.h"
#include "devices/VAK_VakLibrary.h"
#include "runtime/VAK_Error.h"

namespace {

constexpr std::uint16_t kFirstProductOfLaterFamilies = 0x0400;

} // namespace

VAK_CypressUsbBus::VAK_CypressUsbBus(UsbPlatform& platform) : VAK_Object("VAK_CypressUsbBus"), platform(platform) {}

VAK_CypressUsbBus::~VAK_CypressUsbBus()
{
    // Done here because the base destructor is too late: removal may call overrides of this class.
    removeAllDevices();
}

bool VAK_CypressUsbBus::isResponsible(const UsbDeviceInfo& device)
{
    VAK_SoftwareProfile* profile = VAK_VakLibrary::currentSoftwareProfile();
    // For example, 0x0303 passes and 0x0400 doesn't.
    return profile && profile->isBusEnabled(VAK_SecondaryUsbBus) && device.vendorId == kMakerVendorId &&
           device.productId < kFirstProductOfLaterFamilies;
}

bool VAK_CypressUsbBus::listUsbTransferts(Transferts& found)
{
    std::vector<UsbDeviceInfo> devices;
    if (const std::int32_t result = platform.list(devices)) {
        setSystemError(result);
        return false;
    }
    for (const UsbDeviceInfo& device : devices)
        if (isResponsible(device)) found.push_back(std::make_shared<VAK_CypressUsbTransfert>(platform, device));
    return true;
}
