/*
 * Runs a StayAwake against a session bus that the test starts for itself, on which three Service
 * objects play parts of the desktop and keep the numbers of the requests they hold. The test
 * switches the need on and off, starts one service late and restarts another. After each step it
 * waits until the held numbers are the expected ones, so it sees requests made, kept, repeated and
 * taken back.
 */
#include "window/StayAwake.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVirtualObject>
#include <QProcess>
#include <QTest>

#include <gtest/gtest.h>

namespace {

// How a part of the desktop is asked to keep the computer awake.
struct Manual
{
    const char* name;
    const char* path;
    const char* interface;
    const char* requestSignature;
    const char* takeBack;
};

// Answers an Inhibit call with a fresh number and holds that number until the call named in
// takeBack returns it.
class Service : public QDBusVirtualObject
{
public:
    Service(QDBusConnection& bus, const Manual& manual) : bus_(bus), manual_(manual)
    {
        bus_.registerVirtualObject(manual.path, this);
    }

    void start()
    {
        // A restarted service has forgotten its requests, but lastRequest_ runs on, so a request
        // made again is told from the old one by its number.
        requests.clear();
        EXPECT_TRUE(bus_.registerService(manual_.name));
    }
    void stop() { EXPECT_TRUE(bus_.unregisterService(manual_.name)); }

    QList<uint> requests;
    QVariantList lastArguments;

private:
    QString introspect(const QString&) const override { return {}; }
    bool handleMessage(const QDBusMessage& message, const QDBusConnection& bus) override
    {
        if (message.interface() != manual_.interface) return false;
        if (message.member() == "Inhibit" && message.signature() == manual_.requestSignature) {
            lastArguments = message.arguments();
            requests.append(++lastRequest_);
            return bus.send(message.createReply(lastRequest_));
        }
        // A number that is not held makes removeOne() false, and the call then counts as not
        // handled.
        return message.member() == manual_.takeBack && requests.removeOne(message.arguments().value(0).toUInt());
    }

    QDBusConnection& bus_;
    const Manual manual_;
    // Raised before use, so the first request gets 7.
    uint lastRequest_ = 6;
};

TEST(StayAwakeTest, EveryPartOfTheDesktopStaysAwakeWhileItHasTo)
{
    QProcess bus;
    bus.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
    ASSERT_TRUE(bus.waitForReadyRead());
    // Has to be set before the first connection to the session bus, which takes its address from
    // here.
    qputenv("DBUS_SESSION_BUS_ADDRESS", bus.readLine().trimmed());
    QDBusConnection desktop = QDBusConnection::connectToBus(QDBusConnection::SessionBus, "desktop");
    Service screen(desktop, {"org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver",
                             "org.freedesktop.ScreenSaver", "ss", "UnInhibit"});
    Service power(desktop, {"org.freedesktop.PowerManagement", "/org/freedesktop/PowerManagement/Inhibit",
                            "org.freedesktop.PowerManagement.Inhibit", "ss", "UnInhibit"});
    Service session(desktop, {"org.gnome.SessionManager", "/org/gnome/SessionManager", "org.gnome.SessionManager",
                              "susu", "Uninhibit"});
    screen.start();
    session.start();

    bool isNeeded = false;
    const StayAwake stayAwake([&] { return isNeeded; });
    const auto haveRequests = [&](const QList<uint>& ofScreen, const QList<uint>& ofPower,
                                  const QList<uint>& ofSession) {
        // Calls over the bus arrive through the event loop, so the lists are compared again and
        // again until they match or the wait times out.
        return QTest::qWaitFor(
            [&] { return screen.requests == ofScreen && power.requests == ofPower && session.requests == ofSession; });
    };
    isNeeded = true;
    EXPECT_TRUE(haveRequests({7}, {}, {7}));
    constexpr uint againstIdlenessOnly = 8; // any other flag could hold up a log-out
    EXPECT_EQ(session.lastArguments.last().toUInt(), againstIdlenessOnly);
    power.start();
    EXPECT_TRUE(haveRequests({7}, {7}, {7}));
    screen.stop();
    screen.start();
    // Only the restarted service is asked again: its number goes from 7 to 8 while the others
    // still hold 7.
    EXPECT_TRUE(haveRequests({8}, {7}, {7}));
    isNeeded = false;
    EXPECT_TRUE(haveRequests({}, {}, {}));
    isNeeded = true;
    EXPECT_TRUE(haveRequests({9}, {8}, {8}));

    bus.kill();
    bus.waitForFinished();
}

} // namespace
