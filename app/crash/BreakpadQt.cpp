#include "app/crash/BreakpadQt.h"

#include "app/crash/CrashWriter.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QFileInfo>

#include <csignal>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace BreakpadQt {
namespace {

// Everything the callback needs lies ready in fixed buffers, since it runs in a process that has crashed.
enum ReportLine { StartupTime, ProductName, SoftName, Oem, BuildId, Version, CrashTime, LineCount };
char g_lines[LineCount][1024];
char g_reporter[1024];
long g_secondsEastOfUtc = 0;

void setLine(ReportLine line, const char* key, const QString& value)
{
    std::snprintf(g_lines[line], sizeof g_lines[line], "%s=%s", key, value.toLocal8Bit().constData());
}

// The local time, without the C library's time zone code, which takes locks. Dates and times of day only calculate.
void setTimeLine(ReportLine line, const char* key)
{
    constexpr qint64 kDay = 24 * 60 * 60 * 1000;
    timespec now = {};
    ::clock_gettime(CLOCK_REALTIME, &now);
    const qint64 local = (now.tv_sec + g_secondsEastOfUtc) * 1000 + now.tv_nsec / 1000000;
    const QDate date = QDate(1970, 1, 1).addDays(local / kDay);
    const QTime time = QTime::fromMSecsSinceStartOfDay(static_cast<int>(local % kDay));
    std::snprintf(g_lines[line], sizeof g_lines[line], "%s=%02d.%02d.%04d %02d:%02d:%02d.%03d", key, date.day(),
                  date.month(), date.year(), time.hour(), time.minute(), time.second(), time.msec());
}

void writeLine(int file, const char* text)
{
    // A report that can't be written whole is still of use.
    if (::write(file, text, std::strlen(text)) < 0 || ::write(file, "\n", 1) < 0) return;
}

void writeReport(const char* path)
{
    const int file = ::open(path, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return;
    setTimeLine(CrashTime, "CrashTime");
    for (const char* line : g_lines)
        writeLine(file, line);
    ::close(file);
}

void launcher(const char* dumpPath)
{
    if (!*g_reporter) return;
    // qDebug allocates memory, which a crashed process must not.
    for (const char* piece : {"launcher ", static_cast<const char*>(g_reporter), " "})
        if (::write(STDERR_FILENO, piece, std::strlen(piece)) < 0) break;
    writeLine(STDERR_FILENO, dumpPath);

    const pid_t child = ::_Fork();
    if (child != 0) {
        if (child > 0) ::waitpid(child, nullptr, 0);
        return;
    }
    // The reporter is detached and outlives this process.
    if (::_Fork() != 0) ::_exit(0);
    ::setsid();
    // The signal of the crash is blocked in its handler, and would stay so in the reporter.
    sigset_t none;
    sigemptyset(&none);
    ::sigprocmask(SIG_SETMASK, &none, nullptr);
    ::execl(g_reporter, g_reporter, dumpPath, static_cast<char*>(nullptr));
    ::_exit(127);
}

bool DumpCallback(const char* folder, const char* id, bool succeeded)
{
    char path[4096 + 64];
    std::snprintf(path, sizeof path, "%s//%s.extra", folder, id);
    writeReport(path);
    std::snprintf(path, sizeof path, "%s//%s.dmp", folder, id);
    launcher(path);
    return succeeded;
}

// Makes a relative path absolute. `setting` names it in the log.
QString besideProgram(const char* setting, const QString& path)
{
    if (!QDir::isRelativePath(path)) return path;
    const QString absolute = QDir::cleanPath(QCoreApplication::applicationDirPath() + "/" + path);
    qDebug("BreakpadQt: %s: %s -> %s", setting, qUtf8Printable(path), qUtf8Printable(absolute));
    return absolute;
}

} // namespace

GlobalHandler& GlobalHandler::instance()
{
    static GlobalHandler handler;
    return handler;
}

GlobalHandler::GlobalHandler()
{
    g_secondsEastOfUtc = QDateTime::currentDateTime().offsetFromUtc();
    setTimeLine(StartupTime, "StartupTime");
    writer_ = std::make_unique<CrashWriter>(DumpCallback);
    setReporter("tumblebox");
}

GlobalHandler::~GlobalHandler() = default;

void GlobalHandler::setDumpPath(const QString& folder)
{
    const QString path = besideProgram("setDumpPath", folder);
    writer_->setDumpFolder(QFile::encodeName(path).toStdString());
    QDir().mkpath(path);
}

void GlobalHandler::setReporter(const QString& program)
{
    const QString path = besideProgram("setReporter", program);
    const QByteArray name = QFileInfo::exists(path) ? QFile::encodeName(path) : QByteArray();
    std::snprintf(g_reporter, sizeof g_reporter, "%s", name.constData());
}

void GlobalHandler::setSoftName(const QString& name)
{
    setLine(SoftName, "SoftName", name);
}

void GlobalHandler::setProductName(const QString& name)
{
    setLine(ProductName, "ProductName", name);
}

void GlobalHandler::setOem(const QString& code)
{
    setLine(Oem, "OEM", code);
}

void GlobalHandler::setBuildId(const QString& id)
{
    setLine(BuildId, "BuildID", id);
}

void GlobalHandler::setVersion(const QString& version)
{
    setLine(Version, "Version", version);
}

bool GlobalHandler::writeMinidump()
{
    const bool written = writer_->writeDump();
    if (written)
        qDebug("BreakpadQt: writeMinidump() successed.");
    else
        qWarning("BreakpadQt: writeMinidump() failed.");
    return written;
}

} // namespace BreakpadQt
