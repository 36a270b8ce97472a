/*
 * Turns an error code of the hardware library into the English sentence that a failed memory
 * operation is explained with.
 */
#include "views/standalone/MemoryTexts.h"

#include "runtime/VAK_Error.h"

const char* MemoryTexts::reasonFor(int error, bool keepsFiles)
{
    switch (error) {
    case VAK_ShowEmpty:
    case VAK_EmptyScene:
        return kNoScene;
    // An excess of pages is told as an excess of scenes.
    case VAK_TooManyScenes:
    case VAK_TooManyPages:
        return kTooManyScenes;
    case VAK_TooManyTimeTriggers:
        return kTooManyTimeTriggers;
    case VAK_ShowTooBig:
        return kTooLong;
    case VAK_NoDeviceMemory:
    case VAK_UsbPipeError: // the interface refuses what is written
        return whyUnusable(keepsFiles);
    case VAK_MissingFont:
        return "The font for the display of the interface is missing. Install this program again.";
    case VAK_FileNotFound:
    case VAK_ShowLoadFailed:
    case VAK_WrongShowVersion:
        return "The memory holds no show that this program can read.";
    case VAK_NoError:
    case VAK_UnknownError:
    case VAK_OutOfMemory:
    case VAK_UsageError:
    case VAK_InternalError:
    case VAK_NotSupported:
    case VAK_OperationNotPermitted:
        return nullptr;
    // A code without a case of its own is told as an interface that doesn't answer.
    // VAK_DeviceNotOpen, which the view passes when there is no memory, ends here.
    default:
        return kNoAnswer;
    }
}
