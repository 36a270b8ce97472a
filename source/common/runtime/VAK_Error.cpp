#include "runtime/VAK_Error.h"

#include "runtime/VAK_Thread.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <new>

namespace {

// The texts as host programs and support know them, by code. A code without a text of its own reads as code 1.
constexpr const char* kErrorTexts[] = {
    "[VAK]NoError",
    "[VAK]UnkownError",
    "[System][Network]NetworkLibraryNotInitilised",
    "[VAK]InternalNetworkError",
    "[VAK][Network]InvalidSocket(should be catch by VAK)",
    "[System][Network]ConnexionRefused",
    "[System][Network]TimeOut",
    "[System]BrokenPipe",
    "[System]InvalidSlot",
    "[System]BadFileNumber EBADF on UNIX",
    "[System]Permission Denied",
    "[System]OutOfMemory",
    "[VAK]Try to acces to a device than is not open: if device state is closed: you don't open it, or device can be in "
    "error state",
    "[System][NetworNetwork]ConnectionDisconnectByPeer, (should be catch by VAK)",
    "[VAK]Device Disconnected",
    "[VAK]Invalide Usb Transfert, a UsbDevice, without instancied methode to make Usb Transfert (should be catch by "
    "VAK)",
    "[VAK]The Device you are trying to used is already used by another program",
    "[VAK]Time Out error (generaly should be cacth by VAK)",
    "[VAK]Internal USB error (Sould be catch by VAK)",
    "[VAK]Functionality Not Supported by the current Device",
    "[VAK] The show size is too big",
    "[VAK] The show contains to much scene",
    "[VAK] The show contains to much time trigger",
    "[Generic] you try to pass a out of bounds parameter (use by system error or VAK error)",
    "[Generic] VAK usage Error",
    nullptr,
    "[VAK] The Show version is not CurrentShowVersion (=2)",
    "[VAK] An Error Occured while trying to load the show",
    "[Generic] Invalid Argument (use by system error or VAK error)",
    "[Generic] Try again (used by system error and VAK)",
    "[generic]Interrupted system call should be restarted ",
    "[generic]Operation not permitted (generate by unix system to merge with other one?) ",
    "[System][NetworNetwork]Address Already In Use, (ie cannot listen a port it is already used by another "
    "application)",
    "[Generic] Try to acces to a non existing file",
    "[VAK]An error occured during Communication",
    "[VAK]The Device you are trying to used is already open by your program",
    "[VAK]The Device Firmware is too old: update the device firware",
    "[VAK]The Device Firmware is too recent: update software (or downgrade firmware: but quite dangerous)",
    "[System][Network]Network is unreachable or down",
    "[System][Network]ENOBUFS: Insufficient buffer space is  available. \n The  socket cannot be created until "
    "sufficient resources are freed.",
    "[System]Invalid Handle",
    "[System][Network] No route to host",
    "[System]The device does not recognize the command. (look like a generic Win3é error, ocure whit winUSB with "
    "diconnected devices)",
    "[VAK] The show cannot be empty",
    "[VAK]Internal USB Pipe error (Sould be catch by VAK)",
    "[System] GEN Failure (windows) (should be catch by VAK)",
    "[System] I/O error",
    "[System] Invalid Access To Memory Location",
    "[VAK] The show frequency is not supported",
    "[VAK] The show containts too much zone",
    "[VAK] The show containts too much pages",
    "[VAK] The CSA show containts empty scene",
    "[VAK][Networ]Conection aborded localy (should be catch by VAK)",
    nullptr,
    "[VAK] Internal errror inside VAK, case that should theorically never append that append",
    "[VAK] Socket is already closed",
    "[VAK] Returned memory size by device is null, check Sdcard",
    "[System] Operation now in progress",
    "[VAK] The CSA show exced maximum device channles count posibility",
    "[System][Network]Host is Down",
    "[System]Class Already Exist",
    "[VAK]Usb transfert was canceled",
    "[VAK]Almost One Bus failled to Enumerate",
    "[VAK]You cannont perform curent operation using this thread, (generaly call from a listener)",
    "[VAK]the test failed (generally hardware issue)",
    "[VAK]The Device serial number is out of the range of its model",
    nullptr,
    nullptr,
    nullptr,
    nullptr,
    nullptr,
    "[VAK] Missing Font",
};

struct SystemError
{
    int32_t number; // as Windows and Winsock count
    int32_t code;
    int errorNumber; // the errno that means the same, 0 for none
};

constexpr SystemError kSystemErrors[] = {
    {0, VAK_NoError, 0},
    {2, VAK_FileNotFound, ENOENT},
    {5, VAK_PermissionDenied, EACCES},
    {5, VAK_PermissionDenied, EPERM},
    {6, VAK_InvalidHandle, 0},
    {22, VAK_CommandNotRecognised, 0},
    {31, VAK_GeneralFailure, 0},
    {121, VAK_TimeOut, 0},
    {995, VAK_InputOutputError, ECANCELED},
    {996, VAK_InProgress, 0},
    {997, VAK_InProgress, 0},
    {998, VAK_InvalidMemoryAccess, 0},
    {1167, VAK_DeviceDisconnected, ENODEV},
    {1410, VAK_ClassAlreadyExists, 0},
    {10004, VAK_Interrupted, EINTR},
    {10035, VAK_NetworkTimeOut, EAGAIN},
    {10035, VAK_NetworkTimeOut, EINPROGRESS},
    {10038, VAK_InternalNetworkError, ENOTSOCK},
    {10038, VAK_InternalNetworkError, EBADF},
    {10048, VAK_AddressInUse, EADDRINUSE},
    {10053, VAK_ConnectionAborted, ECONNABORTED},
    {10054, VAK_DisconnectedByPeer, ECONNRESET},
    {10055, VAK_NoBufferSpace, ENOBUFS},
    {10058, VAK_SocketClosed, ESHUTDOWN},
    {10058, VAK_SocketClosed, EPIPE},
    {10060, VAK_NetworkTimeOut, ETIMEDOUT},
    {10061, VAK_ConnectionRefused, ECONNREFUSED},
    {10065, VAK_NoRouteToHost, EHOSTUNREACH},
    {10093, VAK_NetworkLibraryNotInitialised, 0},
    {11001, VAK_NoRouteToHost, 0},
};

// Where an errno has no counterpart, it is kept above this number.
constexpr int32_t kPlainErrno = 0x20000000;

const SystemError* findSystemError(int32_t number)
{
    const auto found = std::find_if(std::begin(kSystemErrors), std::end(kSystemErrors),
                                    [number](const SystemError& error) { return error.number == number; });
    return found == std::end(kSystemErrors) ? nullptr : found;
}

} // namespace

