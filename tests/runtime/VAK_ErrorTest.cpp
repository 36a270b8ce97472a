/*
 * Checks a thread's error code and its two translations. createError and setSystemError store a
 * code for the calling thread, lastError reads it back there, and VAK_Error::instance() finds it
 * by thread id for as long as that thread runs. The later tests follow a system number into a
 * library code, and a code or number into its text.
 */
#include "runtime/VAK_Error.h"

#include "runtime/VAK_Object.h"
#include "runtime/threads/VAK_Thread.h"

#include <cerrno>
#include <gtest/gtest.h>
#include <thread>

TEST(VAK_Error, EachThreadReadsItsOwnCode)
{
    createError(VAK_DeviceNotOpen);
    // The child starts at VAK_NoError although its creator has already stored a code. Joining it
    // before the last check makes its write come first, so a code shared by both threads would
    // show up there as VAK_TimeOut.
    std::thread([] {
        EXPECT_EQ(lastError(), VAK_NoError);
        EXPECT_EQ(VAK_Object::getLastErrorText(), "[VAK]NoError");
        createError(VAK_TimeOut);
        EXPECT_EQ(lastError(), VAK_TimeOut);
    }).join();
    EXPECT_EQ(lastError(), VAK_DeviceNotOpen);
}

// Its id may belong to another thread by now.
TEST(VAK_Error, AnEndedThreadLeavesNothing)
{
    uint32_t id = 0;
    std::thread([&] {
        // The id has to be taken inside the thread, because callingThreadID answers for its
        // caller.
        id = callingThreadID();
        createError(VAK_TimeOut);
        EXPECT_EQ(VAK_Error::instance().getErrorOfThread(id), VAK_TimeOut);
    }).join();
    EXPECT_EQ(VAK_Error::instance().getErrorOfThread(id), VAK_NoError);
}

TEST(VAK_Error, SystemErrorsBecomeLibraryCodes)
{
    // Numbers passed in directly are looked up as they are. Several may share a code, as 10060 and
    // 10035 do, and 12345 ends as VAK_UnknownError.
    const struct
    {
        int32_t number;
        int32_t code;
    } cases[] = {{10060, VAK_NetworkTimeOut}, {10035, VAK_NetworkTimeOut},    {10054, VAK_DisconnectedByPeer},
                 {2, VAK_FileNotFound},       {1167, VAK_DeviceDisconnected}, {0, VAK_NoError},
                 {12345, VAK_UnknownError}};
    for (const auto& test : cases) {
        setSystemError(test.number);
        EXPECT_EQ(lastError(), test.code) << test.number;
    }

    // This system's numbers mean other errors in the table: 5 is EIO, 22 EINVAL, 121 EREMOTEIO.
    const struct
    {
        int errorNumber;
        int32_t code;
    } own[] = {{ETIMEDOUT, VAK_NetworkTimeOut},
               {EAGAIN, VAK_NetworkTimeOut},
               {ENOENT, VAK_FileNotFound},
               {EACCES, VAK_PermissionDenied},
               {ECONNREFUSED, VAK_ConnectionRefused},
               {EPIPE, VAK_SocketClosed},
               {EIO, VAK_UnknownError},
               {EINVAL, VAK_UnknownError},
               {EREMOTEIO, VAK_UnknownError}};
    for (const auto& test : own) {
        // The argument -1 makes setSystemError take the number from errno, so errno is set right
        // before the call, where no other library call can overwrite it.
        errno = test.errorNumber;
        setSystemError(-1);
        EXPECT_EQ(lastError(), test.code) << test.errorNumber;
    }
}

TEST(VAK_Error, TextsBelongToTheirCodes)
{
    EXPECT_EQ(VAK_Error::errorCodeText(VAK_DeviceAlreadyOpen),
              "[VAK]The Device you are trying to used is already open by your program");
    EXPECT_EQ(VAK_Error::errorCodeText(VAK_InternalError),
              "[VAK] Internal errror inside VAK, case that should theorically never append that append");
    EXPECT_EQ(VAK_Error::errorCodeText(VAK_MissingFont), "[VAK] Missing Font");
    // Codes without a text of their own, a negative one among them, share one fallback text.
    for (const int code : {-1, 25, 72})
        EXPECT_EQ(VAK_Error::errorCodeText(code), "[VAK]UnkownError") << code;
    EXPECT_EQ(VAK_Error::getSystemErrorText(10061), "Connection refused");
    EXPECT_EQ(VAK_Error::getSystemErrorText(31), "FormatMessage failled");
}
