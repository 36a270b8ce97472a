/*
 * Records the last error code of each thread in one map for the whole process, guarded by a mutex,
 * and translates between errno, system error numbers, codes and texts. A failed system call is
 * reported through setSystemError, which turns errno into a system number where asked to and the
 * number into a code; createError passes a code on directly. Both end in setError, which files the
 * code under the calling thread's id, where the getters look it up. Reading doesn't clear an
 * entry: it stays until the thread records another code or ends.
 */
#include "runtime/VAK_Error.h"

#include "runtime/threads/VAK_Thread.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <new>

namespace {

struct ErrorText
{
    int32_t code;
    const char* text;
};

// As host programs and support know them.
constexpr ErrorText kErrorTexts[] = {
    {VAK_NoError, "[VAK]NoError"},
    {VAK_UnknownError, "[VAK]UnkownError"},
    {VAK_NetworkLibraryNotInitialised, "[System][Network]NetworkLibraryNotInitilised"},
    {VAK_InternalNetworkError, "[VAK]InternalNetworkError"},
    {VAK_InvalidSocket, "[VAK][Network]InvalidSocket(should be catch by VAK)"},
    {VAK_ConnectionRefused, "[System][Network]ConnexionRefused"},
    {VAK_NetworkTimeOut, "[System][Network]TimeOut"},
    {VAK_BrokenPipe, "[System]BrokenPipe"},
    {VAK_InvalidSlot, "[System]InvalidSlot"},
    {VAK_BadFileNumber, "[System]BadFileNumber EBADF on UNIX"},
    {VAK_PermissionDenied, "[System]Permission Denied"},
    {VAK_OutOfMemory, "[System]OutOfMemory"},
    {VAK_DeviceNotOpen,
     "[VAK]Try to acces to a device than is not open: if device state is closed: you don't open it, or device can be "
     "in error state"},
    {VAK_DisconnectedByPeer, "[System][NetworNetwork]ConnectionDisconnectByPeer, (should be catch by VAK)"},
    {VAK_DeviceDisconnected, "[VAK]Device Disconnected"},
    {VAK_InvalidUsbTransfer,
     "[VAK]Invalide Usb Transfert, a UsbDevice, without instancied methode to make Usb Transfert (should be catch by "
     "VAK)"},
    {VAK_DeviceUsedByOtherProgram, "[VAK]The Device you are trying to used is already used by another program"},
    {VAK_TimeOut, "[VAK]Time Out error (generaly should be cacth by VAK)"},
    {VAK_InternalUsbError, "[VAK]Internal USB error (Sould be catch by VAK)"},
    {VAK_NotSupported, "[VAK]Functionality Not Supported by the current Device"},
    {VAK_ShowTooBig, "[VAK] The show size is too big"},
    {VAK_TooManyScenes, "[VAK] The show contains to much scene"},
    {VAK_TooManyTimeTriggers, "[VAK] The show contains to much time trigger"},
    {VAK_OutOfBounds, "[Generic] you try to pass a out of bounds parameter (use by system error or VAK error)"},
    {VAK_UsageError, "[Generic] VAK usage Error"},
    {VAK_WrongShowVersion, "[VAK] The Show version is not CurrentShowVersion (=2)"},
    {VAK_ShowLoadFailed, "[VAK] An Error Occured while trying to load the show"},
    {VAK_InvalidArgument, "[Generic] Invalid Argument (use by system error or VAK error)"},
    {VAK_TryAgain, "[Generic] Try again (used by system error and VAK)"},
    {VAK_Interrupted, "[generic]Interrupted system call should be restarted "},
    {VAK_OperationNotPermitted, "[generic]Operation not permitted (generate by unix system to merge with other one?) "},
    {VAK_AddressInUse,
     "[System][NetworNetwork]Address Already In Use, (ie cannot listen a port it is already used by another "
     "application)"},
    {VAK_FileNotFound, "[Generic] Try to acces to a non existing file"},
    {VAK_CommunicationError, "[VAK]An error occured during Communication"},
    {VAK_DeviceAlreadyOpen, "[VAK]The Device you are trying to used is already open by your program"},
    {VAK_FirmwareTooOld, "[VAK]The Device Firmware is too old: update the device firware"},
    {VAK_FirmwareTooRecent,
     "[VAK]The Device Firmware is too recent: update software (or downgrade firmware: but quite dangerous)"},
    {VAK_NetworkUnreachable, "[System][Network]Network is unreachable or down"},
    {VAK_NoBufferSpace,
     "[System][Network]ENOBUFS: Insufficient buffer space is  available. \n The  socket cannot be created until "
     "sufficient resources are freed."},
    {VAK_InvalidHandle, "[System]Invalid Handle"},
    {VAK_NoRouteToHost, "[System][Network] No route to host"},
    {VAK_CommandNotRecognised,
     "[System]The device does not recognize the command. (look like a generic Win3é error, ocure whit winUSB with "
     "diconnected devices)"},
    {VAK_ShowEmpty, "[VAK] The show cannot be empty"},
    {VAK_UsbPipeError, "[VAK]Internal USB Pipe error (Sould be catch by VAK)"},
    {VAK_GeneralFailure, "[System] GEN Failure (windows) (should be catch by VAK)"},
    {VAK_InputOutputError, "[System] I/O error"},
    {VAK_InvalidMemoryAccess, "[System] Invalid Access To Memory Location"},
    {VAK_ShowFrequencyNotSupported, "[VAK] The show frequency is not supported"},
    {VAK_TooManyZones, "[VAK] The show containts too much zone"},
    {VAK_TooManyPages, "[VAK] The show containts too much pages"},
    {VAK_EmptyScene, "[VAK] The CSA show containts empty scene"},
    {VAK_ConnectionAborted, "[VAK][Networ]Conection aborded localy (should be catch by VAK)"},
    {VAK_InternalError, "[VAK] Internal errror inside VAK, case that should theorically never append that append"},
    {VAK_SocketClosed, "[VAK] Socket is already closed"},
    {VAK_NoDeviceMemory, "[VAK] Returned memory size by device is null, check Sdcard"},
    {VAK_InProgress, "[System] Operation now in progress"},
    {VAK_TooManyChannels, "[VAK] The CSA show exced maximum device channles count posibility"},
    {VAK_HostDown, "[System][Network]Host is Down"},
    {VAK_ClassAlreadyExists, "[System]Class Already Exist"},
    {VAK_UsbTransferCancelled, "[VAK]Usb transfert was canceled"},
    {VAK_BusEnumerationFailed, "[VAK]Almost One Bus failled to Enumerate"},
    {VAK_WrongThread, "[VAK]You cannont perform curent operation using this thread, (generaly call from a listener)"},
    {VAK_TestFailed, "[VAK]the test failed (generally hardware issue)"},
    {VAK_InvalidSerialNumber, "[VAK]The Device serial number is out of the range of its model"},
    {VAK_MissingFont, "[VAK] Missing Font"},
    {VAK_MakerDataMissing, "[VAK] This program does not have the maker's keys, firmware or infrared codes"},
};

// One row serves both directions: findSystemError goes from the number to the code and the errno,
// systemErrorOfErrno from the errno to the number.
struct SystemError
{
    int32_t number; // as Windows and Winsock count
    int32_t code;
    int errorNumber; // the errno that means the same, 0 for none
};

// Searches take the first match, so the order counts where a number occurs twice. EACCES and EPERM
// both become 5, but the text for 5 is that of EACCES, whose row comes first. Rows with the same
// number need the same code too, since the code of the later row is never read.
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
    {1117, VAK_InternalUsbError, 0}, // only USB transfers end with it
    {1167, VAK_DeviceDisconnected, ENODEV},
    {1410, VAK_ClassAlreadyExists, 0},
    {10004, VAK_Interrupted, EINTR},
    {10035, VAK_NetworkTimeOut, EAGAIN},
    {10035, VAK_NetworkTimeOut, EINPROGRESS},
    {10038, VAK_InternalNetworkError, ENOTSOCK},
    {10038, VAK_InternalNetworkError, EBADF},
    {10048, VAK_AddressInUse, EADDRINUSE},
    {10050, VAK_NetworkUnreachable, ENETDOWN},
    {10051, VAK_NetworkUnreachable, ENETUNREACH},
    {10053, VAK_ConnectionAborted, ECONNABORTED},
    {10054, VAK_DisconnectedByPeer, ECONNRESET},
    {10055, VAK_NoBufferSpace, ENOBUFS},
    {10058, VAK_SocketClosed, ESHUTDOWN},
    {10058, VAK_SocketClosed, EPIPE},
    {10060, VAK_NetworkTimeOut, ETIMEDOUT},
    {10061, VAK_ConnectionRefused, ECONNREFUSED},
    {10064, VAK_HostDown, EHOSTDOWN},
    {10065, VAK_NoRouteToHost, EHOSTUNREACH},
    {10093, VAK_NetworkLibraryNotInitialised, 0},
    {11001, VAK_NoRouteToHost, 0},
};

