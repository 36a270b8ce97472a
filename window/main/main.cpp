// Starts the main program: creates its parts in dependency order, and destroys them in reverse.
#include "KorDevices/KorNet/KorNetModels.h"
#include "KorDevices/KorUsb/UsbRegistration.h"
#include "app/ORV.h"
#include "app/QORVGlobalIni.h"
#include "app/QORVSplashScreen.h"
#include "app/crash/BreakpadQt.h"
#include "app/playback/DmxInterface.h"
#include "app/playback/QORVTimer.h"
#include "support/FrameworkTexts.h"
#include "support/LogOut.h"
#include "support/QtTralex.h"
#include "support/ScaleFollower.h"
#include "support/TerminationSignals.h"
#include "support/TouchFilter.h"
#include "support/dialogs/Dialogs.h"
#include "support/style/QORVStyle.h"
#include "window/QDialogInterfaceList.h"
#include "window/QORVMainWindow.h"
#include "window/RunWithEvents.h"
#include "window/ShowDocument.h"
#include "window/StayAwake.h"
#include "window/UpdateCheck.h"

#include <QDeadlineTimer>
#include <QStyleFactory>
#include <QThread>

#include <atomic>
#include <cstdlib>
#include <optional>

namespace {

constexpr char kBrand[] = "CORVANE";
constexpr int kSplashMilliseconds = 500;

// Searching the network takes two seconds and more; the time for which the splash stays at least is part of them.
void searchInterfaces(ORV& application)
{
    registerUsbBuses();
    registerEthernetBus();
    runWithEvents([&application] {
        const QDeadlineTimer splashEnd(kSplashMilliseconds);
        application.initDmxInterface();
        QThread::msleep(splashEnd.remainingTime());
    });
}

// The edition of the settings file; false, after telling the user, when there is none of that code.
bool chooseEdition(ORV& application)
{
    const QORVGlobalIni settings;
    QtTralex::setLanguage(settings.value("Language", 0).toInt());
    const QString code = settings.value("OEM", kBrand).toString();
    if (application.livery().InitSoftwareType(code, CLivery::SoftwareType::MainProgram)) return true;
    Dialogs::critical(nullptr, QtTralex::tr("Error"), QtTralex::tr("Invalid _global.ini file !"));
    return false;
}

void applyLook(ORV& application)
{
    const bool isBlack = application.livery().IsSmallEdition();
    QStyle* style = new QORVStyle(QStyleFactory::create("windows"));
    if (isBlack)
        QORVStyle::applyBlackLook(style);
    else
        QORVStyle::applyWhiteLook(style);
    QApplication::setStyle(style);
    if (!isBlack) application.setWindowTitleText(application.livery().GetTitleBar());
    QCoreApplication::setOrganizationName(application.livery().GetWeb());
    QCoreApplication::setApplicationName(application.livery().GetTitle());
    QApplication::setWindowIcon(QIcon(application.livery().GetIcon()));
}

void watchForCrashes(ORV& application)
{
    BreakpadQt::GlobalHandler& handler = BreakpadQt::GlobalHandler::instance();
    handler.setSoftName("ORV2");
    handler.setProductName(QCoreApplication::applicationName());
    handler.setOem(application.livery().GetStringCodeOem());
    handler.setVersion(QCoreApplication::applicationVersion());
    handler.setBuildId(application.buildId());
    handler.setDumpPath("crashes");
}

// Opens the interface that the user chooses, or the first one in an edition that offers no choice. False when the user
// gives up.
bool openInterface(DmxInterface& interfaces, QDialogInterfaceList* choice, bool unattended)
{
    if (!choice) {
        if (VAK_Device* first = interfaces.getLibraryDevice(0))
            runWithEvents([&] { interfaces.openDevice(first, true); });
        return true;
    }
    choice->detectInterfaces();
    if (unattended && choice->getResult() == QDialogInterfaceList::Undecided) choice->accept();
    return choice->waitForChoice() == QDialogInterfaceList::Accepted;
}

// When the window system goes, Qt calls exit(), which would destroy what other threads are still using.
class EndAtOnceOnExit
{
public:
    EndAtOnceOnExit()
    {
        isRunning = true;
        std::atexit([] {
            if (isRunning) std::_Exit(EXIT_FAILURE);
        });
    }
    ~EndAtOnceOnExit() { isRunning = false; }

private:
    static inline std::atomic<bool> isRunning{false};
};

} // namespace

int main(int argc, char** argv)
{
    TerminationSignals::ignoreClosedOutput();
    QORVStyle::prepareApplication();
    ORV application(argc, argv);
    FrameworkTexts frameworkTexts;
    QCoreApplication::installTranslator(&frameworkTexts);
    // Without a screen no question can be answered, but the program can be controlled remotely.
    const bool unattended = QGuiApplication::platformName() == "offscreen";
    Dialogs::setUnattended(unattended);
    const TerminationSignals termination(unattended);
    const LogOut logOut;
    const TouchFilter touchFilter;
    const ScaleFollower scaleFollower;

    if (!chooseEdition(application)) return 0;
    applyLook(application);

    QDialogInterfaceList* choice = nullptr;
    std::unique_ptr<QORVSplashScreen> splash;
    const QPixmap picture = application.livery().GetImageSplash();
    if (application.livery().IsSmallEdition())
        splash = std::make_unique<QORVSplashScreen>(picture);
    else
        splash.reset(choice = new QDialogInterfaceList(picture));

    watchForCrashes(application);
    QCoreApplication::addLibraryPath(QCoreApplication::applicationDirPath() + "/plugins");
    splash->show();
    splash->addMessage(QCoreApplication::applicationVersion(), Qt::white);
    searchInterfaces(application);

    QORVMainWindow window;
    DmxInterface& interfaces = *application.getDmxInterface();
    splash->addMessage(QObject::tr("%1 Interface(s) detected").arg(interfaces.getLibraryDeviceCount()), Qt::white);
    if (!openInterface(interfaces, choice, unattended)) return 0;

    window.createStatusBar();
    application.setMainWindow(&window);
    window.showMaximized();
    splash->finish(&window);

    int result = 0;
    {
        const EndAtOnceOnExit endAtOnce;
        const QORVTimer clock([&application] { application.processTask(); });
        // Without a screen nothing puts the computer to sleep, and a session bus may be there that never answers.
        std::optional<StayAwake> stayAwake;
        if (!unattended) stayAwake.emplace([&] { return ShowDocument::isPlaying() || interfaces.isReserved(); });
        application.init();
        splash.reset();
        UpdateCheck::checkSilentUpdate();
        if (!termination.wereReceived()) result = QApplication::exec();
    }
    application.setMainWindow(nullptr);
    return result;
}
