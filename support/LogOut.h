// Answers the desktop when it is about to log out: an open dialog, or a user who cancels the question about unsaved
// work, keeps the session. Until the desktop really ends it, the program goes on, since the user of another program may
// cancel as well. One exists per process, in main; GUI thread.
//
// The desktop asks at any moment, so all dialogs of the question, from "Save?" to an error message, open in sight: on
// the current workspace, and above other programs. The second click of a double-click on the desktop's own "Log Out"
// button answers nothing.
#pragma once

#include <QDeadlineTimer>
#include <QFile>
#include <QObject>
#include <QPoint>

#include <chrono>
#include <optional>

class QMouseEvent;
class QWindow;

// Shows the other programs of this user, by a lock on a file, that this one is asking in a log-out.
class OpenQuestion
{
public:
    OpenQuestion();

    // Whether no other program was asking when this one began.
    bool isFirst() const { return isFirst_; }
    // Whether no other program is still asking. From the first call on, this question counts as answered.
    bool isLast();

private:
    QFile lock_;
    bool isFirst_ = true;
};

class LogOut : public QObject
{
public:
    LogOut();

    // GNOME hides our question behind its own, and ends the session after 90 seconds.
    static constexpr std::chrono::milliseconds kPatience = std::chrono::seconds(60);

    // Asks as closing the main window would. If this takes longer, all that it has opened is closed unanswered, which
    // keeps the session. If the user agrees, waits until other programs have their answers, too. Whoever goes on
    // working here meanwhile keeps the session.
    bool isAllowed(std::chrono::milliseconds patience = kPatience);

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    bool ask(std::chrono::milliseconds patience);
    void waitForOthers();
    bool filterQuestion(QWindow& window, const QEvent& event);
    bool isStray(const QMouseEvent& press) const;

    // The user has answered, and has done nothing since.
    bool isAgreed_ = false;
    bool isAsking_ = false;
    std::optional<OpenQuestion> question_;
    QPoint entryPoint_;        // where the pointer came to one of our windows
    QDeadlineTimer entryTime_; // runs for as long as a double-click can take
};
