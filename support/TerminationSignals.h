// Ends the program in order when the system asks for it (Ctrl+C, a service that stops, a terminal that is closed): the
// user is asked about unsaved work, devices are closed and settings are written. One exists per process, in main; GUI
// thread.
#pragma once

#include <QSocketNotifier>
#include <QTimer>

#include <memory>

class TerminationSignals
{
public:
    // When somebody who read the program's messages has gone, the light goes on. Called first of all in main, since Qt
    // may write a message as soon as its application object is made.
    static void ignoreClosedOutput();

    // Unattended, nobody can be asked: the program ends at once.
    explicit TerminationSignals(bool unattended);

    // For a start-up that was still on its way.
    bool wereReceived() const { return received_; }
    // While the windows close because of one: only what would be lost is worth a question.
    static bool isEnding();

private:
    void end();

    const bool unattended_;
    bool received_ = false;
    std::unique_ptr<QSocketNotifier> notifier_;
    QTimer nextTry_;
};