void createError(int32_t code)
{
    VAK_Error::instance().setError(code);
}

void setSystemError(int32_t systemError)
{
    const int32_t number = systemError == -1 ? systemErrorOfErrno(errno) : systemError;
    VAK_Error::instance().setError(VAK_Error::codeOfSystemError(number));
}

int32_t lastError()
{
    return VAK_Error::instance().getLastError();
}

int32_t systemErrorOfErrno(int errorNumber)
{
    if (errorNumber == 0) return 0;
    for (const SystemError& error : kSystemErrors)
        if (error.errorNumber == errorNumber) return error.number;
    return kPlainErrno + errorNumber;
}

VAK_Error& VAK_Error::instance()
{
    // In static storage, so that errors can be recorded when memory is short, and never destroyed, for late
    // destructors.
    alignas(VAK_Error) static unsigned char storage[sizeof(VAK_Error)];
    static VAK_Error* registry = new (storage) VAK_Error;
    return *registry;
}

void VAK_Error::setError(int32_t code)
{
    VAK_MutexLocker locker(mutex);
    try {
        codes[callingThreadID()] = code;
    } catch (const std::bad_alloc&) {
        // A thread's first error, and no memory left to note it: its caller still sees the operation fail.
    }
}

int32_t VAK_Error::getLastError()
{
    return getErrorOfThread(callingThreadID());
}

std::string VAK_Error::getLastErrorText()
{
    return errorCodeText(getLastError());
}

int32_t VAK_Error::getErrorOfThread(uint32_t threadId)
{
    VAK_MutexLocker locker(mutex);
    const auto found = codes.find(threadId);
    return found == codes.end() ? VAK_NoError : found->second;
}

std::string VAK_Error::getErrorTextOfThread(uint32_t threadId)
{
    return errorCodeText(getErrorOfThread(threadId));
}

std::string VAK_Error::errorCodeText(int32_t code)
{
    const bool known = code >= 0 && code < int32_t(std::size(kErrorTexts)) && kErrorTexts[code];
    return kErrorTexts[known ? code : VAK_UnknownError];
}

int32_t VAK_Error::codeOfSystemError(int32_t systemError)
{
    const SystemError* error = findSystemError(systemError);
    return error ? error->code : VAK_UnknownError;
}

std::string VAK_Error::getSystemErrorText(int32_t systemError)
{
    const SystemError* error = findSystemError(systemError);
    const int errorNumber = systemError > kPlainErrno ? systemError - kPlainErrno : error ? error->errorNumber : 0;
    const char* text = errorNumber ? strerrordesc_np(errorNumber) : nullptr;
    return text ? text : "FormatMessage failled";
}