// Where an errno has no counterpart, it is kept above this number.
constexpr int32_t kPlainErrno = 0x20000000;

// Gives null for a number without a row. Callers must test for that, as every errno kept above
// kPlainErrno ends up here without a match.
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
    // With -1 the calling thread's errno is used, so no other call that could change errno may
    // come between the failure and this one. An errno of ETIMEDOUT becomes 10060 here and
    // VAK_NetworkTimeOut in the next line.
    const int32_t number = systemError == -1 ? systemErrorOfErrno(errno) : systemError;
    VAK_Error::instance().setError(VAK_Error::codeOfSystemError(number));
}

int32_t lastError()
{
    return VAK_Error::instance().getLastError();
}

int32_t systemErrorOfErrno(int errorNumber)
{
    // In the table an errno of 0 marks rows without a counterpart, so 0 is answered here and not
    // searched for.
    if (errorNumber == 0) return 0;
    for (const SystemError& error : kSystemErrors)
        if (error.errorNumber == errorNumber) return error.number;
    // The offset keeps such an errno apart from the numbers in the table, and getSystemErrorText
    // subtracts it again. ENOSPC, 28 on Linux, becomes 0x2000001C; its code is then
    // VAK_UnknownError, but its text is still found.
    return kPlainErrno + errorNumber;
}

