// Writes a dump of the process when it crashes: signal, thread, registers, backtrace with module offsets and the memory
// map, as text. After the fault only system calls and memory set aside beforehand are used. One exists per process.
#pragma once

#include <string>

class CrashWriter
{
public:
    // Runs after the dump was tried, in the crashed thread; the same care applies there. True ends the process, false
    // leaves it to the system's own handling.
    using Callback = bool (*)(const char* folder, const char* id, bool succeeded);

    explicit CrashWriter(Callback callback);
    // Gives the signals back.
    ~CrashWriter();
    CrashWriter(const CrashWriter&) = delete;
    CrashWriter& operator=(const CrashWriter&) = delete;

    // Where dumps go, as "<folder>//<id>.dmp"; also prepares the id of the next one.
    void setDumpFolder(const std::string& folder);
    // A dump of the running process, now.
    bool writeDump();
};
