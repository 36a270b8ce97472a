#include "window/UpdateCheck.h"

#include "Core/show/QORVTimerLocker.h"
#include "app/ORV.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

#include <QDebug>
#include <QFileInfo>
#include <QProcess>
#include <QTimer>

namespace UpdateCheck {
namespace {

// What the updater prints when it has started an installer.
constexpr char kInstalling[] = "install";
constexpr int kQuitDelay = 250;

QString updaterPath()
{
    return QCoreApplication::applicationDirPath() + "/updater";
}

void run(const QString& request)
{
    // The lights go on while the updater talks to its server and to the user.
    const QORVTimerUnlocker unlocker;
    const QString product =
        QString("appname=%1&appid=ORV2&oem=%2&lang=%3&version=%4")
            .arg(QCoreApplication::applicationName(), theApp()->livery().GetStringCodeOem(), "en", theApp()->buildId());
    QProcess updater;
    updater.start(updaterPath(), {request, product});
    if (!updater.waitForFinished(-1)) {
        qDebug() << "updater failed:" << updater.errorString();
        return;
    }
    const QString answer = QString::fromLocal8Bit(updater.readAllStandardOutput());
    qDebug() << "updater output:" << answer;
    // The window may have a show to save first.
    if (answer == kInstalling) QTimer::singleShot(kQuitDelay, qApp, &Dialogs::closeAllWindows);
}

} // namespace

void checkSilentUpdate()
{
    run("/silent-update");
}

void checkUpdate(QWidget* parent)
{
    if (QFileInfo::exists(updaterPath()))
        run("/update");
    else
        Dialogs::information(parent, QCoreApplication::applicationName(), QtTralex::tr("There is no updater here."));
}

} // namespace UpdateCheck
