#include "support/LogOut.h"

#include "support/HeldKeyFilter.h"
#include "support/dialogs/Dialogs.h"

#include <QApplication>
#include <QKeyEvent>
#include <QSessionManager>
#include <QThread>
#include <QTimer>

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
    // One after the other: behind "Replace the file?" the file dialog is still open.
    constexpr std::chrono::milliseconds kInterval(100);
    QTimer closing;
    connect(&closing, &QTimer::timeout, [&closing, kInterval] {
        closing.setInterval(kInterval);
        Dialogs::closeFront();
    });
    closing.start(patience);
    return Dialogs::mayCloseMainWindow();
}

bool LogOut::eventFilter(QObject*, QEvent* event)
{
    // Other filters take KeyPress for the show. ShortcutOverride comes before it, for every key. The one that has
    // answered the question may still be held.
    const QEvent::Type type = event->type();
    const bool isKey =
        type == QEvent::ShortcutOverride && !HeldKeyFilter::isRepeat(*static_cast<const QKeyEvent*>(event));
    if (isKey || type == QEvent::MouseButtonPress || type == QEvent::Wheel) isAgreed_ = false;
    if (type != QEvent::Quit || !isAgreed_) return false;
    // The session ends. Qt would close the windows first, and they would ask again.
    QCoreApplication::quit();
    return true;
}
