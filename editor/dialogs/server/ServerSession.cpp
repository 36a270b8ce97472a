/*
 * Lends the user interface to the library server for one action. While a session lives the wait
 * cursor stands, and server_ calls back through ServerUser to ask, warn or show how far it is.
 * window_ holds one window at a time, either progress or waiting, until endWaiting() or the end of
 * the session drops it.
 */
#include "editor/dialogs/server/ServerSession.h"

#include "editor/context/EditorContext.h"
#include "editor/dialogs/server/CProgressDlg.h"
#include "editor/dialogs/server/CWaitingDlg.h"
#include "support/dialogs/Dialogs.h"

#include <QGuiApplication>

namespace zephora {
namespace {

// The session shows the wait cursor, except while it waits for the user.
struct ArrowCursor
{
    // Qt keeps override cursors on a stack, so each push needs one restore; the destructor
    // uncovers the session's wait cursor again.
    ArrowCursor() { QGuiApplication::setOverrideCursor(Qt::ArrowCursor); }
    ~ArrowCursor() { QGuiApplication::restoreOverrideCursor(); }
};

} // namespace

ServerSession::ServerSession(const EditorContext& context, QWidget* parent)
    : parent_(parent), server_(context.settings.serverAddress, *this, http_)
{
    QGuiApplication::setOverrideCursor(Qt::WaitCursor);
}

ServerSession::~ServerSession()
{
    QGuiApplication::restoreOverrideCursor();
}

bool ServerSession::report(bool succeeded, const QString& success, const QString& failure)
{
    const ArrowCursor arrow;
    if (succeeded)
        Dialogs::information(parent_, "Info", success);
    else
        Dialogs::critical(parent_, "Error", failure);
    return succeeded;
}

void ServerSession::showMessage(const QString& caption, const QString& text)
{
    const ArrowCursor arrow;
    Dialogs::warning(parent_, caption, text);
}

bool ServerSession::askYesNo(const QString& caption, const QString& text)
{
    const ArrowCursor arrow;
    return Dialogs::question(parent_, caption, text, QMessageBox::Yes | QMessageBox::No, QMessageBox::No) ==
           QMessageBox::Yes;
}

void ServerSession::showProgress(const QString& title, int step, int steps)
{
    // The cast gives null for no window and for one of the other kind. Title and steps count only
    // when the window is made.
    if (!qobject_cast<CProgressDlg*>(window_.get())) window_ = std::make_unique<CProgressDlg>(title, steps, parent_);
    static_cast<CProgressDlg&>(*window_).stepTo(step);
    window_->show();
}

void ServerSession::showWaiting(const QString& title)
{
    if (!qobject_cast<CWaitingDlg*>(window_.get())) window_ = std::make_unique<CWaitingDlg>(title, parent_);
    window_->show();
    // Lets the window appear before the caller blocks, while clicks and keys are held back so that
    // no second action starts.
    QGuiApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void ServerSession::endWaiting()
{
    window_.reset();
}

} // namespace zephora
