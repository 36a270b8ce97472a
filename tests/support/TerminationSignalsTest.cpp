/*
 * Raises real signals while a window asks about unsaved work or a job is running, and checks that
 * the window closes in the end. Everything runs in the window's own event loop, which ends when a
 * close is accepted. A timer that ticks every 5 ms plays the user: it looks at the state and acts
 * when the moment has come.
 */
#include "support/TerminationSignals.h"

#include "support/dialogs/BusyDialog.h"
#include "support/dialogs/Dialogs.h"

#include <QAbstractButton>
#include <QApplication>
#include <QCloseEvent>
#include <QEventLoop>
#include <QSemaphore>

#include <csignal>
#include <gtest/gtest.h>

namespace {

// Asks about unsaved work when it is closed, as the windows of both programs do.
class Window : public QWidget
{
public:
    int questions = 0;
    QEventLoop program;

protected:
    void closeEvent(QCloseEvent* event) override
    {
        ++questions;
        const auto answer =
            Dialogs::question(this, "", "Save?", QMessageBox::No | QMessageBox::Cancel, QMessageBox::Cancel);
        event->setAccepted(answer == QMessageBox::No);
        if (event->isAccepted()) program.quit();
    }
};

class TerminationSignalsTest : public testing::Test
{
protected:
    TerminationSignalsTest()
    {
        window.show();
        user.start(5);
        tooLate.setSingleShot(true);
        // Ends the loop after a minute, so that a failure shows in the checks instead of hanging.
        tooLate.start(60000);
        QObject::connect(&tooLate, &QTimer::timeout, &window.program, &QEventLoop::quit);
    }
    ~TerminationSignalsTest() override
    {
        // Back to the default actions while termination still exists, as members are destroyed
        // after this body.
        for (const int signal : {SIGINT, SIGTERM, SIGHUP, SIGPIPE})
            std::signal(signal, SIG_DFL);
    }

    static void answer(QMessageBox::StandardButton button)
    {
        // Without an open message box this does nothing, so it may be called at every tick.
        if (auto* box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget())) box->button(button)->click();
    }

    TerminationSignals termination{false};
    Window window;
    QTimer user;
    QTimer tooLate;
};

TEST_F(TerminationSignalsTest, AskAgainWhenTheQuestionWasOpen)
{
    QTimer::singleShot(0, &window, &QWidget::close);
    QObject::connect(&user, &QTimer::timeout, [this] {
        // Raised once during the first question, which gets no answer from the test.
        // wereReceived() keeps later ticks from raising it again. Only the second question is
        // answered.
        if (window.questions == 1 && !termination.wereReceived()) std::raise(SIGTERM);
        if (window.questions == 2) answer(QMessageBox::No);
    });
    window.program.exec();
    EXPECT_FALSE(window.isVisible());
}

TEST_F(TerminationSignalsTest, LetWorkComeToItsEnd)
{
    QSemaphore received;
    bool isDone = false;
    QTimer::singleShot(0, [&] {
        // The work raises the signal itself and then blocks until a tick has seen it, so the
        // signal is certain to arrive before the work is done.
        BusyDialog("Saving ...", &window).run([&] {
            std::raise(SIGTERM);
            received.acquire();
        });
        isDone = true;
    });
    QObject::connect(&user, &QTimer::timeout, [&] {
        // Checking available() keeps the ticks from piling up permits.
        if (termination.wereReceived() && !received.available()) received.release();
        if (isDone) answer(QMessageBox::No);
    });
    window.program.exec();
    EXPECT_TRUE(isDone);
    EXPECT_FALSE(window.isVisible());
}

} // namespace
