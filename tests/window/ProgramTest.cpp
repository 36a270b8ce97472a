/*
 * Runs the real program as a child process and judges it from outside: by its answers on the
 * network, its exit status, the files it writes, the size of its window and the environment it
 * hands on. The fixture's constructor links the program into a temporary folder and prepares
 * settings and environment, but starts nothing, so a test can still change both before
 * process.start(). The tests then wait for an outward sign of life rather than for a fixed time.
 */
#include "support/CLivery.h"
#include "tests/main/PrivateNetwork.h"

#include <QCoreApplication>
#include <QDir>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>
#include <QUdpSocket>

#include <csignal>
#include <gtest/gtest.h>
#include <unistd.h>

namespace {

constexpr quint16 kRemotePort = 4003;
constexpr int kPatience = 60000;

// The program itself, in a folder of its own beside the tests, since it keeps its settings and crash reports there.
class ProgramTest : public testing::Test
{
protected:
    ProgramTest() : folder(QCoreApplication::applicationDirPath() + "/program-XXXXXX")
    {
        const QString program = folder.filePath("ORV2");
        const QByteArray original = QFile::encodeName(QCoreApplication::applicationDirPath() + "/ORV2");
        // A hard link makes the running program find itself in this folder, where a symbolic link
        // would lead back to the original's. It works only within one file system.
        EXPECT_EQ(::link(original.constData(), QFile::encodeName(program).constData()), 0);
        settings("");

        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("QT_QPA_PLATFORM", "offscreen");
        // A leak report at the end would change the exit code, which end() expects to be 0.
        environment.insert("LSAN_OPTIONS", "detect_leaks=0");
        process.setProcessEnvironment(environment);
        process.setProcessChannelMode(QProcess::ForwardedChannels);
        process.setWorkingDirectory(QCoreApplication::applicationDirPath());
        process.setProgram(program);
    }
    void SetUp() override
    {
        // The skip returns at once and keeps the test body from running, so the program isn't
        // started.
        if (!enterNewNetwork()) GTEST_SKIP() << "the program would broadcast on the real network";
        app.bind(QHostAddress::LocalHost);
    }
    ~ProgramTest() override
    {
        // This does nothing to a process that isn't running, as after a skip or end(). The program
        // goes before the screen it draws on.
        process.kill();
        process.waitForFinished();
        screen.terminate();
        screen.waitForFinished();
    }

    // Replaces the whole file. Keys in more belong to [General] until it opens a section of its
    // own.
    void settings(const QByteArray& more) const
    {
        QFile file(folder.filePath("_global.ini"));
        file.open(QIODevice::WriteOnly);
        file.write("[General]\nOEM=KLT\n" + more);
    }
    // Sends a new request at each call, since one that comes before the program listens is lost.
    // Callers repeat it through qWaitFor().
    bool answersDiscovery()
    {
        app.writeDatagram("action=discover", QHostAddress::LocalHost, kRemotePort);
        return app.waitForReadyRead(100);
    }
    // Returns the display.
    QString startScreen()
    {
        // The process number keeps tests that run at the same time apart: 123456 gives 50100 +
        // 3456, display :53556. The server writes its number to standard output when it is ready,
        // which is what the wait below is for. Without -noreset it would forget the resources that
        // xrdb sets as soon as its last client has left.
        screen.start("Xvfb", {QString(":%1").arg(50100 + getpid() % 10000), "-displayfd", "1", "-screen", "0",
                              "1920x1080x24", "-nolisten", "tcp", "-noreset"});
        EXPECT_TRUE(screen.waitForReadyRead(kPatience));
        return ':' + screen.readLine().trimmed();
    }
    // The program has to handle the signal itself: by default it would kill the process, which
    // isn't a NormalExit.
    void end(int signal)
    {
        ::kill(static_cast<pid_t>(process.processId()), signal);
        ASSERT_TRUE(process.waitForFinished(kPatience));
        EXPECT_EQ(process.exitStatus(), QProcess::NormalExit);
        EXPECT_EQ(process.exitCode(), 0);
    }

