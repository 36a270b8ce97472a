// Keeps the computer awake while a show plays. A desktop that has seen neither mouse nor keyboard for a while would put
// it to sleep. Asks the desktop over D-Bus and never waits for its answer; without a desktop nothing happens. What it
// has asked for ends with the program at the latest. GUI thread.
#pragma once

#include <QDBusPendingCall>
#include <QTimer>

#include <functional>

class StayAwake
{
public:
    // Looks whether a show plays every second.
    explicit StayAwake(std::function<bool()> isShowPlaying);

private:
    void update();

    const std::function<bool()> isShowPlaying_;
    QTimer clock_;
    bool isPlaying_ = false;
    QDBusPendingCall answer_ = QDBusPendingCall::fromError({});
};
