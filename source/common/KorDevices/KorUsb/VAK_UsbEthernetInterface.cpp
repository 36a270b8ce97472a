#include "KorDevices/KorUsb/VAK_UsbEthernetInterface.h"

#include "KorDevices/KorNet/bus/VAK_KorNetBus.h"
#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"
#include "runtime/VAK_Error.h"

#include <array>

namespace {

constexpr std::uint8_t kMacRequest = 41;

} // namespace

VAK_UsbEthernetInterface::VAK_UsbEthernetInterface(VAK_KorUsbDevice* device)
    : VAK_Object("VAK_UsbEthernetInterface"), VAK_KorEthernetInterface(device), device(device)
{
    device->offerInterface(InterfaceId, this);
}

VAK_HostAddress VAK_UsbEthernetInterface::getIpAddress()
{
    createError(VAK_NotSupported);
    return {};
}

VAK_HostAddress VAK_UsbEthernetInterface::getNetworkMask()
{
    createError(VAK_NotSupported);
    return {};
}

bool VAK_UsbEthernetInterface::getMacAddress(std::vector<unsigned char>& mac)
{
    VAK_MutexLocker locker(device);
    if (!device->checkTransferReady(false)) return false;
    std::array<unsigned char, 6> address{};
    if (device->readControlTransfert({kMacRequest, 0, 0, address.data(), address.size()})) {
        mac.insert(mac.end(), address.begin(), address.end());
        return true;
    }
    // Old firmware stalls this request.
    if (lastError() == VAK_UsbPipeError)
        createError(VAK_NotSupported);
    else
        device->handleLastUsbError();
    return false;
}

bool VAK_UsbEthernetInterface::locateOnNetwork(std::uint64_t* microseconds)
{
    return VAK_KorNetBus::instance()->findDevice(device->getSerialNumber(), microseconds);
}

bool VAK_UsbEthernetInterface::findNetworkTwin(std::uint64_t* microseconds)
{
    const bool wasOpen = device->isOpen();
    if (wasOpen) device->close();
    const bool found = VAK_UsbEthernetInterface::locateOnNetwork(microseconds);
    const int error = lastError();
    // If that fails, the device's host goes on trying.
    if (wasOpen && !device->open(true) && device->getState() == VAK_Device::Closed)
        device->setState(VAK_Device::Disconnected);
    if (!found) createError(error);
    return found;
}
