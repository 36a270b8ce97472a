// Starts the library editor.
#include "editor/app/CZephoraApp.h"
#include "editor/app/desktop/CommandLine.h"
#include "support/FrameworkTexts.h"
#include "support/LogOut.h"
#include "support/ScaleFollower.h"
#include "support/TerminationSignals.h"
#include "support/TouchFilter.h"
#include "support/style/QORVStyle.h"

#include <QApplication>

int main(int argc, char** argv)
{
    TerminationSignals::ignoreClosedOutput();
    QORVStyle::prepareApplication();
    QApplication application(argc, argv);
    QGuiApplication::setDesktopFileName("Zephora.Document");
    // Qt keeps only a pointer to an installed translator, so this object must outlive the event
    // loop.
    FrameworkTexts frameworkTexts;
    QCoreApplication::installTranslator(&frameworkTexts);
    // Without a screen nobody can say whether to save.
    const TerminationSignals termination(QGuiApplication::platformName() == "offscreen");
    const LogOut logOut;
    const TouchFilter touchFilter;
    const ScaleFollower scaleFollower;

    zephora::CZephoraApp editor;
    // mid(1) drops the program's own path. Ending here gives exit code 0 and skips ExitInstance.
    if (!editor.InitInstance(zephora::CommandLine::parse(QCoreApplication::arguments().mid(1)))) return 0;
    // A quit requested before the event loop starts has no effect in Qt, so a signal that came
    // during start-up skips the loop. ExitInstance still runs.
    const int result = termination.wereReceived() ? 0 : QApplication::exec();
    editor.ExitInstance();
    return result;
}
