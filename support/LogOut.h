// Answers the desktop when it is about to log out: an open dialog, or a user who cancels the question about unsaved
// work, keeps the session. Until the desktop really ends it, the program goes on, since the user of another program may
// cancel as well. One exists per process, in main; GUI thread.
#pragma once

#include <QObject>

class LogOut : public QObject
{
public:
    LogOut();

    // Asks as closing the main window would.
    static bool isAllowed();

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    // The user has answered, and has done nothing since.
    bool isAgreed_ = false;
};
