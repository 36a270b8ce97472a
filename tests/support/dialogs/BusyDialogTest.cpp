#include "support/dialogs/BusyDialog.h"

#include <QCoreApplication>
#include <QThread>
#include <QTimer>

#include <gtest/gtest.h>

namespace {

// A service that was stopped while it read a show without its libraries never ended.
TEST(BusyDialog, AnswersItsWorkWhileTheProgramEnds)
{
    bool asked = false;
    QTimer::singleShot(0, qApp, [&asked] {
        QTimer::singleShot(0, qApp, &QCoreApplication::quit);
        BusyDialog("", nullptr).run([&asked] {
            QThread::msleep(200);
            QMetaObject::invokeMethod(
                qApp, [&asked] { asked = true; }, Qt::BlockingQueuedConnection);
        });
    });
    QCoreApplication::exec();
    EXPECT_TRUE(asked);
}

} // namespace
