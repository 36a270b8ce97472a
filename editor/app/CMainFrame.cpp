/*
 * Builds the editor's main window and connects the ribbon's commands, the shortcuts and the
 * signals of the shared context to the documents, the dialogs and the printer. Most handlers only
 * pass the call on, either to the document manager or to the active document window, which is null
 * while nothing is open. The login in the context decides whether a refresh also asks the server.
 * On closing, closeEvent() asks about unsaved work, hideEvent() then removes the gobo editor, and
 * the destructor deletes the documents ahead of the other children.
 */
#include "editor/app/CMainFrame.h"

#include "editor/app/CSplashScreenEx.h"
#include "editor/app/CZephoraView.h"
#include "editor/app/CapsLockIndicator.h"
#include "editor/app/conversion/ConversionCommand.h"
#include "editor/app/documents/CChildFrame.h"
#include "editor/app/documents/CMultiDocManager.h"
#include "editor/app/documents/CZephoraDoc.h"
#include "editor/context/EditorContext.h"
#include "editor/controls/basic/WaitCursor.h"
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/dialogs/channel/CChanBeamsAssignDlg.h"
#include "editor/dialogs/checker/CheckLibDlg.h"
#include "editor/dialogs/server/CAdminDlg.h"
#include "editor/dialogs/server/CLogAdminDlg.h"
#include "editor/goboeditor/CKORGoboEditorDlg.h"
#include "editor/support/ApplicationFolder.h"
#include "editor/support/IconFiles.h"
#include "editor/support/InstalledFiles.h"
#include "editor/support/Words.h"
#include "support/CLivery.h"
#include "support/dialogs/Dialogs.h"

#include <QApplication>
#include <QDropEvent>
#include <QFile>
#include <QMimeData>
#include <QScreen>
#include <QShortcut>
#include <QStatusBar>
#include <QThread>
#include <QTimer>

#include <utility>

