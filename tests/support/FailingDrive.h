// A drive that fails once a file has its new name. It takes the place of the system's fsync(), so only one source file
// of a test program can include it.
#pragma once

#include <cerrno>
#include <sys/stat.h>

class FailingDrive
{
public:
    FailingDrive() { exists = true; }
    ~FailingDrive() { exists = false; }

    static inline bool exists = false;
};

extern "C" int fsync(int file)
{
    // The folder comes last.
    struct stat status = {};
    if (!FailingDrive::exists || ::fstat(file, &status) != 0 || !S_ISDIR(status.st_mode)) return 0;
    errno = EIO;
    return -1;
}