    QTemporaryDir folder;
    QProcess process, screen;
    QUdpSocket app;
};

TEST_F(ProgramTest, AnswersTheRemoteControlAndEndsInOrder)
{
    process.start();

    ASSERT_TRUE(QTest::qWaitFor([this] { return answersDiscovery(); }, kPatience));
    QByteArray answer(100, 0);
    answer.truncate(static_cast<int>(app.readDatagram(answer.data(), answer.size())));
    EXPECT_EQ(answer, "action=alive&name=KLT&learn_mode=1");

    end(SIGTERM);
}

// Nobody is there to be told, and nobody reads what the program prints.
TEST_F(ProgramTest, GoesOnWithoutItsLastShowAndEndsWithItsTerminal)
{
    settings("StartWithLastShow=true\n[files]\nrecentFileList=/missing.kwm\n");
    // Without this folder Qt writes its first message before the program has set up anything.
    QProcessEnvironment environment = process.processEnvironment();
    environment.remove("XDG_RUNTIME_DIR");
    process.setProcessEnvironment(environment);
    // Forwarded channels couldn't be closed from here. Writing to a pipe that nobody reads raises
    // SIGPIPE, which ends a program that doesn't provide for it.
    process.setProcessChannelMode(QProcess::SeparateChannels);
    process.start();
    process.closeReadChannel(QProcess::StandardOutput);
    process.closeReadChannel(QProcess::StandardError);
    ASSERT_TRUE(QTest::qWaitFor([this] { return answersDiscovery(); }, kPatience));
    end(SIGHUP);
}

TEST_F(ProgramTest, LeavesAReportOfACrash)
{
    const QDir crashes(folder.filePath("crashes"));
    process.start();
    // The program makes the folder when everything is ready for a crash.
    ASSERT_TRUE(QTest::qWaitFor([&] { return crashes.exists(); }, kPatience));
    ::kill(static_cast<pid_t>(process.processId()), SIGSEGV);
    ASSERT_TRUE(process.waitForFinished(kPatience));

    EXPECT_EQ(crashes.entryList({"*.dmp"}, QDir::Files).size(), 1);
    const QStringList reports = crashes.entryList({"*.extra"}, QDir::Files);
    ASSERT_EQ(reports.size(), 1);
    QFile report(crashes.filePath(reports.first()));
    report.open(QIODevice::ReadOnly);
    const QByteArray text = report.readAll();
    EXPECT_EQ(text.count('\n'), 7);
    // Four of the seven lines are compared; the leading newline demands another one before them.
    EXPECT_TRUE(text.contains("\nProductName=KLT\nSoftName=ORV2\nOEM=KLT\nBuildID=14.1223.10630.457\n"));
}

// A desktop at 200 % announces twice as many dots per inch.
TEST_F(ProgramTest, IsTwiceAsLargeOnAScreenAt200Percent)
{
    CLivery livery;
    ASSERT_TRUE(livery.InitSoftwareType("KLT", CLivery::SoftwareType::MainProgram));
    QProcessEnvironment environment = process.processEnvironment();
    environment.insert("QT_QPA_PLATFORM", "xcb");
    environment.insert("DISPLAY", startScreen());
    QProcess desktop;
    desktop.setProcessEnvironment(environment);
    // It reads standard input to its end, hence the closed channel, and must be done before the
    // program starts. 192 is twice the usual 96 dots.
    desktop.start("xrdb", {"-nocpp", "-merge"});
    desktop.write("Xft.dpi: 192\n");
    desktop.closeWriteChannel();
    ASSERT_TRUE(desktop.waitForFinished(kPatience));
    process.setProcessEnvironment(environment);
    process.start();

    QProcess ruler;
    ruler.setProcessEnvironment(environment);
    ruler.start("xdotool",
                {"search", "--sync", "--onlyvisible", "--classname", "ORV2", "getwindowgeometry", "--shell"});
    ASSERT_TRUE(ruler.waitForFinished(kPatience));
    // A splash 640 wide asks for WIDTH=1280; the newline keeps WIDTH=12800 from matching.
    const QString width = QString("WIDTH=%1\n").arg(2 * livery.GetImageSplash().width());
    EXPECT_TRUE(ruler.readAll().contains(width.toUtf8())) << width.toStdString();
}

// Wayland programs aren't asked before the session ends. The updater stands for all that is started from here.
TEST_F(ProgramTest, IsAnX11ProgramOnAWaylandDesktopButLetsOthersChoose)
{
    QFile updater(folder.filePath("updater"));
    ASSERT_TRUE(updater.open(QIODevice::WriteOnly));
    // Writing under another name and renaming makes the file appear complete, so the wait below
    // can't read half of it.
    updater.write("#!/bin/sh\nenv > \"$0.new\"; mv \"$0.new\" \"$0.environment\"\n");
    // Linux refuses to run a file that is still open for writing.
    updater.close();
    updater.setPermissions(QFile::ReadOwner | QFile::ExeOwner);
    QProcessEnvironment environment = process.processEnvironment();
    environment.remove("QT_QPA_PLATFORM");
    environment.insert("DISPLAY", startScreen());
    environment.insert("WAYLAND_DISPLAY", "wayland-0");
    environment.insert("XDG_SESSION_TYPE", "wayland");
    process.setProcessEnvironment(environment);
    // With forwarded channels there would be no error output to read below.
    process.setProcessChannelMode(QProcess::SeparateChannels);
    process.start();

    QFile inherited(updater.fileName() + ".environment");
    ASSERT_TRUE(QTest::qWaitFor([&] { return inherited.open(QIODevice::ReadOnly); }, kPatience));
    EXPECT_FALSE(inherited.readAll().contains("QT_QPA_PLATFORM="));
    EXPECT_FALSE(process.readAllStandardError().contains("wayland")) << "Qt has looked for Wayland";
}

} // namespace
