#include "support/TerminationSignals.h"

#include "support/dialogs/Dialogs.h"

#include <QApplication>
#include <QScopedValueRollback>
#include <QThread>
#include <QWidget>

#include <csignal>
#include <sys/eventfd.h>
#include <unistd.h>

namespace {

int g_event = -1;
bool g_isEnding = false;

void onSignal(int)
{
    // All that may be done here; the GUI thread does the rest.
    const ssize_t written = ::eventfd_write(g_event, 1);
    (void)written;
}

} // namespace

void TerminationSignals::ignoreClosedOutput()
{
    std::signal(SIGPIPE, SIG_IGN);
}

bool TerminationSignals::isEnding()
{
    return g_isEnding;
}

TerminationSignals::TerminationSignals(bool unattended) : unattended_(unattended)
{
    constexpr int kInterval = 100; // milliseconds
    nextTry_.setSingleShot(true);
    nextTry_.setInterval(kInterval);
    QObject::connect(&nextTry_, &QTimer::timeout, [this] { end(); });

    g_event = ::eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
    notifier_ = std::make_unique<QSocketNotifier>(g_event, QSocketNotifier::Read);
    QObject::connect(notifier_.get(), &QSocketNotifier::activated, notifier_.get(), [this] {
        eventfd_t count;
        ::eventfd_read(g_event, &count);
        received_ = true;
        end();
    });
    std::signal(SIGINT, onSignal);
    std::signal(SIGTERM, onSignal);
    // Under nohup it stays ignored.
    if (std::signal(SIGHUP, onSignal) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

// Whoever waits for a dialog is given control back before the windows go: a question counts as closed without an
// answer, and a file that is being written, or a transfer, comes to its end.
void TerminationSignals::end()
{
    if (unattended_) return QCoreApplication::quit();
    if (QThread::currentThread()->loopLevel() <= 1) {
        const QScopedValueRollback ending(g_isEnding, true);
        return Dialogs::closeAllWindows();
    }
    Dialogs::closeFront();
    nextTry_.start();
}
