#include "KorDevices/KorUsb/transport/VAK_UsbTransfert.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_Text.h"

VAK_UsbTransfert::VAK_UsbTransfert(std::uint64_t foundTime) : VAK_Object("VAK_UsbTransfert"), foundTime(foundTime) {}

bool VAK_UsbTransfert::readWholeAnswer(const VAK_UsbControlRequest& request)
{
    if (request.transferred) return readControlTransfert(request);
    std::uint32_t received = 0;
    VAK_UsbControlRequest counted = request;
    counted.transferred = &received;
    if (!readControlTransfert(counted)) return false;
    if (received == request.length) return true;
    createError(VAK_InternalUsbError);
    return false;
}

bool VAK_UsbTransfert::asyncBulkTransfert(const AsyncBulkTransfert&)
{
    createError(VAK_UsageError);
    return false;
}

bool VAK_UsbTransfert::abortTransfert(std::uint8_t)
{
    createError(VAK_UsageError);
    return false;
}

void VAK_UsbTransfert::addAsynchonousTransfertCallBack(AsynchonousTransfertCallBack* listener)
{
    listeners.addListener(listener);
}

void VAK_UsbTransfert::removeAsynchonousTransfertCallBack(AsynchonousTransfertCallBack* listener)
{
    listeners.removeListener(listener);
}

std::uint32_t VAK_UsbTransfert::getSerialNumber(bool* ok)
{
    std::uint32_t number = 0;
    const bool read = stringToNumber(getUsbDescriptorSerialNumber(), number, std::hex);
    if (ok) *ok = read;
    return read ? number : UINT32_MAX;
}

bool VAK_UsbTransfert::matchesDevice(std::int32_t vendorId, std::int32_t productId, const std::string& serialNumber)
{
    if (productId != getProductId() || vendorId != getVendorId()) return false;
    return serialNumber.empty() || isSameSerialNumber(getUsbDescriptorSerialNumber(), serialNumber);
}

bool VAK_UsbTransfert::isSameSerialNumber(const std::string& one, const std::string& other)
{
    if (one == other) return true;
    std::uint32_t number = 0;
    std::uint32_t otherNumber = 0;
    return stringToNumber(one, number, std::hex) && stringToNumber(other, otherNumber, std::hex) && number != 0 &&
           number == otherNumber;
}

bool VAK_UsbTransfert::notifyAsynchonousTransfertDone(std::uint8_t endpoint, std::int32_t status, std::uint32_t count)
{
    return listeners.notify(&AsynchonousTransfertCallBack::onAsynchonousTransfertDone, endpoint, status, count);
}
