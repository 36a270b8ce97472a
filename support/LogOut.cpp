#include "support/LogOut.h"

#include "support/HeldKeyFilter.h"
#include "support/dialogs/Dialogs.h"

#include <QApplication>
#include <QEventLoop>
#include <QEventLoopLocker>
#include <QKeyEvent>
#include <QPointer>
#include <QScopedValueRollback>
#include <QScreen>
#include <QSessionManager>
#include <QStandardPaths>
#include <QStyleHints>
#include <QThread>
#include <QTimer>
#include <QWindow>

#include <cerrno>
#include <sys/file.h>
#include <utility>

namespace {

// A dialog opens on the workspace of its parent and only above that. One whose parent belongs to the question as well
// keeps it, or a click could hide "Replace the file?" behind the file dialog.
void openInSight(QWindow& dialog)
{
    const QWindow* parent = dialog.transientParent();
    if (!parent || !(parent->flags() & Qt::WindowStaysOnTopHint)) {
        dialog.setTransientParent(nullptr);
        // Under X11, Qt makes a dialog without a parent one of all windows of the program.
        dialog.setFlags((dialog.flags() & ~Qt::WindowType_Mask) | Qt::Window);
    }
    dialog.setFlag(Qt::WindowStaysOnTopHint);
}

// Otherwise one question could hide that of another program, which may have the keyboard. Neither program knows where
// the other one's window is, so the screen decides.
void placeApart(QWindow& question, bool isFirst)
{
    const QPoint center = question.screen()->availableGeometry().center();
    question.setPosition(center - QPoint(question.width() / 2, isFirst ? 3 * question.height() / 2 : 0));
}

} // namespace

OpenQuestion::OpenQuestion()
    : lock_(QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) + "/corvane-log-out.lock")
{
    if (!lock_.open(QIODevice::ReadWrite)) return;
    isFirst_ = isLast();
    ::flock(lock_.handle(), LOCK_SH);
}

bool OpenQuestion::isLast()
{
    // This gives up the shared lock, even if it fails.
    const bool isLast = ::flock(lock_.handle(), LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
    ::flock(lock_.handle(), LOCK_UN); // the next question of another program would wait for it
    return isLast;
}

LogOut::LogOut()
{
    // Qt's own answer is to close all windows.
    QGuiApplication::setFallbackSessionManagementEnabled(false);
    connect(qApp, &QGuiApplication::commitDataRequest, this, [this](QSessionManager& session) {
        isAgreed_ = !session.allowsInteraction() || isAllowed();
        if (!isAgreed_) session.cancel();
    });
    qApp->installEventFilter(this);
}

bool LogOut::isAllowed(std::chrono::milliseconds patience)
{
    if (QThread::currentThread()->loopLevel() > 1) return false;
    isAgreed_ = ask(patience);
    if (isAgreed_ && question_) waitForOthers();
    question_.reset();
    return isAgreed_;
}

bool LogOut::ask(std::chrono::milliseconds patience)
{
    // One after the other: behind "Replace the file?" the file dialog is still open.
    constexpr std::chrono::milliseconds kInterval(100);
    QTimer closing;
    connect(&closing, &QTimer::timeout, [&closing, kInterval] {
        closing.setInterval(kInterval);
        Dialogs::closeFront();
    });
    closing.start(patience);
    const QScopedValueRollback<bool> asking(isAsking_, true);
    const QPointer<QWidget> window = QApplication::activeWindow();
    const bool isAllowed = Dialogs::mayCloseMainWindow();
    // The window manager doesn't know whose question it was, and may give the keyboard to nobody. If nobody has
    // answered, another program may be in use; if the session ends, the next question may be that of another one.
    if (!isAllowed && window && closing.intervalAsDuration() == patience) window->activateWindow();
    return isAllowed;
}

// GNOME ends the session when the first program agrees, and the work of one that is still asking would be lost.
void LogOut::waitForOthers()
{
    constexpr std::chrono::milliseconds kInterval(50);
    bool isLast = question_->isLast();
    if (isLast) return;
    const QEventLoopLocker running; // ending the program here would count as its agreement
    QEventLoop waiting;
    QTimer look;
    connect(&look, &QTimer::timeout, [&] {
        // One interval later: if the user has refused there, the session manager has to hear that first.
        if (!isAgreed_ || std::exchange(isLast, question_->isLast())) waiting.quit();
    });
    look.start(kInterval);
    waiting.exec();
}

bool LogOut::eventFilter(QObject* object, QEvent* event)
{
    if (isAsking_ && object->isWindowType() && filterQuestion(*static_cast<QWindow*>(object), *event)) return true;
    // Other filters take KeyPress for the show. ShortcutOverride comes before it, for every key. The one that has
    // answered the question may still be held.
    const QEvent::Type type = event->type();
    const bool isKey =
        type == QEvent::ShortcutOverride && !HeldKeyFilter::isRepeat(*static_cast<const QKeyEvent*>(event));
    if (isKey || type == QEvent::MouseButtonPress || type == QEvent::Wheel) isAgreed_ = false;
    if (type != QEvent::Quit) return false;
    // The session ends. Qt closes the windows first, and they ask again.
    if (isAgreed_) {
        QCoreApplication::quit();
    } else {
        const QScopedValueRollback<bool> asking(isAsking_, true);
        object->event(event);
        question_.reset();
    }
    return true;
}

bool LogOut::filterQuestion(QWindow& window, const QEvent& event)
{
    switch (event.type()) {
    case QEvent::Show:
        if (window.type() != Qt::Dialog) return false;
        openInSight(window);
        if (question_) return false;
        question_.emplace();
        placeApart(window, question_->isFirst());
        return false;
    case QEvent::Enter:
        entryPoint_ = static_cast<const QEnterEvent&>(event).globalPos();
        entryTime_.setRemainingTime(QApplication::doubleClickInterval());
        return false;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
        return isStray(static_cast<const QMouseEvent&>(event));
    default:
        return false;
    }
}

// Whether the question has only just appeared under the pointer, perhaps from behind the desktop's own dialog, and
// nobody has moved the pointer since. A finger always presses where it arrives, so it counts.
bool LogOut::isStray(const QMouseEvent& press) const
{
    const QPoint way = press.globalPos() - entryPoint_;
    return press.source() == Qt::MouseEventNotSynthesized && !entryTime_.hasExpired() &&
           qMax(qAbs(way.x()), qAbs(way.y())) <= QGuiApplication::styleHints()->mouseDoubleClickDistance();
}
