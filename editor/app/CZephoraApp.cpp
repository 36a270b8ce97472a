/*
 * Starts the editor step by step: the instance check, the file types, the settings and language,
 * the edition, the main window, the command line's request and last the link to the peer program.
 * Later steps use what earlier ones set up, so their order matters. Files that another instance or
 * the peer asks for afterwards go through the frame's whenIdle before they are opened.
 */
#include "editor/app/CZephoraApp.h"

#include "editor/app/CMainFrame.h"
#include "editor/app/CSplashScreenEx.h"
#include "editor/app/desktop/CommandLine.h"
#include "editor/app/desktop/ShellRegistration.h"
#include "editor/app/documents/CMultiDocManager.h"
#include "editor/controls/basic/EditorLook.h"
#include "editor/controls/basic/Pictures.h"
#include "editor/controls/basic/WaitCursor.h"
#include "editor/dialogs/checker/CheckLibDlg.h"
#include "editor/support/ApplicationFolder.h"
#include "editor/support/Words.h"
#include "support/ClickFilter.h"
#include "support/HeldKeyFilter.h"
#include "support/NumberFilter.h"
#include "support/WheelFilter.h"
#include "support/dialogs/Dialogs.h"

#include <QApplication>
#include <QDir>
#include <QThread>

namespace zephora {
namespace {

constexpr char kBrand[] = "CORVANE";

// The first OEM entry with a value counts, whatever the case of its key. The value is returned in
// capitals.
QString readOemCode()
{
    for (const auto& [key, value] : readKeyValues(applicationFolder() + "/_global.ini"))
        if (key.toUpper() == "OEM" && !value.isEmpty()) return value.toUpper();
    return {};
}

} // namespace

CZephoraApp::CZephoraApp() = default;
CZephoraApp::~CZephoraApp() = default;

bool CZephoraApp::InitInstance(const CommandLine& commandLine)
{
    if (!CheckSingleInstance(kInstanceId, commandLine)) return false;
    RegisterShellFileTypesDde(commandLine.command != CommandLine::Command::Unregister);
    // For these two commands the registration above was the whole job, so the program ends without
    // a window.
    if (commandLine.command == CommandLine::Command::Register ||
        commandLine.command == CommandLine::Command::Unregister)
        return false;

    // The language comes first, for the messages of the start.
    loadTranslationLibrary();
    context_.settings.readSettings();
    // Set after the settings are read, so that the command line has the last word.
    if (commandLine.language) setCurrentLanguage(*commandLine.language);
    // Has to come before createMainFrame: the splash screen chooses its picture from oem_ while it
    // is constructed, and the main frame is given it too.
    initOem();
    applyEditorLook();
    qApp->installEventFilter(new NumberFilter(this));
    qApp->installEventFilter(new WheelFilter(this));
    qApp->installEventFilter(new ClickFilter(this));
    qApp->installEventFilter(new HeldKeyFilter(this));
    QApplication::setWindowIcon(editorIcon("app/icon"));

    createMainFrame();
    if (!processShellCommand(commandLine)) return false;
    connectPeer();
    QDir(applicationFolder()).mkpath("crashes/Zephora");
    return true;
}

void CZephoraApp::ExitInstance()
{
    context_.settings.writeSettings();
    peer_.post(PeerLink::EditorExits);
}

void CZephoraApp::initOem()
{
    // A code that is refused isn't an error: the editor then starts as the kBrand edition.
    if (!oem_.InitSoftwareType(readOemCode(), CLivery::SoftwareType::LibraryEditor))
        oem_.InitSoftwareType(kBrand, CLivery::SoftwareType::LibraryEditor);
}

void CZephoraApp::createMainFrame()
{
    // A local object, so the splash goes away at the latest when this function ends, after the
    // main frame has been shown.
    CSplashScreenEx splash(oem_);
    splash.showSplashAtOnce();
    {
        const WaitCursor wait;
        context_.catalogues.buildPresetCatalogues();
    }
    const ColorFilterCatalogue filters = loadColorFilters(applicationFolder());
    context_.catalogues.colorManufacturers = filters.colorManufacturers;
    for (const auto& [caption, text] : filters.warnings) {
        // The splash stays on top of other windows and could cover the message. Hiding it again
        // for a further warning does no harm.
        splash.hideSplash();
        Dialogs::warning(nullptr, caption, text);
    }
    frame_ = std::make_unique<CMainFrame>(context_, oem_);
    frame_->documents().recentFiles().keepOffered(context_.settings);
    frame_->show();
}

// The result says whether the editor keeps running. Any command other than FileNew and FileOpen
// that gets here is taken as printing: the file is opened, Print is triggered if that worked, and
// the result is false in either case.
bool CZephoraApp::processShellCommand(const CommandLine& commandLine)
{
    CMultiDocManager& documents = frame_->documents();
    if (commandLine.command == CommandLine::Command::FileNew) return documents.OnFileNew();
    const bool isOpen = documents.OpenDocumentFile(commandLine.fileName);
    // A file that is there but holds no library leaves the editor running, without a document.
    if (commandLine.command == CommandLine::Command::FileOpen) return QFileInfo(commandLine.fileName).isReadable();
    if (isOpen) frame_->action(Command::Print)->trigger();
    return false;
}

void CZephoraApp::connectPeer()
{
    connect(&peer_, &PeerLink::openRequested, this, [this](const QString& path) {
        // The path is captured by value, because the work may have to wait until the frame is
        // idle.
        frame_->whenIdle([this, path] {
            frame_->documents().OpenDocumentFile(path);
            peer_.post(PeerLink::LibraryOpened);
        });
    });
    connect(&context_, &EditorContext::checkOptionChanged, this,
            [this](int index, bool on) { peer_.post(PeerLink::CheckOptionChanged, QString::number(index), on); });
    connect(&peer_, &PeerLink::checkOptionRequested, context_.libraryChecker, &CheckLibDlg::setOptionByIndex);
    peer_.start();
}

// An empty name only asks for the window. A file name brings the window forward just when it is
// minimized, and then opens the file. If the frame doesn't exist yet, a file name is tried again
// every 200 ms until it does, while an empty one is dropped.
void CZephoraApp::OnInstanceMessage(const QString& fileName)
{
    constexpr int kInterval = 200; // milliseconds
    if (frame_ && (fileName.isEmpty() || frame_->isMinimized())) bringToFront();
    if (!fileName.isEmpty() && !frame_)
        QTimer::singleShot(kInterval, this, [this, fileName] { OnInstanceMessage(fileName); });
    else if (!fileName.isEmpty())
        frame_->whenIdle([this, fileName] { frame_->documents().OpenDocumentFile(fileName); });
}

void CZephoraApp::bringToFront()
{
    // Clears the minimized flag alone, so a window that was maximized comes back maximized.
    frame_->setWindowState(frame_->windowState() & ~Qt::WindowMinimized);
    frame_->show();
    frame_->raise();
    // A modal dialog blocks the frame, so it is the dialog that has to get the focus.
    QWidget* front = QApplication::activeModalWidget() ? QApplication::activeModalWidget() : frame_.get();
    front->raise();
    front->activateWindow();
}

} // namespace zephora
