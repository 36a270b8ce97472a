// Measures how long a scope takes and writes "label: 0.42 ms" to a line of the debug information, while somebody looks
// at it. Lives on the stack of the function it measures, on any thread.
#pragma once

#include <QElapsedTimer>

class CTimingLog
{
public:
    CTimingLog(const char* label, int line);
    ~CTimingLog();
    CTimingLog(const CTimingLog&) = delete;
    CTimingLog& operator=(const CTimingLog&) = delete;

private:
    const char* label_;
    int line_;
    QElapsedTimer timer_;
};
