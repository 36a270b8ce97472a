#include "KorDevices/KorUsb/transport/VAK_WinUsbTransfert.h"

#include "KorDevices/KorUsb/transport/VAK_WinUsbAssyncThread.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_WString.h"
#include "runtime/threads/VAK_Thread.h"

#include <sstream>

namespace {

constexpr int kOpenAttempts = 5;
constexpr int kOpenPause = 100; // milliseconds

} // namespace

VAK_WinUsbTransfert::VAK_WinUsbTransfert(UsbPlatform& platform, VAK_WinUsbAssyncThread& thread, UsbDeviceInfo device,
                                         std::uint64_t foundTime)
    : VAK_Object("VAK_WinUsbTransfert"), VAK_UsbTransfert(foundTime), platform(platform), thread(thread),
      device(std::move(device))
{
}

VAK_WinUsbTransfert::~VAK_WinUsbTransfert()
{
    VAK_WinUsbTransfert::close();
}

bool VAK_WinUsbTransfert::open(bool patiently)
{
    VAK_MutexLocker locker(*this);
    if (currentConnection()) return true;
    for (int attemptsLeft = patiently ? kOpenAttempts : 1; attemptsLeft > 0; --attemptsLeft) {
        std::unique_ptr<UsbConnection> opened;
        const std::int32_t result = platform.open(device.path, opened);
        if (result == UsbSuccess) {
            VAK_MutexLocker connectionLocker(connectionMutex);
            connection = std::move(opened);
            setWriteLost(false);
            return true;
        }
        setSystemError(result);
        const std::int32_t error = lastError();
        logError("[VAK_WinUsbTransfert::open]Unable to Create a symbolic link to device interface: " + device.path +
                 "tryAgain: " + std::to_string(attemptsLeft));
        createError(error);
        if (error != VAK_PermissionDenied && error != VAK_FileNotFound && error != VAK_InvalidHandle) return false;
        if (attemptsLeft > 1) VAK_Thread::sleep(kOpenPause);
    }
    return false;
}

void VAK_WinUsbTransfert::close()
{
    VAK_MutexLocker locker(*this);
    std::shared_ptr<UsbConnection> closing;
    {
        VAK_MutexLocker connectionLocker(connectionMutex);
        closing.swap(connection);
    }
    if (!closing) return;
    thread.removePendingTransferts(this); // first, so that their cancellation is not reported
    closing->close();
}

bool VAK_WinUsbTransfert::writeControlTransfert(const VAK_UsbControlRequest& request)
{
    return controlTransfert("writeControlTransfert", false, request);
}

bool VAK_WinUsbTransfert::readControlTransfert(const VAK_UsbControlRequest& request)
{
    return controlTransfert("readControlTransfert", true, request);
}

bool VAK_WinUsbTransfert::controlTransfert(const char* operation, bool fromDevice, const VAK_UsbControlRequest& request)
{
    VAK_MutexLocker locker(*this);
    const std::shared_ptr<UsbConnection> current = currentConnection();
    std::uint32_t moved = 0;
    const std::int32_t result = current ? current->control({fromDevice, request.request, request.value, request.index},
                                                           request.data, request.length, moved, request.timeout)
                                        : UsbInvalidHandle;
    if (request.transferred) *request.transferred = result == UsbSuccess ? moved : 0;
    if (result == UsbSuccess) return true;

    const std::int32_t error = catchWinUsbErrorD(result);
    if (error == VAK_TimeOut || error == VAK_UsbPipeError) {
        std::ostringstream text;
        text << "[VAK_WinUsbTransfert::" << operation << (error == VAK_TimeOut ? "] TimeOut" : "] Pipe")
             << " Error with: bRequest=" << int(request.request) << ", wValue=" << request.value
             << ", wIndex=" << request.index << ", data=" << request.data << ", length=" << request.length;
        logError(text.str());
    }
    return false;
}

