// The editor's window: the ribbon, the documents in their tabs and the status bar. It carries out the commands, and
// owns the tool windows. Owned by CZephoraApp.
#pragma once

#include "editor/app/Ribbon.h"
#include "editor/app/ViewPrinter.h"

#include <QMainWindow>

#include <functional>

class CLivery;

namespace zephora {

class CChildFrame;
class CKORGoboEditorDlg;
class CMultiDocManager;
class CSplashScreenEx;
class DocumentBase;
class EditorContext;

class CMainFrame : public QMainWindow
{
    Q_OBJECT

public:
    CMainFrame(EditorContext& context, const CLivery& oem);
    ~CMainFrame() override;

    CMultiDocManager& documents() const { return *documents_; }
    QAction* action(Command command) const { return ribbon_->action(command); }

    void selectLanguage(int language);
    // What the About command does depends on the keys that are held.
    void onAbout(Qt::KeyboardModifiers modifiers);
    // Reads the gobo catalogue again, after the gobo editor has saved.
    void reloadGobos();
    // Asks the library server about a document's files, or about those of all if it is null.
    void refreshServerState(const DocumentBase* document);
    void addAdminButton();
    // Waits until no dialog, menu or exchange with the server is in progress: each works on the active document, and no
    // other may take its place meanwhile.
    void whenIdle(const std::function<void()>& work);

protected:
    void closeEvent(QCloseEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    void connectCommands();
    void addWindowKeys();
    // Null without a document.
    CChildFrame* activeWindow() const;
    void onActiveDocumentChanged();
    void onLanguageChanged();
    void openRecentFile(const QString& path);
    void openGoboEditor();
    void openManual();
    void showAboutBox();
    void showChannelsBeams();
    void logIn();
    void logOut();
    void showAdminPanel();

    EditorContext& context_;
    const CLivery& oem_;
    CMultiDocManager* const documents_;
    Ribbon* const ribbon_;
    ViewPrinter printer_;
    CSplashScreenEx* aboutBox_ = nullptr;
    CKORGoboEditorDlg* goboEditor_ = nullptr;
};

} // namespace zephora
