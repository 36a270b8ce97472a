/*
 * Checks what a crash leaves on disk. Each crash happens in the child process of a death test,
 * while the parent reads the dump and the report from a temporary folder afterwards. The handler
 * is therefore set up inside the code that crashes.
 */
#include "app/crash/BreakpadQt.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QTest>
#include <csignal>
#include <gtest/gtest.h>
#include <thread>

namespace {

QStringList linesOf(const QDir& folder, const QString& filter)
{
    const QStringList names = folder.entryList({filter}, QDir::Files);
    // Anything but exactly one match gives an empty list, so a missing and a doubled file both
    // fail the callers.
    if (names.size() != 1) return {};
    QFile file(folder.filePath(names.first()));
    file.open(QIODevice::ReadOnly);
    return QString::fromUtf8(file.readAll()).split('\n');
}

void crash(const QString& folder, bool byException)
{
    BreakpadQt::GlobalHandler& handler = BreakpadQt::GlobalHandler::instance();
    handler.setDumpPath(folder);
    handler.setProductName("Corvane");
    handler.setOem("KLT");
    // An exception that leaves a thread function ends in std::terminate and SIGABRT, so join never
    // returns and the raise below is reached only without an exception.
    if (byException) std::thread([] { throw std::runtime_error("no more light"); }).join();
    ::raise(SIGSEGV);
}

// A crash leaves a dump that says where it was, and its report, whatever brought it about.
TEST(CrashHandlerDeathTest, LeavesDumpAndReport)
{
    for (const bool byException : {false, true}) {
        const QTemporaryDir folder;
        const QString path = folder.path();
        // ExitedWithCode wants a normal exit: the handler has to end the process with 128 plus the
        // signal, not let the signal kill it.
        EXPECT_EXIT(crash(path, byException), testing::ExitedWithCode(128 + (byException ? SIGABRT : SIGSEGV)), "");

        const QString dump = linesOf(path, "*.dmp").join('\n');
        EXPECT_TRUE(dump.contains("registers")) << dump.toStdString();
        EXPECT_TRUE(dump.contains("test_app+0x")) << dump.toStdString();
        EXPECT_TRUE(dump.contains("memory map"));
        EXPECT_EQ(dump.contains("exception no more light"), byException);

        const QStringList report = linesOf(path, "*.extra");
        ASSERT_EQ(report.size(), 8); // the last one ends with a line feed
        EXPECT_TRUE(report[0].startsWith("StartupTime="));
        EXPECT_EQ(report[1], "ProductName=Corvane");
        EXPECT_EQ(report[2], ""); // never set
        EXPECT_EQ(report[3], "OEM=KLT");
        // Skips the 12 characters of "StartupTime=" and expects the crash time to begin with the
        // same ten characters.
        EXPECT_EQ(report[6].left(20), "CrashTime=" + report[0].mid(12, 10));
    }
}

TEST(CrashHandlerDeathTest, HandsTheDumpToTheReporter)
{
    const QTemporaryDir folder;
    const QString path = folder.path();
    QFile reporter(folder.filePath("reporter"));
    reporter.open(QIODevice::WriteOnly);
    // Writes the number of arguments and the first one, and renames the file only when it is
    // complete, so the wait below never sees half of it.
    reporter.write("#!/bin/sh\necho $# \"$1\" > \"$1.part\" && mv \"$1.part\" \"$1.seen\"\n");
    reporter.close();
    reporter.setPermissions(QFile::ReadOwner | QFile::ExeOwner);

    const auto crashWithReporter = [&] {
        BreakpadQt::GlobalHandler::instance().setReporter(reporter.fileName());
        crash(path, false);
    };
    EXPECT_EXIT(crashWithReporter(), testing::ExitedWithCode(128 + SIGSEGV), "launcher .*reporter .*dmp");
    // The reporter may still be running when the crashed process has ended.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !linesOf(path, "*.seen").isEmpty(); }, 30000));
    EXPECT_EQ(linesOf(path, "*.seen").first(), "1 " + path + "//" + QDir(path).entryList({"*.dmp"}).value(0));
}

} // namespace