bool VAK_WinUsbTransfert::bulkTransfert(const BulkTransfert& transfert)
{
    VAK_MutexLocker locker(*this);
    const std::shared_ptr<UsbConnection> current = currentConnection();
    std::uint32_t moved = 0;
    const std::int32_t result =
        current ? current->bulk(transfert.endpoint, transfert.buffer, transfert.length, moved, transfert.timeout)
                : UsbInvalidHandle;
    if (transfert.transferred) *transfert.transferred = moved;
    if (result == UsbSuccess) return true;
    catchWinUsbErrorD(result);
    return false;
}

bool VAK_WinUsbTransfert::isAsyncTransfertPending(std::uint8_t endpoint)
{
    return thread.isTransfertPending(this, endpoint);
}

bool VAK_WinUsbTransfert::hasAsyncTransfertPending()
{
    return thread.isTransfertPending(this, {});
}

bool VAK_WinUsbTransfert::waitAsyncTransfert(std::uint8_t endpoint, std::uint32_t timeout)
{
    return thread.waitTransfert(this, endpoint, timeout);
}

bool VAK_WinUsbTransfert::asyncBulkTransfert(const AsyncBulkTransfert& transfert)
{
    const std::shared_ptr<UsbConnection> current = currentConnection();
    if (!current) {
        catchWinUsbErrorD(UsbInvalidHandle);
        return false;
    }
    const std::uint64_t id = thread.addPendingTransfert(shared_from_this(), transfert.endpoint);
    if (id == 0) return false;
    const auto done = [&thread = thread, id](std::int32_t result, std::uint32_t count) {
        thread.finishTransfert(id, result, count);
    };
    const std::int32_t result =
        current->submit(transfert.endpoint, transfert.buffer, transfert.length, transfert.timeout, done);
    if (result == UsbPending) return true;
    thread.removePendingTransfert(id);
    if (result == UsbSuccess) return true;
    catchWinUsbErrorD(result);
    return false;
}

bool VAK_WinUsbTransfert::abortTransfert(std::uint8_t endpoint)
{
    const std::shared_ptr<UsbConnection> current = currentConnection();
    const std::int32_t result = current ? current->abort(endpoint) : UsbInvalidHandle;
    if (result == UsbSuccess) return true;
    catchWinUsbErrorD(result);
    return false;
}

std::string VAK_WinUsbTransfert::getUsbDescriptorProductName()
{
    return readText(&UsbConnection::readProductName);
}

std::string VAK_WinUsbTransfert::getUsbDescriptorSerialNumber()
{
    return readText(&UsbConnection::readSerialNumber);
}

std::string VAK_WinUsbTransfert::readText(std::int32_t (UsbConnection::*reader)(std::u16string&))
{
    VAK_MutexLocker locker(*this);
    const std::shared_ptr<UsbConnection> current = currentConnection();
    if (!current) {
        createError(VAK_InternalUsbError);
        return {};
    }
    std::u16string text;
    if (const std::int32_t result = ((*current).*reader)(text)) {
        catchWinUsbErrorD(result);
        return {};
    }
    return VAK_WString(text.substr(0, text.find(u'\0'))).toStdString();
}

std::int32_t VAK_WinUsbTransfert::catchWinUsbErrorD(std::int32_t systemError)
{
    setSystemError(systemError);
    std::int32_t error = lastError();
    switch (error) {
    case VAK_FileNotFound:
    case VAK_CommandNotRecognised:
        error = VAK_DeviceDisconnected;
        break;
    case VAK_GeneralFailure:
        error = VAK_UsbPipeError;
        break;
    case VAK_InputOutputError:
        error = VAK_UsbTransferCancelled;
        break;
    case VAK_NoError:
    case VAK_OutOfMemory:
    case VAK_DeviceDisconnected:
    case VAK_TimeOut:
    case VAK_InternalUsbError:
    case VAK_InvalidHandle:
        return error;
    default:
        VAK_Object("VAK_WinUsbTransfert").logWarning("unkown error to cacth:" + std::to_string(error));
        return error;
    }
    createError(error);
    return error;
}

std::shared_ptr<UsbConnection> VAK_WinUsbTransfert::currentConnection()
{
    VAK_MutexLocker locker(connectionMutex);
    return connection;
}