namespace zephora {
namespace {

constexpr QSize kPreferredSize(1280, 900);
// Leaves room for the window manager's frame.
constexpr QSize kDecoration(20, 50);
constexpr QSize kSmallestSize(800, 590);
constexpr int kStatusBarHeight = 22;

// Leaves out web addresses. The list is empty if nothing local is dragged, and dragEnterEvent()
// then refuses the drag.
QStringList localFiles(const QDropEvent& event)
{
    QStringList files;
    for (const QUrl& url : event.mimeData()->urls())
        if (url.isLocalFile()) files += url.toLocalFile();
    return files;
}

} // namespace

// The ribbon is given the recent files of documents_, so the class must declare documents_ before
// ribbon_: members are initialised in the order of their declaration.
CMainFrame::CMainFrame(EditorContext& context, const CLivery& oem)
    : context_(context), oem_(oem), documents_(new CMultiDocManager(context, this)),
      ribbon_(new Ribbon(oem, documents_->recentFiles(), this))
{
    setAcceptDrops(true);
    // A tile explains its errors also while the checker window has the focus.
    setAttribute(Qt::WA_AlwaysShowToolTips);
    setMinimumSize(kSmallestSize);
    // Each side is limited by itself: an available area of 1366 × 768 leaves 1346 × 718, and the
    // window becomes 1280 × 718.
    resize(kPreferredSize.boundedTo(screen()->availableSize() - kDecoration));
    addToolBar(ribbon_);
    setCentralWidget(documents_);
    statusBar()->setMinimumHeight(kStatusBarHeight);
    statusBar()->addPermanentWidget(new CapsLockIndicator);
    new CheckLibDlg(context, this);

    connectCommands();
    addWindowKeys();
    connect(ribbon_, &Ribbon::languageChosen, this, &CMainFrame::selectLanguage);
    // Queued, as openRecentFile() may remove the path from the very list that the ribbon shows. It
    // runs after the ribbon has finished emitting.
    connect(ribbon_, &Ribbon::recentFileChosen, this, &CMainFrame::openRecentFile, Qt::QueuedConnection);
    connect(documents_, &CMultiDocManager::activeDocumentChanged, this, &CMainFrame::onActiveDocumentChanged);
    connect(documents_, &CMultiDocManager::fileUsed, this, &CMainFrame::refreshServerState);
    // Queued: the control that asks belongs to the document that is read again.
    connect(&context, &EditorContext::fileReplaced, documents_, &CMultiDocManager::openReplacedFile,
            Qt::QueuedConnection);
    connect(&context, &EditorContext::libraryReplaced, documents_, &CMultiDocManager::openReplacedFiles,
            Qt::QueuedConnection);
    connect(&context, &EditorContext::goboEditorRequested, this, &CMainFrame::openGoboEditor);
    connect(&context, &EditorContext::serverStateChanged, this, &CMainFrame::refreshServerState);
    // No document is open yet, so this sets the first title and tells the ribbon so.
    onActiveDocumentChanged();
}

CMainFrame::~CMainFrame()
{
    // The views go before the tool windows that they use.
    delete documents_;
}

void CMainFrame::connectCommands()
{
    const auto on = [this](Command command, auto handler) {
        connect(action(command), &QAction::triggered, this, handler);
    };
    on(Command::New, [this] { documents_->OnFileNew(); });
    on(Command::Open, [this] { documents_->onFileOpen(); });
    // Like the other handlers that use activeWindow() without a test, this one needs an open
    // document. The ribbon learns from onActiveDocumentChanged() whether there is one.
    on(Command::Save, [this] { activeWindow()->document().DoFileSave(); });
    on(Command::SaveAs, [this] { activeWindow()->document().DoSave({}); });
    on(Command::Print, [this] { printer_.print(activeWindow()->view()); });
    on(Command::PrintPreview, [this] { printer_.preview(activeWindow()->view()); });
    on(Command::PrintSetup, [this] { printer_.setUp(this); });
    on(Command::ChannelsBeams, [this] { showChannelsBeams(); });
    on(Command::GoboEditor, [this] { openGoboEditor(); });
    on(Command::Admin, [this] { showAdminPanel(); });
    on(Command::Quit, [this] { close(); });
    on(Command::About, [this] { onAbout(QGuiApplication::keyboardModifiers()); });
    on(Command::Help, [this] { openManual(); });
    on(Command::OnlineHelp, [this] { oem_.StartOnlineManual(getLanguageCode(), CLivery::SoftwareType::Any); });
}

void CMainFrame::addWindowKeys()
{
    const auto on = [this](std::initializer_list<const char*> keys, auto handler) {
        for (const char* key : keys)
            connect(new QShortcut(QKeySequence(key), this), &QShortcut::activated, this, handler);
    };
    on({"F6", "Ctrl+F6", "Ctrl+Tab"}, [this] { documents_->activateNext(1); });
    on({"Shift+F6", "Ctrl+Shift+F6", "Ctrl+Shift+Tab"}, [this] { documents_->activateNext(-1); });
    on({"Ctrl+F4", "Ctrl+W"}, [this] {
        // A shortcut works without the ribbon, so it has to test for an open document itself.
        if (activeWindow()) documents_->closeWindow(*activeWindow());
    });
}

CChildFrame* CMainFrame::activeWindow() const
{
    return documents_->activeWindow();
}

void CMainFrame::onActiveDocumentChanged()
{
    const CChildFrame* const window = activeWindow();
    ribbon_->setHasDocument(window != nullptr);
    QStringList parts = {window ? window->document().title() : QString(), oem_.GetTitleBar()};
    // Drops empty parts, so that no separator is left dangling. Without a document the title is
    // the title bar text alone, and without that too it is the fallback below.
    parts.removeAll({});
    setWindowTitle(parts.isEmpty() ? QStringLiteral("Zephora") : parts.join(" - "));
}

void CMainFrame::selectLanguage(int language)
{
    setCurrentLanguage(language);
    onLanguageChanged();
}

void CMainFrame::onLanguageChanged()
{
    ribbon_->translateCaptions();
    // The other views are refreshed when they become active.
    if (activeWindow()) activeWindow()->view().refreshAll();
}

void CMainFrame::onAbout(Qt::KeyboardModifiers modifiers)
{
    const bool ctrlHeld = modifiers.testFlag(Qt::ControlModifier);
    const bool shiftHeld = modifiers.testFlag(Qt::ShiftModifier);
    // Both keys are tested first, since either single test would also match the combination.
    if (ctrlHeld && shiftHeld)
        logOut();
    else if (shiftHeld)
        logIn();
    else if (ctrlHeld)
        runFolderConversion(this, oem_);
    else
        showAboutBox();
}

void CMainFrame::showAboutBox()
{
    if (!aboutBox_) aboutBox_ = new CSplashScreenEx(oem_, this);
    aboutBox_->showSplash();
}

void CMainFrame::showChannelsBeams()
{
    const CDrawChannels& strip = *activeWindow()->view().channelStrip();
    CChanBeamsAssignDlg dialog(strip.document().library.beamCount(), strip.currentMode(), this);
    Dialogs::exec(dialog);
}

void CMainFrame::logIn()
{
    CLogAdminDlg dialog(context_, this);
    if (Dialogs::exec(dialog) != QDialog::Accepted) return;
    // An accepted dialog does not prove a login, so the state is asked again before the button
    // appears.
    if (context_.login.isLoggedIn()) addAdminButton();
    refreshServerState(nullptr);
}

void CMainFrame::showAdminPanel()
{
    CAdminDlg dialog(context_, this);
    connect(&dialog, &CAdminDlg::libraryDownloaded, documents_, &CMultiDocManager::openReplacedFile);
    Dialogs::exec(dialog);
}

void CMainFrame::logOut()
{
    // Cleared before the refresh, which reads the login to decide whether to ask the server.
    context_.login.adminId = 0;
    refreshServerState(nullptr);
    context_.libraryChecker->hide();
    if (activeWindow()) activeWindow()->view().channelStrip()->scrollTo(0);
}

void CMainFrame::addAdminButton()
{
    action(Command::Admin)->setVisible(true);
}

// Null stands for all documents. For a single document there is nothing to do while logged out,
// but a call with null still refreshes every view, as logging out requires.
void CMainFrame::refreshServerState(const DocumentBase* document)
{
    const bool isLoggedIn = context_.login.isLoggedIn();
    if (document && !isLoggedIn) return;
    // A server that fails costs one time-out and one message, not one for each document.
    bool asksServer = isLoggedIn;
    for (CChildFrame* window : documents_->windows()) {
        if (document && document != &window->document()) continue;
        // The answer decides about the next window. If the first of three queries fails, the other
        // two are skipped, yet all three views are refreshed.
        if (asksServer)
            asksServer = queryServerState(context_, window->document(), window->view().editedModes().size(), this);
        window->view().refreshAll();
    }
}

void CMainFrame::openGoboEditor()
{
    // The pointer is set only while an editor exists, so a second request brings the open one to
    // the front.
    if (!goboEditor_) {
        goboEditor_ = new CKORGoboEditorDlg(findInstalled(applicationFolder(), kIconFolder), this);
        connect(goboEditor_, &QDialog::finished, this, [this] {
            if (goboEditor_->wasSavedOnce()) reloadGobos();
            // The editor is still emitting finished() here, so it must not be deleted at once.
            // Clearing the pointer first lets the next request make a new editor.
            std::exchange(goboEditor_, nullptr)->deleteLater();
        });
    }
    // The preset selection dialog has a button for it, and would block it unless it is modal too.
    if (QApplication::activeModalWidget() && !goboEditor_->isModal()) {
        // Qt applies a change of modality only when a window is shown again, so a visible editor
        // is hidden first.
        goboEditor_->hide();
        goboEditor_->setModal(true);
    }
    goboEditor_->show();
    goboEditor_->activateWindow();
}

void CMainFrame::reloadGobos()
{
    const WaitCursor wait;
    // The catalogue has to be loaded before the signal tells the listeners to use it.
    context_.catalogues.loadGoboCatalogue();
    emit context_.gobosReloaded();
}

void CMainFrame::openRecentFile(const QString& path)
{
    // The entry is dropped only if the file is gone. One that exists but does not open stays in
    // the list.
    if (!documents_->OpenDocumentFile(path) && !QFile::exists(path)) documents_->recentFiles().remove(path);
}

void CMainFrame::openManual()
{
    if (!oem_.StartStaticManual(getCurrentLanguage()))
        Dialogs::information(this, getWordText(Word::Help), getWordText(Word::ManualsOnWebsite));
}

void CMainFrame::closeEvent(QCloseEvent* event)
{
    // The gobo editor is asked first. If the user cancels there, the documents are not asked at
    // all, and either refusal keeps the window open.
    event->setAccepted((!goboEditor_ || goboEditor_->askSaveChanges()) && documents_->saveAllModified());
}

void CMainFrame::hideEvent(QHideEvent* event)
{
    // Spontaneous hide events come from the window system, for example on minimising, and leave
    // the gobo editor alone.
    QMainWindow::hideEvent(event);
    // The gobo editor is closed next, and would ask again. Until then the user may still cancel.
    if (!event->spontaneous()) delete std::exchange(goboEditor_, nullptr);
}

void CMainFrame::dragEnterEvent(QDragEnterEvent* event)
{
    if (!localFiles(*event).isEmpty()) event->acceptProposedAction();
}

void CMainFrame::dropEvent(QDropEvent* event)
{
    // Reported as a copy, whatever was proposed: after a move the source might delete the files.
    event->setDropAction(Qt::CopyAction);
    event->accept();
    // The file manager must not wait for a message box.
    QTimer::singleShot(
        0, this, [this, files = localFiles(*event)] { whenIdle([this, files] { documents_->openFiles(files); }); });
}

// Runs the work at once if the window is idle, otherwise looks again every 200 ms. The timer is
// bound to this window, so work that is still waiting is dropped when the window is destroyed.
void CMainFrame::whenIdle(const std::function<void()>& work)
{
    constexpr int kInterval = 200; // milliseconds
    // The main event loop is level 1. A higher level means that a nested loop is running, even if
    // no modal window or popup is visible.
    const bool isBusy =
        QApplication::activeModalWidget() || QApplication::activePopupWidget() || thread()->loopLevel() > 1;
    if (!isBusy) return work();
    QTimer::singleShot(kInterval, this, [this, work] { whenIdle(work); });
}

} // namespace zephora
