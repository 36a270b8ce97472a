#include "window/StayAwake.h"

#include <QDBusConnection>
#include <QProcess>
#include <QTest>

#include <gtest/gtest.h>

namespace {

// The part of a desktop that keeps the computer awake.
class Desktop : public QObject
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.ScreenSaver")

public:
    QList<uint> requests;

public slots:
    uint Inhibit(const QString&, const QString&)
    {
        requests.append(++lastRequest_);
        return lastRequest_;
    }
    void UnInhibit(uint request) { requests.removeOne(request); }

private:
    uint lastRequest_ = 6;
};

TEST(StayAwakeTest, TheDesktopStaysAwakeWhileAShowPlays)
{
    QProcess bus;
    bus.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
    ASSERT_TRUE(bus.waitForReadyRead());
    qputenv("DBUS_SESSION_BUS_ADDRESS", bus.readLine().trimmed());
    Desktop desktop;
    QDBusConnection connection = QDBusConnection::connectToBus(QDBusConnection::SessionBus, "desktop");
    ASSERT_TRUE(connection.registerObject("/org/freedesktop/ScreenSaver", &desktop, QDBusConnection::ExportAllSlots));
    ASSERT_TRUE(connection.registerService("org.freedesktop.ScreenSaver"));

    bool isPlaying = false;
    const StayAwake stayAwake([&] { return isPlaying; });
    for (const uint request : {7, 8}) {
        isPlaying = true;
        EXPECT_TRUE(QTest::qWaitFor([&] { return desktop.requests == QList{request}; }));
        isPlaying = false;
        EXPECT_TRUE(QTest::qWaitFor([&] { return desktop.requests.isEmpty(); }));
    }
    bus.kill();
    bus.waitForFinished();
}

} // namespace

#include "StayAwakeTest.moc"
