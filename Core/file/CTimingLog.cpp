#include "Core/file/CTimingLog.h"

#include "Core/show/ShowHost.h"

#include <QString>

CTimingLog::CTimingLog(const char* label, int line) : label_(label), line_(line)
{
    timer_.start();
}

CTimingLog::~CTimingLog()
{
    ShowHost* host = ShowHost::instance();
    if (!host || !host->wantsDebugLines()) return;
    const double milliseconds = timer_.nsecsElapsed() / 1e6;
    host->setDebugLine(
        line_, QStringLiteral("%1: %2 ms").arg(QString::fromUtf8(label_), QString::number(milliseconds, 'f', 2)),
        milliseconds);
}
