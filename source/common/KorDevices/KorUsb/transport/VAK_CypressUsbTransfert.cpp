/*
 * Carries out blocking transfers over one platform connection and turns the platform's result
 * codes into the library's errors. Control transfers in both directions share one path, as do the
 * two descriptor texts. Nearly every result passes through check, so callers get a plain success
 * or failure and find the cause in lastError. Calls other than open need an earlier successful
 * open; without a connection they fail with an error.
 */
#include "KorDevices/KorUsb/transport/VAK_CypressUsbTransfert.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_WString.h"

VAK_CypressUsbTransfert::VAK_CypressUsbTransfert(UsbPlatform& platform, UsbDeviceInfo device)
    : VAK_Object("VAK_CypressUsbTransfert"), platform(platform), device(std::move(device))
{
}

bool VAK_CypressUsbTransfert::open(bool)
{
    // A second open keeps the running connection and so doesn't reset the device under its user.
    if (connection) return true;
    // A success leaves the last error as it was, so the test below still sees how the thread's
    // earlier work went.
    if (!check(platform.open(device.path, connection))) return false;
    // A thread whose work went well so far starts with a fresh device; after a failure the device is left as it is.
    if (lastError() == VAK_NoError && connection->reset() == UsbSuccess) {
        // The old connection goes first, so that the path is not opened a second time while it is
        // still held.
        connection.reset();
        return check(platform.open(device.path, connection));
    }
    return true;
}

bool VAK_CypressUsbTransfert::writeControlTransfert(const VAK_UsbControlRequest& request)
{
    return controlTransfert(false, request);
}

bool VAK_CypressUsbTransfert::readControlTransfert(const VAK_UsbControlRequest& request)
{
    return controlTransfert(true, request);
}

bool VAK_CypressUsbTransfert::controlTransfert(bool fromDevice, const VAK_UsbControlRequest& request)
{
    std::uint32_t moved = 0;
    const std::int32_t result = connection
                                    ? connection->control({fromDevice, request.request, request.value, request.index},
                                                          request.data, request.length, moved, request.timeout)
                                    : UsbInvalidHandle;
    // Written even after a failure, when it may tell of a partial transfer; 0 without a
    // connection.
    if (request.transferred) *request.transferred = moved;
    return check(result);
}

bool VAK_CypressUsbTransfert::bulkTransfert(const BulkTransfert& transfert)
{
    if (!connection || !connection->hasBulkEndpoint(transfert.endpoint)) {
        createError(VAK_InternalUsbError);
        return false;
    }
    std::uint32_t moved = 0;
    if (!check(connection->bulk(transfert.endpoint, transfert.buffer, transfert.length, moved, transfert.timeout)))
        return false;
    // Unlike in a control transfer, the caller's count stays untouched after a failure.
    if (transfert.transferred) *transfert.transferred = moved;
    return true;
}

std::string VAK_CypressUsbTransfert::getUsbDescriptorProductName()
{
    return readText(&UsbConnection::readProductName);
}

std::string VAK_CypressUsbTransfert::getUsbDescriptorSerialNumber()
{
    return readText(&UsbConnection::readSerialNumber);
}

std::string VAK_CypressUsbTransfert::readText(std::int32_t (UsbConnection::*reader)(std::u16string&))
{
    std::u16string text;
    if (!check(connection ? ((*connection).*reader)(text) : UsbInvalidHandle)) return {};
    // The text ends at its first NUL: "AB\0\0" gives "AB". Without one, find returns npos and
    // substr keeps everything.
    return VAK_WString(text.substr(0, text.find(u'\0'))).toStdString();
}

// True for a success; otherwise records the failure in the codes that this family's devices act on.
bool VAK_CypressUsbTransfert::check(std::int32_t systemError)
{
    if (systemError == UsbSuccess) return true;
    // This comes first because the switch reads the library code that it sets, not the platform's
    // number.
    setSystemError(systemError);
    switch (lastError()) {
    case VAK_FileNotFound:
    case VAK_CommandNotRecognised:
        createError(VAK_DeviceDisconnected);
        break;
    case VAK_GeneralFailure:
    case VAK_InputOutputError:
        createError(VAK_UsbPipeError);
        break;
    // Other codes stay as they are; the bus, for one, looks for VAK_PermissionDenied after a
    // failed open.
    default:
        break;
    }
    return false;
}
