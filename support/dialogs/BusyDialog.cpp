#include "support/dialogs/BusyDialog.h"

#include "support/dialogs/Dialogs.h"

#include <QApplication>
#include <QCloseEvent>
#include <QElapsedTimer>
#include <QFutureWatcher>
#include <QLabel>
#include <QProgressBar>
#include <QTimer>
#include <QtConcurrentRun>

namespace {

// Window managers give a new window the keyboard sooner than this.
constexpr int kActivationTime = 500; // milliseconds

} // namespace

BusyDialog::BusyDialog(const QString& text, QWidget* parent)
    : QProgressDialog(text, QString(), 0, 0, parent,
                      Qt::Dialog | Qt::FramelessWindowHint | Qt::WindowTitleHint | Qt::CustomizeWindowHint),
      label_(findChild<QLabel*>()), bar_(findChild<QProgressBar*>())
{
    setWindowTitle(QCoreApplication::applicationName());
    setWindowModality(Qt::ApplicationModal);
    setMinimumSize(300, 70);
    // It is opened by its owner, not by its own clock.
    setMinimumDuration(INT_MAX);
    label_->setTextFormat(Qt::PlainText);
}

void BusyDialog::run(const std::function<void()>& work)
{
    working_ = true;
    bool isProgramActive = true;
    // Right after another dialog, the window manager may still be about to give the keyboard to this one. Closed before
    // that, it would leave the program without its shortcuts.
    QElapsedTimer sinceEnd;
    QTimer closing;
    closing.setInterval(10);
    connect(&closing, &QTimer::timeout, this, [&] {
        if (!sinceEnd.isValid()) sinceEnd.start();
        isProgramActive = QApplication::activeWindow() != nullptr;
        if (isProgramActive || sinceEnd.hasExpired(kActivationTime)) done(0);
    });
    QFutureWatcher<void> watcher;
    // Queued, so that even the quickest work ends after the dialog has opened.
    connect(&watcher, &QFutureWatcher<void>::finished, &closing, qOverload<>(&QTimer::start), Qt::QueuedConnection);
    watcher.setFuture(QtConcurrent::run(work));
    Dialogs::execBusy(*this);
    // When the program is told to end, the dialog closes early. The work may still ask this thread something.
    while (!watcher.isFinished())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    watcher.waitForFinished();
    working_ = false;
    // Some window managers lose the keyboard when one dialog follows another within a moment. But it isn't taken away
    // from another program: what somebody types there would play the show.
    if (parentWidget() && isProgramActive) parentWidget()->activateWindow();
}

void BusyDialog::runUntilStopped(const QString& buttonText)
{
    setCancelButtonText(buttonText);
    Dialogs::exec(*this);
    // Pressed again, it would close the dialog under the work that follows.
    setCancelButton(nullptr);
}

// The dialog's own setters would close it at the maximum, resize it with every text, and run the event loop from inside
// the slot that calls them.
void BusyDialog::showProgress(unsigned value, unsigned maximum, const QString& text)
{
    bar_->setMaximum(static_cast<int>(maximum));
    bar_->setValue(static_cast<int>(qMin(value, maximum)));
    label_->setText(label_->fontMetrics().elidedText(text, Qt::ElideMiddle, label_->width()));
}

void BusyDialog::reject()
{
    if (!working_) QProgressDialog::reject();
}

void BusyDialog::closeEvent(QCloseEvent* event)
{
    working_ ? event->ignore() : QProgressDialog::closeEvent(event);
}
