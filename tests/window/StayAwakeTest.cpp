#include "window/StayAwake.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVirtualObject>
#include <QProcess>
#include <QTest>

#include <gtest/gtest.h>

namespace {

// A part of a desktop that keeps the computer awake.
class Service : public QDBusVirtualObject
{
public:
    Service(QDBusConnection& bus, const QString& name, const QString& path, const QString& interface)
        : bus_(bus), name_(name), interface_(interface)
    {
        bus_.registerVirtualObject(path, this);
    }

    void start()
    {
        requests.clear();
        EXPECT_TRUE(bus_.registerService(name_));
    }
    void stop() { EXPECT_TRUE(bus_.unregisterService(name_)); }

    QList<uint> requests;

private:
    QString introspect(const QString&) const override { return {}; }
    bool handleMessage(const QDBusMessage& message, const QDBusConnection& bus) override
    {
        if (message.interface() != interface_) return false;
        if (message.member() == "Inhibit") {
            requests.append(++lastRequest_);
            return bus.send(message.createReply(lastRequest_));
        }
        requests.removeOne(message.arguments().value(0).toUInt());
        return true;
    }

    QDBusConnection& bus_;
    const QString name_;
    const QString interface_;
    uint lastRequest_ = 6;
};

TEST(StayAwakeTest, EveryPartOfTheDesktopStaysAwakeWhileItHasTo)
{
    QProcess bus;
    bus.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
    ASSERT_TRUE(bus.waitForReadyRead());
    qputenv("DBUS_SESSION_BUS_ADDRESS", bus.readLine().trimmed());
    QDBusConnection desktop = QDBusConnection::connectToBus(QDBusConnection::SessionBus, "desktop");
    Service screen(desktop, "org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver",
                   "org.freedesktop.ScreenSaver");
    Service power(desktop, "org.freedesktop.PowerManagement", "/org/freedesktop/PowerManagement/Inhibit",
                  "org.freedesktop.PowerManagement.Inhibit");
    screen.start();

    bool isNeeded = false;
    const StayAwake stayAwake([&] { return isNeeded; });
    const auto haveRequests = [&](const QList<uint>& ofScreen, const QList<uint>& ofPower) {
        return QTest::qWaitFor([&] { return screen.requests == ofScreen && power.requests == ofPower; });
    };
    isNeeded = true;
    EXPECT_TRUE(haveRequests({7}, {}));
    power.start();
    EXPECT_TRUE(haveRequests({7}, {7}));
    screen.stop();
    screen.start();
    EXPECT_TRUE(haveRequests({8}, {7}));
    isNeeded = false;
    EXPECT_TRUE(haveRequests({}, {}));
    isNeeded = true;
    EXPECT_TRUE(haveRequests({9}, {8}));

    bus.kill();
    bus.waitForFinished();
}

} // namespace
