// Keeps the computer awake while it has to be, as while a show plays. A desktop that has seen neither mouse nor
// keyboard for a while would put it to sleep. Asks the desktop over D-Bus and never waits for its answer; without a
// desktop nothing happens. What it has asked for ends with the program at the latest. GUI thread.
#pragma once

#include <QTimer>

#include <functional>
#include <memory>
#include <vector>

class StayAwake
{
public:
    // Looks every second whether the computer has to stay awake.
    explicit StayAwake(std::function<bool()> isNeeded);
    ~StayAwake();

private:
    class Service;

    const std::function<bool()> isNeeded_;
    std::vector<std::unique_ptr<Service>> services_;
    QTimer clock_;
};
