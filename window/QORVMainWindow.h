// The main window: the show's modes as tabs above the faders, menus, tool bar and status bar. It tells the show which
// mode is current and passes ticks and changes on to the views. Made by main before any interface or show exists; GUI
// thread, except processTask.
#pragma once

#include "app/MainWindowInterface.h"

#include <QList>
#include <QMainWindow>

#include <atomic>
#include <functional>

class KeyboardControl;
class QAction;
class QAnimateTabWidget;
class QDialogDmxOut;
class QMenu;
class QSplitter;
class QView2D;
class QViewChannel;
class QViewEditor;
class QViewSetup;
class QViewStandAlone;
class QViewUser;
class ShowDocument;

class QORVMainWindow : public QMainWindow, public MainWindowInterface
{
    Q_OBJECT

public:
    explicit QORVMainWindow(QWidget* parent = nullptr);
    ~QORVMainWindow() override;

    // Once the interface is chosen: tells which one it is, and adds the Stand alone tab if it has a memory.
    void createStatusBar();
    ShowDocument* document() const { return document_; }

    // MainWindowInterface
    QWidget* asWidget() override { return this; }
    int currentTab() const override;
    void refreshAll() override;
    void refreshView() override;
    void refreshChannels() override;
    void setModified(bool modified) override;
    void newFile() override;
    void openLastShow() override;
    bool maybeSave() override;
    void setCurrentFile(const QString& fileName) override;
    bool loadShowData(const QByteArray& data) override;
    void onKeyPressed(QKeyEvent* event) override;
    void onKeyReleased(QKeyEvent* event) override;
    void processTask() override;

signals:
    // After every change of the show, for the views and for the faders.
    void updateView();
    void updateChannelsView();
    // Once a tick at most, in the GUI thread with the playback mutex held.
    void periodicUpdate();

protected:
    void mouseMoveEvent(QMouseEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    void changeEvent(QEvent* event) override;

private slots:
    void OnTabChanged(int tab);
    void OnCleanChanged(bool clean);
    void onSplitterMoved(int position);

private:
    void readSettings();
    void writeSettings();
    void createCentralWidget();
    void createStandAloneTab();
    void createSceneBuilder();
    void createActions();
    void createUndoActions();
    void createMenus();
    void createToolBars();
    QMenu* createViewMenu();
    QMenu* createUserMenu();
    QMenu* createLanguageMenu();
    void createToolsMenu();
    void createHelpMenu();
    // One checkable entry a text, of which one holds; `chosen` gets its number.
    void addChoices(QMenu* menu, const QStringList& texts, int current, const std::function<void(int)>& chosen);

    void applySplitter();
    // For the tabs and the faders together.
    int splitterRoom() const;
    // Of a height that the user gives the tabs, as much as leaves neither them nor the faders dragged away.
    int withBothInSight(int height) const;
    void applyMode();
    // While a scene plays, the scene builder offers no effects.
    void setViewRestricted(bool restricted);
    // Applies what the user is still entering or has only just changed.
    void finishEntries();
    void updateWindowTitle();
    void updateRecentFileActions();
    void setAllOutModes(int outMode);
    void chooseLanguage(int language);
    void restoreDefaultSettings();
    void showAbout();

    ShowDocument* document_;
    KeyboardControl* keyboard_;

    QSplitter* splitter_ = nullptr;
    QAnimateTabWidget* tabs_ = nullptr;
    QViewSetup* setupView_ = nullptr;
    QViewEditor* editorView_ = nullptr;
    QViewUser* liveView_ = nullptr;
    QViewStandAlone* standAloneView_ = nullptr;
    QViewChannel* channelView_ = nullptr;
    QDialogDmxOut* dmxOutput_ = nullptr;
    QView2D* sceneBuilder_ = nullptr;

    QAction* newAction_ = nullptr;
    QAction* openAction_ = nullptr;
    QAction* saveAction_ = nullptr;
    QAction* saveAsAction_ = nullptr;
    QAction* exitAction_ = nullptr;
    QAction* undoAction_ = nullptr;
    QAction* redoAction_ = nullptr;
    QAction* sceneBuilderAction_ = nullptr;
    QAction* startWithLastShowAction_ = nullptr;
    QAction* recentFilesSeparator_ = nullptr;
    QList<QAction*> recentFileActions_;
    QMenu* fileMenu_ = nullptr;
    QMenu* viewMenu_ = nullptr;
    QMenu* userMenu_ = nullptr;
    QMenu* languageMenu_ = nullptr;

    // The height of the tab area for each tab, in tens of pixels, as the settings file keeps it.
    QByteArray splitterPositions_;
    // A refresh is on its way to the GUI thread: ticks that come before it add none.
    std::atomic<bool> refreshPending_{false};
};
