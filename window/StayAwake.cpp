#include "window/StayAwake.h"

#include "support/QtTralex.h"

#include <QCoreApplication>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingReply>

namespace {

constexpr int kInterval = 1000; // milliseconds

QDBusPendingCall call(const char* method, const QVariantList& arguments)
{
    QDBusMessage message = QDBusMessage::createMethodCall("org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver",
                                                          "org.freedesktop.ScreenSaver", method);
    message.setArguments(arguments);
    return QDBusConnection::sessionBus().asyncCall(message);
}

} // namespace

StayAwake::StayAwake(std::function<bool()> isShowPlaying) : isShowPlaying_(std::move(isShowPlaying))
{
    QObject::connect(&clock_, &QTimer::timeout, [this] { update(); });
    clock_.start(kInterval);
}

void StayAwake::update()
{
    // Only the answer says what to take back.
    if (!answer_.isFinished() || isShowPlaying_() == isPlaying_) return;
    isPlaying_ = !isPlaying_;
    const QDBusPendingReply<uint> cookie = answer_;
    if (isPlaying_)
        answer_ = call("Inhibit", {QCoreApplication::applicationName(), QtTralex::tr("Play current scene")});
    else if (cookie.isValid())
        call("UnInhibit", {cookie.value()});
}