VAK_Error& VAK_Error::instance()
{
    // In static storage, so that errors can be recorded when memory is short, and never destroyed, for late
    // destructors.
    alignas(VAK_Error) static unsigned char storage[sizeof(VAK_Error)];
    // The language runs this initialisation once, even when several threads arrive together, so
    // they all get the same registry.
    static VAK_Error* registry = new (storage) VAK_Error;
    return *registry;
}

// Takes a thread's code out of the registry when the thread ends: the system gives its id to another one.
class VAK_Error::ThreadEnd
{
public:
    // Runs on the ending thread itself, so callingThreadID still names the entry to remove. The
    // lock is needed because other threads may be using the map. Erasing does nothing when no
    // entry could be stored.
    ~ThreadEnd()
    {
        VAK_Error& registry = instance();
        VAK_MutexLocker locker(registry.mutex);
        registry.codes.erase(callingThreadID());
    }
};

void VAK_Error::setError(int32_t code)
{
    // Made when a thread first passes here, which makes its destructor run at the end of that
    // thread. It has no other use, but without it entries would pile up, and a new thread with a
    // reused id would start with an old error.
    thread_local const ThreadEnd end;
    VAK_MutexLocker locker(mutex);
    try {
        // Only a thread without an entry needs memory here; later errors overwrite the code in
        // place.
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

// Any thread may ask about another one. VAK_NoError is also the answer for an id without an entry,
// so it can't tell a thread that never failed from one that has ended. Reading needs the lock as
// well, since another thread may be inserting or erasing.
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
    for (const ErrorText& error : kErrorTexts)
        if (error.code == code) return error.text;
    // The recursion ends after one step because kErrorTexts has a row for VAK_UnknownError.
    // Without that row an unlisted code would recurse without end.
    return errorCodeText(VAK_UnknownError);
}

// Several numbers can share a code, as 996 and 997 both give VAK_InProgress, so the number can't
// be recovered from the code afterwards.
int32_t VAK_Error::codeOfSystemError(int32_t systemError)
{
    const SystemError* error = findSystemError(systemError);
    return error ? error->code : VAK_UnknownError;
}

std::string VAK_Error::getSystemErrorText(int32_t systemError)
{
    const SystemError* error = findSystemError(systemError);
    // A number above kPlainErrno carries its errno within itself; for others the errno comes from
    // the table row. 10061 leads to ECONNREFUSED and its description, while 31 has a row without
    // an errno and gets the fixed text below.
    const int errorNumber = systemError > kPlainErrno ? systemError - kPlainErrno : error ? error->errorNumber : 0;
    // The function is a GNU extension that returns null for an errno it doesn't know. A
    // std::string can't be made from null, hence the test in the return.
    const char* text = errorNumber ? strerrordesc_np(errorNumber) : nullptr;
    return text ? text : "FormatMessage failled";
}
