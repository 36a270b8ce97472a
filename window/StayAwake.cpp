#include "window/StayAwake.h"

#include "support/QtTralex.h"

#include <QCoreApplication>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingReply>
#include <QDBusServiceWatcher>

namespace {

constexpr int kInterval = 1000; // milliseconds

struct Address
{
    const char* service;
    const char* path;
    const char* interface;
    QVariantList (*argumentsOf)(const QString& program, const QString& reason); // of "Inhibit"
    const char* takeBack;                                                       // the method that ends it
};

QVariantList plainRequest(const QString& program, const QString& reason)
{
    return {program, reason};
}

// For no window in particular. Logging out stays possible without a question.
QVariantList sessionRequest(const QString& program, const QString& reason)
{
    constexpr uint noWindow = 0;
    constexpr uint againstIdleness = 8;
    return {program, noWindow, reason, againstIdleness};
}

// Most desktops listen to the first one, the power manager of Xfce only to the second, and MATE only to the third.
constexpr Address kServices[] = {
    {"org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver", "org.freedesktop.ScreenSaver", plainRequest,
     "UnInhibit"},
    {"org.freedesktop.PowerManagement", "/org/freedesktop/PowerManagement/Inhibit",
     "org.freedesktop.PowerManagement.Inhibit", plainRequest, "UnInhibit"},
    {"org.gnome.SessionManager", "/org/gnome/SessionManager", "org.gnome.SessionManager", sessionRequest, "Uninhibit"},
};

} // namespace

// A part of the desktop that can keep the computer awake.
class StayAwake::Service
{
public:
    explicit Service(const Address& address)
        : address_(address), watcher_(address.service, QDBusConnection::sessionBus())
    {
        // One that has just started knows of nothing, unless it is what the answer comes from.
        QObject::connect(&watcher_, &QDBusServiceWatcher::serviceOwnerChanged,
                         [this](const QString&, const QString&, const QString& newOwner) {
                             if (!newOwner.isEmpty() && answer_.isFinished()) isAsked_ = false;
                         });
    }

    void keepAwake(bool isNeeded)
    {
        // Only the answer says what to take back.
        if (!answer_.isFinished() || isNeeded == isAsked_) return;
        isAsked_ = isNeeded;
        const QDBusPendingReply<uint> request = answer_;
        if (isNeeded)
            answer_ = call("Inhibit", address_.argumentsOf(QCoreApplication::applicationName(),
                                                           QtTralex::tr("Play current scene")));
        else if (request.isValid())
            call(address_.takeBack, {request.value()});
    }

private:
    QDBusPendingCall call(const char* method, const QVariantList& arguments) const
    {
        QDBusMessage message =
            QDBusMessage::createMethodCall(address_.service, address_.path, address_.interface, method);
        message.setArguments(arguments);
        return QDBusConnection::sessionBus().asyncCall(message);
    }

    const Address& address_;
    const QDBusServiceWatcher watcher_;
    QDBusPendingCall answer_ = QDBusPendingCall::fromError({});
    bool isAsked_ = false;
};

StayAwake::StayAwake(std::function<bool()> isNeeded) : isNeeded_(std::move(isNeeded))
{
    for (const Address& address : kServices)
        services_.push_back(std::make_unique<Service>(address));
    QObject::connect(&clock_, &QTimer::timeout, [this] {
        const bool isNeeded = isNeeded_();
        for (const auto& service : services_)
            service->keepAwake(isNeeded);
    });
    clock_.start(kInterval);
}

StayAwake::~StayAwake() = default;
