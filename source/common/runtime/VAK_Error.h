#pragma once

#include "runtime/threads/VAK_Mutex.h"

#include <cstdint>
#include <map>
#include <string>

// What can go wrong in the hardware library. The numbers are known to host programs and to the devices' protocols.
enum VAK_ErrorCode : int32_t {
    VAK_NoError = 0,
    VAK_UnknownError = 1,
    VAK_NetworkLibraryNotInitialised = 2,
    VAK_InternalNetworkError = 3,
    VAK_InvalidSocket = 4,
    VAK_ConnectionRefused = 5,
    VAK_NetworkTimeOut = 6,
    VAK_BrokenPipe = 7,
    VAK_InvalidSlot = 8,
    VAK_BadFileNumber = 9,
    VAK_PermissionDenied = 10,
    VAK_OutOfMemory = 11,
    VAK_DeviceNotOpen = 12,
    VAK_DisconnectedByPeer = 13,
    VAK_DeviceDisconnected = 14,
    VAK_InvalidUsbTransfer = 15,
    VAK_DeviceUsedByOtherProgram = 16,
    VAK_TimeOut = 17,
    VAK_InternalUsbError = 18,
    VAK_NotSupported = 19,
    VAK_ShowTooBig = 20,
    VAK_TooManyScenes = 21,
    VAK_TooManyTimeTriggers = 22,
    VAK_OutOfBounds = 23,
    VAK_UsageError = 24,
    VAK_WrongShowVersion = 26,
    VAK_ShowLoadFailed = 27,
    VAK_InvalidArgument = 28,
    VAK_TryAgain = 29,
    VAK_Interrupted = 30,
    VAK_OperationNotPermitted = 31,
    VAK_AddressInUse = 32,
    VAK_FileNotFound = 33,
    VAK_CommunicationError = 34,
    VAK_DeviceAlreadyOpen = 35,
    VAK_FirmwareTooOld = 36,
    VAK_FirmwareTooRecent = 37,
    VAK_NetworkUnreachable = 38,
    VAK_NoBufferSpace = 39,
    VAK_InvalidHandle = 40,
    VAK_NoRouteToHost = 41,
    VAK_CommandNotRecognised = 42,
    VAK_ShowEmpty = 43,
    VAK_UsbPipeError = 44,
    VAK_GeneralFailure = 45,
    VAK_InputOutputError = 46,
    VAK_InvalidMemoryAccess = 47,
    VAK_ShowFrequencyNotSupported = 48,
    VAK_TooManyZones = 49,
    VAK_TooManyPages = 50,
    VAK_EmptyScene = 51,
    VAK_ConnectionAborted = 52,
    VAK_InternalError = 54,
    VAK_SocketClosed = 55,
    VAK_NoDeviceMemory = 56,
    VAK_InProgress = 57,
    VAK_TooManyChannels = 58,
    VAK_HostDown = 59,
    VAK_ClassAlreadyExists = 60,
    VAK_UsbTransferCancelled = 61,
    VAK_BusEnumerationFailed = 62,
    VAK_WrongThread = 63,
    VAK_TestFailed = 64,
    VAK_InvalidSerialNumber = 65,
    VAK_MissingFont = 71,
    VAK_MakerDataMissing = 100 // see VAK_MakerData
};

// Records why the calling thread's operation fails, just before it returns false, null or 0.
void createError(int32_t code);

// The same for a failed call of the operating system, by its Winsock or Windows number; -1 takes errno.
void setSystemError(int32_t systemError);

// Why the calling thread's last failing call failed, 0 when none has. A success does not reset it.
int32_t lastError();

// The number under which setSystemError knows an errno. Never pass an errno itself: the same numbers mean other errors.
int32_t systemErrorOfErrno(int errorNumber);

// The last error code of each thread that runs. One for the process, usable until its very end.
class VAK_Error
{
public:
    static VAK_Error& instance();

    void setError(int32_t code);
    int32_t getLastError();
    std::string getLastErrorText();
    // 0 for a thread that has ended.
    int32_t getErrorOfThread(uint32_t threadId);
    std::string getErrorTextOfThread(uint32_t threadId);

    // Codes without a text of their own read as unknown errors.
    static std::string errorCodeText(int32_t code);
    static int32_t codeOfSystemError(int32_t systemError);
    static std::string getSystemErrorText(int32_t systemError);

private:
    class ThreadEnd;

    VAK_Mutex mutex;
    std::map<uint32_t, int32_t> codes;
};
