// Ends the program in order when the system asks for it (Ctrl+C, a service that stops, a terminal that is closed):
// devices are closed and settings are written. One exists per process, in main; GUI thread.
#pragma once

#include <QSocketNotifier>

#include <functional>
#include <memory>

class TerminationSignals
{
public:
    // Calls `end` in the GUI thread for each such signal.
    explicit TerminationSignals(std::function<void()> end);

    // For a start-up that was still on its way.
    bool wereReceived() const { return received_; }

private:
    bool received_ = false;
    std::unique_ptr<QSocketNotifier> notifier_;
};
