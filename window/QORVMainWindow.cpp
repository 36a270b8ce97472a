/*
 * Puts the views of a show into one window, tabs above the channel faders, and ties them to the
 * show document, the undo stack, the settings and the keyboard control. Changes reach the views
 * through signals: updateView and updateChannelsView after an edit, and periodicUpdate, which
 * processTask queues. The index of the current tab is shared state: it is the show's mode, the
 * index into splitterPositions_, and what decides whether the user menu is enabled. Pending
 * entries are finished before undo, redo and a change of tab. The constructor builds the parts in
 * a fixed order; createStatusBar is called separately and may add the stand-alone tab.
 */
#include "window/QORVMainWindow.h"

#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/ORV.h"
#include "app/QORVGlobalIni.h"
#include "app/QORVSplashScreen.h"
#include "app/ShowEdit.h"
#include "app/UserOptions.h"
#include "app/playback/DmxInterface.h"
#include "devices/VAK_Device.h"
#include "devices/VAK_VakLibrary.h"
#include "scenebuilder/QView2D.h"
#include "support/ClickFilter.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"
#include "views/channels/QViewChannel.h"
#include "views/editor/QViewEditor.h"
#include "views/live/QViewUser.h"
#include "views/setup/QViewSetup.h"
#include "views/standalone/QViewStandAlone.h"
#include "widgets/basic/QAnimateTabWidget.h"
#include "window/KeyboardControl.h"
#include "window/QDialogDmxOut.h"
#include "window/QDialogInterfaceList.h"
#include "window/ShowDocument.h"
#include "window/UpdateCheck.h"

#include <QAction>
#include <QActionGroup>
#include <QCloseEvent>
#include <QFileInfo>
#include <QLabel>
#include <QMenuBar>
#include <QMouseEvent>
#include <QScreen>
#include <QSplitter>
#include <QStatusBar>
#include <QTabBar>
#include <QTimer>
#include <QToolBar>
#include <QUndoStack>

#include <algorithm>

namespace {

constexpr int kUndoLimit = 20;
constexpr int kAboutMilliseconds = 2000;
// Pixels per stored step. The splitter position of a tab is kept in one byte, so a height of 437
// is stored as 43 and comes back as 430.
constexpr int kSplitterUnit = 10;
constexpr QSize kNormalSize(1280, 860);
// The heights at which the tabs show a few scenes, the faders are good to move, and the faders can be read.
constexpr int kUsefulTabs = 215;
constexpr int kUsefulFaders = 350;
constexpr int kLegibleFaders = 130;
// Holds the splitter positions, one byte for each tab, and not the size or place of the window.
constexpr char kGeometryKey[] = "Main/geometry";
// Setup, Editor, Live, Stand alone.
const QByteArray kDefaultSplitterPositions("\x41\x28\x28\x28", 4);

// The options in the settings file, each with the member that holds it.
struct BoolOption
{
    // The key is also the name in the file, so renaming it loses the value that users have stored.
    const char* key;
    // A pointer to member lets the loops that read, write and remove settings share one table. An
    // option added to the table is covered by these loops without further code.
    bool UserOptions::*member;
};
constexpr BoolOption kBoolOptions[] = {{"StartWithLastShow", &UserOptions::StartWithLastShow},
                                       {"StaticFader", &UserOptions::StaticFader},
                                       {"ColorFader", &UserOptions::ColorFader},
                                       {"LTP", &UserOptions::LTP},
                                       {"HTP", &UserOptions::HTP}};
// As BoolOption, but for options whose number is the place of an entry in a menu built by
// addChoices.
struct NumberOption
{
    const char* key;
    int UserOptions::*member;
};
constexpr NumberOption kNumberOptions[] = {{"DisplayDmxMode", &UserOptions::DisplayDmxMode},
                                           {"KeyboardPriority", &UserOptions::KeyboardPriority},
                                           {"TriggerDisplay", &UserOptions::TriggerDisplay}};

// Another tab ends the show, so only a click leads there: no key does that was meant for something else.
class ModeTabs : public QAnimateTabWidget
{
public:
    explicit ModeTabs(QWidget* parent) : QAnimateTabWidget(parent)
    {
        // The tab bar is a widget of its own with its own focus policy, so both have to refuse the
        // focus.
        setFocusPolicy(Qt::NoFocus);
        tabBar()->setFocusPolicy(Qt::NoFocus);
    }

protected:
    // An ignored key event goes on to the parent widget, whereas the base class could use it to
    // change the tab.
    void keyPressEvent(QKeyEvent* event) override { event->ignore(); }
};

// On the way to an entry of the open menu, the pointer may cross a disabled title, and Qt would close the menu there.
class MainMenuBar : public QMenuBar
{
protected:
    void mouseMoveEvent(QMouseEvent* event) override
    {
        const QAction* title = actionAt(event->pos());
        // Moves are swallowed only while a menu is open and the title under the pointer is
        // disabled. Elsewhere, also where there is no title at all, Qt handles them as usual.
        if (!QApplication::activePopupWidget() || !title || title->isEnabled()) QMenuBar::mouseMoveEvent(event);
    }
};

// Some window managers leave the keyboard to the main window, and Alt+F4 would end the program.
void openWithKeyboard(QWidget& toolWindow)
{
    // Shown first, because a hidden window can't be activated.
    toolWindow.show();
    toolWindow.activateWindow();
}

} // namespace

// The order of the steps matters. The menus take their check marks from the options that
// readSettings loads, the scene builder connects to the editor and channel views, and the menus
// and the tool bar use the actions, among them the one that createSceneBuilder makes.
QORVMainWindow::QORVMainWindow(QWidget* parent)
    : QMainWindow(parent), document_(new ShowDocument(this)), keyboard_(new KeyboardControl(this)),
      splitterPositions_(kDefaultSplitterPositions)
{
    setObjectName("QORVMainWindowClass");
    // A tenth of the screen is left for the frame and the title bar.
    resize(kNormalSize.boundedTo(screen()->availableSize() * 0.9));
    readSettings();
    createCentralWidget();
    createSceneBuilder();
    createActions();
    createMenus();
    createToolBars();
    dmxOutput_ = new QDialogDmxOut(this);

    connect(document_, &ShowDocument::titleChanged, this, &QORVMainWindow::updateWindowTitle);
    connect(document_, &ShowDocument::recentFilesChanged, this, &QORVMainWindow::updateRecentFileActions);
    connect(document_, &ShowDocument::replaced, this, &QORVMainWindow::refreshAll);
    // A direct connection: the entries are in the show by the time the document goes on after its
    // signal.
    connect(document_, &ShowDocument::entriesNeeded, this, &QORVMainWindow::finishEntries);
    connect(theApp()->undoStack(), &QUndoStack::cleanChanged, this, &QORVMainWindow::OnCleanChanged);
    connect(document_, &ShowDocument::modifiedChanged, this, [this](bool modified) {
        if (modified != isWindowModified()) setWindowModified(modified); // the window system would draw it anew
        saveAction_->setEnabled(modified);
        saveAsAction_->setEnabled(modified);
    });
    updateWindowTitle();
}

QORVMainWindow::~QORVMainWindow()
{
    // While the views that it listens to are whole.
    delete sceneBuilder_;
}

// The order of addTab fixes the indexes behind SetupTab, EditorTab and LiveTab. The stored
// splitter positions and the modes of the show follow the same order, so a tab can't be moved here
// alone.
void QORVMainWindow::createCentralWidget()
{
    tabs_ = new ModeTabs(this);
    setupView_ = new QViewSetup(this);
    editorView_ = new QViewEditor(this);
    liveView_ = new QViewUser(this);
    channelView_ = new QViewChannel(this);
    tabs_->addTab(setupView_, QtTralex::tr("Setup"));
    tabs_->addTab(editorView_, QtTralex::tr("Editor"));
    tabs_->addTab(liveView_, QtTralex::tr("Live"));

    splitter_ = new QSplitter(Qt::Vertical, this);
    // The tabs and the faders are laid out anew only when the handle is released, so
    // onSplitterMoved runs at the end of a drag and not at each step of it.
    splitter_->setOpaqueResize(false);
    splitter_->addWidget(tabs_);
    splitter_->addWidget(channelView_);
    setCentralWidget(splitter_);

    // Connected after the tabs are added. The first addTab already emits currentChanged, and
    // OnTabChanged would then use the scene builder and the user menu, which don't exist yet.
    connect(tabs_, &QTabWidget::currentChanged, this, &QORVMainWindow::OnTabChanged);
    connect(splitter_, &QSplitter::splitterMoved, this, &QORVMainWindow::onSplitterMoved);
    connect(this, &QORVMainWindow::updateView, setupView_, &QViewSetup::OnUpdate);
    connect(this, &QORVMainWindow::updateView, editorView_, &QViewEditor::OnUpdate);
    connect(this, &QORVMainWindow::updateView, liveView_, &QViewUser::OnUpdate);
    connect(this, &QORVMainWindow::updateChannelsView, channelView_, &QViewChannel::OnUpdate);
    // The setup view takes no part in the periodic update; it is refreshed by updateView and when
    // its tab is opened.
    connect(this, &QORVMainWindow::periodicUpdate, editorView_, &QViewEditor::updateView);
    connect(this, &QORVMainWindow::periodicUpdate, liveView_, &QViewUser::updateView);
    connect(this, &QORVMainWindow::periodicUpdate, channelView_, &QViewChannel::updateView);
    // The entries have to be finished while the scene they belong to is still the edited one,
    // hence a signal that comes before the change.
    connect(liveView_, &QViewUser::editedSceneAboutToChange, this, &QORVMainWindow::finishEntries);
    connect(editorView_, &QViewEditor::stepsAboutToChange, theApp(), &ORV::finishChanges);
    connect(setupView_, &QViewSetup::fixtureChosen, channelView_, &QViewChannel::scrollToAddress);
}

void QORVMainWindow::createSceneBuilder()
{
    sceneBuilder_ = new QView2D(this);
    sceneBuilderAction_ = new QAction(QIcon(":/scene_builder2.png"), QtTralex::tr("Scene builder"), this);
    sceneBuilderAction_->setCheckable(true);
    // Uses triggered and not toggled: setChecked below emits toggled but not triggered, so
    // correcting the check mark doesn't run this again.
    connect(sceneBuilderAction_, &QAction::triggered, this, [this] {
        // Both branches of the conditional need the same type, so the bool from close() is cast to
        // void.
        sceneBuilder_->isVisible() ? void(sceneBuilder_->close()) : openWithKeyboard(*sceneBuilder_);
        sceneBuilderAction_->setChecked(sceneBuilder_->isVisible()); // the user may keep it open for its effects
    });
    // The dialog can also end without the action being used, and the check mark has to follow then
    // too.
    connect(sceneBuilder_, &QDialog::accepted, this, [this] { sceneBuilderAction_->setChecked(false); });

    document_->setFurtherQuestion([this] { return sceneBuilder_->mayLoseEffects(); });
    connect(this, &QORVMainWindow::updateView, sceneBuilder_, &QView2D::OnUpdate);
    connect(this, &QORVMainWindow::periodicUpdate, sceneBuilder_, &QView2D::updateView);
    // Playing in the editor sets the same live mode of the scene builder as the Live tab does
    // through applyMode. The last call decides.
    connect(editorView_, &QViewEditor::playingChanged, this, &QORVMainWindow::setViewRestricted);
    connect(channelView_, &QViewChannel::channelsChanged, sceneBuilder_, &QView2D::setChannelsChanged);
    connect(keyboard_, &KeyboardControl::channelsChanged, sceneBuilder_, &QView2D::setChannelsChanged);
    connect(channelView_, &QViewChannel::fixtureDataChanged, sceneBuilder_, &QView2D::OnFixtureDataChanged);
}

// --- Actions and menus ---

void QORVMainWindow::createActions()
{
    // The window is the parent of the actions made here, and the menu and the tool bar share the
    // same objects. Enabling saveAction_ once therefore changes both places.
    const auto create = [this](const char* icon, const QString& text, const QKeySequence& shortcut,
                               const QString& statusTip) {
        auto* action = new QAction(QIcon(icon), text, this);
        action->setShortcut(shortcut);
        action->setStatusTip(statusTip);
        return action;
    };
    newAction_ = create(":/new.png", QtTralex::tr("New"), QKeySequence::New, QtTralex::tr("Create a new file"));
    openAction_ =
        create(":/open.png", QtTralex::tr("Open..."), QKeySequence::Open, QtTralex::tr("Open an existing show"));
    saveAction_ = create(":/save.png", QtTralex::tr("&Save"), QKeySequence::Save, QtTralex::tr("Save the show"));
    saveAsAction_ = create("", QtTralex::tr("Save as..."), QKeySequence::SaveAs,
                           QtTralex::tr("Save the document under a new name"));
    exitAction_ = create("", QtTralex::tr("E&xit"), QKeySequence::Quit, QtTralex::tr("Exit the application"));
    // Save and Save as stay disabled until the document reports a change through modifiedChanged,
    // which the constructor connects.
    saveAction_->setEnabled(false);
    saveAsAction_->setEnabled(false);
    connect(newAction_, &QAction::triggered, document_, &ShowDocument::newFile);
    connect(openAction_, &QAction::triggered, document_, &ShowDocument::open);
    connect(saveAction_, &QAction::triggered, document_, &ShowDocument::save);
    connect(saveAsAction_, &QAction::triggered, document_, &ShowDocument::saveAs);
    connect(exitAction_, &QAction::triggered, theApp(), &Dialogs::closeAllWindows);
    // The entries for recent files are made once, without text. updateRecentFileActions later
    // fills, shows or hides them, and the path is read from the action's data at the click, so it
    // is the one on display.
    for (int i = 0; i < ShowDocument::kRecentFiles; ++i) {
        auto* action = new QAction(this);
        connect(action, &QAction::triggered, document_,
                [this, action] { document_->openRecent(action->data().toString()); });
        recentFileActions_.append(action);
    }
    createUndoActions();
}

void QORVMainWindow::createUndoActions()
{
    QUndoStack* undoStack = theApp()->undoStack();
    // QUndoStack takes a limit only while it is empty, so this has to run before the first command
    // is pushed. With a limit of 20, the twenty-first command drops the oldest.
    undoStack->setUndoLimit(kUndoLimit);
    undoAction_ = undoStack->createUndoAction(this, QtTralex::tr("&Undo"));
    undoAction_->setIcon(QIcon(":/undo.png"));
    undoAction_->setShortcut(QKeySequence::Undo);
    redoAction_ = undoStack->createRedoAction(this, QtTralex::tr("&Redo"));
    redoAction_->setIcon(QIcon(":/redo.png"));
    // Ctrl+Y works on every desktop. Listed twice, it would be ambiguous and do nothing.
    QList<QKeySequence> redoKeys = QKeySequence::keyBindings(QKeySequence::Redo);
    if (const QKeySequence ctrlY("Ctrl+Y"); !redoKeys.contains(ctrlY)) redoKeys.append(ctrlY);
    redoAction_->setShortcuts(redoKeys);
    // A pending change is the last one. Recorded while the stack works, it would take away the command
    // that is being undone.
    const auto runAfterEntries = [this, undoStack](QAction* action, void (QUndoStack::*run)()) {
        // createUndoAction and createRedoAction have already connected the action to the stack;
        // left in place, one click would undo twice. Only that direction is cut: the stack still
        // updates the action's text and whether it is enabled.
        action->disconnect(undoStack);
        connect(action, &QAction::triggered, this, [this, undoStack, run] {
            finishEntries();
            (undoStack->*run)();
        });
    };
    runAfterEntries(undoAction_, &QUndoStack::undo);
    runAfterEntries(redoAction_, &QUndoStack::redo);
}

void QORVMainWindow::createMenus()
{
    // Set before the first call of menuBar(), which would otherwise create a plain QMenuBar.
    setMenuBar(new MainMenuBar);
    fileMenu_ = menuBar()->addMenu(QtTralex::tr("File"));
    fileMenu_->addActions({newAction_, openAction_, saveAction_, saveAsAction_});
    fileMenu_->addSeparator();
    startWithLastShowAction_ = fileMenu_->addAction(QtTralex::tr("Automatically start the last saved show"));
    startWithLastShowAction_->setCheckable(true);
    // The check mark isn't connected to the option. writeSettings copies it back when the window
    // is closed.
    startWithLastShowAction_->setChecked(UserOptions::current().StartWithLastShow);
    recentFilesSeparator_ = fileMenu_->addSeparator();
    fileMenu_->addActions(recentFileActions_);
    fileMenu_->addSeparator();
    fileMenu_->addAction(exitAction_);
    // Needs the separator and the recent actions made above, since it shows or hides them.
    updateRecentFileActions();

    viewMenu_ = createViewMenu();
    userMenu_ = createUserMenu();
    languageMenu_ = createLanguageMenu();
    createToolsMenu();
    createHelpMenu();
    // Its entries act on the Live tab.
    userMenu_->setEnabled(false);
}

// Adds a set of entries of which one at most is checked, as a QActionGroup is exclusive by
// default. The place of a text in the list is the number given to chosen; a current outside the
// list leaves them all unchecked.
void QORVMainWindow::addChoices(QMenu* menu, const QStringList& texts, int current,
                                const std::function<void(int)>& chosen)
{
    auto* group = new QActionGroup(this);
    for (int i = 0; i < texts.size(); ++i) {
        QAction* action = group->addAction(menu->addAction(texts[i]));
        action->setCheckable(true);
        action->setChecked(i == current);
        // The lambda copies chosen, as the caller's function object is gone by the time of a
        // click. Since triggered comes only from use, setting the check mark above doesn't call
        // it.
        connect(action, &QAction::triggered, this, [chosen, i] { chosen(i); });
    }
}

QMenu* QORVMainWindow::createViewMenu()
{
    QMenu* menu = menuBar()->addMenu(QtTralex::tr("View"));
    menu->addAction(sceneBuilderAction_);
    // The constructor creates dmxOutput_ after the menus. The lambda reads the member at the
    // click, when it is set.
    menu->addAction(QtTralex::tr("DMX output"), this, [this] { openWithKeyboard(*dmxOutput_); });
    menu->addSeparator();
    const QString value = QtTralex::tr("Value");
    // The place in this list is the number kept in DisplayDmxMode and in the settings file: 0 for
    // %, 1 for DMX, 2 for no value. Another order would change the meaning of settings already
    // stored.
    addChoices(menu, {value + " -> %", value + " -> DMX", value + " -> no"}, UserOptions::current().DisplayDmxMode,
               [this](int mode) {
                   UserOptions::current().DisplayDmxMode = mode;
                   emit updateChannelsView();
               });
    return menu;
}

QMenu* QORVMainWindow::createUserMenu()
{
    UserOptions& options = UserOptions::current();
    QMenu* menu = menuBar()->addMenu(QtTralex::tr("User options"));
    for (const auto& [text, option] : {std::pair{"LTP", &options.LTP}, std::pair{"HTP", &options.HTP}}) {
        QAction* action = menu->addAction(QtTralex::tr(text));
        action->setCheckable(true);
        action->setChecked(*option);
        // Connected after setChecked, so building the menu writes nothing. The capture needs its
        // own initializer because C++17 doesn't let a lambda capture a structured binding by name.
        connect(action, &QAction::toggled, this, [option = option](bool checked) { *option = checked; });
    }

    QMenu* channels = menu->addMenu(QtTralex::tr("All Channels"));
    // The place in this array is the mode that setAllOutModes receives, 0 to 2. The entries are
    // commands for the channels and not a state, so they carry no check mark.
    const QString modes[] = {QtTralex::tr("Automatic mode"), QtTralex::tr("LTP mode"), QtTralex::tr("HTP mode")};
    for (int mode = 0; mode < 3; ++mode)
        channels->addAction(modes[mode], this, [this, mode] { setAllOutModes(mode); });

    menu->addSeparator();
    addChoices(menu->addMenu(QtTralex::tr("Keyboard priority")), {QtTralex::tr("Scenes"), QtTralex::tr("Channels")},
               options.KeyboardPriority, [](int priority) { UserOptions::current().KeyboardPriority = priority; });
    addChoices(menu->addMenu(QtTralex::tr("Trigger display")),
               {QtTralex::tr("Keys"), QtTralex::tr("Port"), QtTralex::tr("Midi")}, options.TriggerDisplay,
               [this](int display) {
                   UserOptions::current().TriggerDisplay = display;
                   emit updateView();
               });
    return menu;
}

QMenu* QORVMainWindow::createLanguageMenu()
{
    QMenu* menu = menuBar()->addMenu(QtTralex::tr("Language"));
    QStringList names;
    for (int i = 0; i < QtTralex::getNumberOfLanguages(); ++i)
        names.append(QtTralex::getNameOfLanguage(i));
    // The names are listed by language number, so the place of an entry is the number to store.
    addChoices(menu, names, QtTralex::getLanguage(), [this](int language) { chooseLanguage(language); });
    return menu;
}

void QORVMainWindow::createToolsMenu()
{
    QMenu* menu = menuBar()->addMenu(QtTralex::tr("&Tools"));
    menu->addAction(QtTralex::tr("Restore default settings"), this, &QORVMainWindow::restoreDefaultSettings);
}

void QORVMainWindow::createHelpMenu()
{
    QMenu* menu = menuBar()->addMenu(QtTralex::tr("?"));
    menu->addAction(QtTralex::tr("Online help"))->setEnabled(false);
    menu->addSeparator();
    menu->addAction(QtTralex::tr("Check update..."), this, [this] { UpdateCheck::checkUpdate(this); });
    menu->addSeparator();
    menu->addAction(QtTralex::tr("About..."), this, &QORVMainWindow::showAbout);
}

void QORVMainWindow::createToolBars()
{
    // In one row with the tabs: a laptop has no height to spare. The keys of undo work also when that row is hidden.
    auto* bar = new QToolBar;
    tabs_->setCornerWidget(bar, Qt::TopLeftCorner);
    addActions({undoAction_, redoAction_});
    bar->setObjectName("mainToolBar");
    bar->addActions({newAction_, openAction_, saveAction_, undoAction_, redoAction_});
    bar->addSeparator();
    bar->addAction(sceneBuilderAction_);
    // The bar creates the button when the action is added, so there is nothing to ask for before
    // that.
    ClickFilter::countOnce(bar->widgetForAction(sceneBuilderAction_));
}

void QORVMainWindow::setAllOutModes(int outMode)
{
    {
        // The inner block ends the lock before the views are told to refresh. The edit is declared
        // after the locker and so is destroyed first, still under the lock.
        const QORVTimerLocker locker("QORVMainWindow::setAllOutModes ");
        const OutModeEdit edit;
        CORVShow& show = *theApp()->currentShow();
        for (int i = 0; i < show.GetNbPatchChannel(); ++i)
            show.SetOutMode(show.GetPatchChannel(i), outMode);
        // Also the dimmers that lie over the scene on lamps without a channel for it: no fader shows them.
        for (CORVFixture* fixture : show.GetFixtures())
            if (outMode == CPatchChannel::NoOutMode) fixture->ClearOutMode();
    }
    emit updateChannelsView();
}

void QORVMainWindow::chooseLanguage(int language)
{
    // Only stored here; the running program keeps its language, and the message asks for the
    // restart.
    QORVGlobalIni().setValue("Language", language);
    // The message alone speaks it already: a window half in one language and half in another helps nobody.
    const int present = QtTralex::getLanguage();
    // The texts are looked up at the moment tr is called, so both calls have to stand between the
    // two setLanguage calls.
    QtTralex::setLanguage(language);
    const QString title = QtTralex::tr("Language");
    const QString text = QtTralex::tr("You must restart the software to confirm the changes");
    QtTralex::setLanguage(present);
    Dialogs::information(this, title, text);
}

void QORVMainWindow::restoreDefaultSettings()
{
    QORVGlobalIni settings;
    settings.remove(QDialogInterfaceList::kStartModeKey);
    settings.remove(QDialogInterfaceList::kStartInterfaceKey);
    for (const BoolOption& option : kBoolOptions)
        settings.remove(option.key);
    for (const NumberOption& option : kNumberOptions)
        settings.remove(option.key);
}

void QORVMainWindow::showAbout()
{
    const QColor color = theApp()->livery().IsSmallEdition() ? Qt::white : Qt::black;
    auto* splash = new QORVSplashScreen(theApp()->livery().GetImageSplash());
    // Makes the window free itself, since nothing else keeps the pointer.
    splash->setAttribute(Qt::WA_DeleteOnClose);
    splash->show();
    splash->addMessage(QObject::tr("Version %1 (%2)").arg(QCoreApplication::applicationVersion(), theApp()->buildId()),
                       color);
    splash->addMessage(QString::fromStdString(VAK_VakLibrary::getVersionText()), color);
    // The splash is the context of the timer. If the user closes it earlier, it is deleted and the
    // pending call is dropped with it.
    QTimer::singleShot(kAboutMilliseconds, splash, &QWidget::close);
}

// --- Tabs and refreshing ---

int QORVMainWindow::currentTab() const
{
    return tabs_->currentIndex();
}

// Brings the show, the user menu and the scene builder in line with the current tab. It runs on a
// change of tab and also from refreshAll, because a show that has just been loaded has not been
// told which tab is open.
void QORVMainWindow::applyMode()
{
    const int tab = currentTab();
    if (CORVShow* show = theApp()->currentShow()) {
        const QORVTimerLocker locker("QORVMainWindow::applyMode ");
        // The index of the tab is passed as the mode, so the numbering of both has to agree.
        show->EnterMode(tab);
    }
    userMenu_->setEnabled(tab == LiveTab);
    setViewRestricted(tab == LiveTab);
}

void QORVMainWindow::setViewRestricted(bool restricted)
{
    sceneBuilder_->setLiveMode(restricted);
}

void QORVMainWindow::OnTabChanged(int tab)
{
    // While the show is still in the mode in which the faders were moved.
    theApp()->finishChanges();
    // QTabWidget has already switched when it emits currentChanged, so applySplitter and applyMode
    // both find the new tab through currentTab().
    applySplitter();
    applyMode();
    if (tab == SetupTab)
        setupView_->refreshPatch();
    else if (tab == EditorTab)
        editorView_->updateSceneList();
    else if (tab == LiveTab)
        liveView_->OnUpdate();
    else if (tab == StandAloneTab)
        standAloneView_->refreshButtons();
    emit updateChannelsView();
}

void QORVMainWindow::refreshAll()
{
    // First of all, so that the views read a show that is already in the mode of the tab.
    applyMode();
    if (currentTab() == EditorTab) editorView_->updateSceneList();
    emit updateView();
    emit updateChannelsView();
}

void QORVMainWindow::refreshView()
{
    // On the other tabs the signal is held back. The editor and live views are refreshed by
    // OnTabChanged when their tab is opened.
    if (currentTab() == EditorTab || currentTab() == LiveTab) emit updateView();
}

void QORVMainWindow::refreshChannels()
{
    emit updateChannelsView();
}

// Meant to be called often and from outside the GUI thread: it only queues the refresh, which then
// runs in the thread of the window.
void QORVMainWindow::processTask()
{
    sceneBuilder_->processTask();
    // At most one refresh waits in the queue. If three calls come before the GUI gets to the
    // first, the later two return here and one refresh serves them all.
    if (refreshPending_.exchange(true)) return;
    QMetaObject::invokeMethod(
        this,
        [this] {
            // Cleared before the views are drawn and not after. A call that arrives during the
            // drawing then queues another refresh, and its change isn't lost.
            refreshPending_ = false;
            // The slots run directly inside the emit, so the show stays locked while the views
            // read it.
            const QORVTimerLocker locker("QORVMainWindow::periodicUpdate ");
            if (theApp()->currentShow()) emit periodicUpdate();
        },
        Qt::QueuedConnection);
}

// The device is looked up once, so this has to run after the interface has been chosen. It should
// run only once, since each call adds another label.
void QORVMainWindow::createStatusBar()
{
    VAK_Device* device = theApp()->getDmxInterface()->getDevice(0);
    auto* label = new QLabel(QtTralex::tr("DEMO mode"), this);
    // The product name is shown as it is, even if it contains something that looks like markup.
    label->setTextFormat(Qt::PlainText);
    // The two-argument form of arg fills both places in one pass, so a product name with a percent
    // sign and a digit in it isn't filled again. Serial number 123 gives "1", the name, then "S/N:
    // 123".
    if (device)
        label->setText(
            QString("1 %2 S/N: %1")
                .arg(QString::number(DmxInterface::serialNumber(*device)), DmxInterface::productName(*device)));
    statusBar()->addWidget(label);
    // Pale while the interface is unplugged or being opened again.
    if (device)
        connect(this, &QORVMainWindow::periodicUpdate, label, [label, device] { label->setEnabled(device->isOpen()); });
    createStandAloneTab();
}

void QORVMainWindow::createStandAloneTab()
{
    VAK_DmxComputedStandAloneInterface* memory = theApp()->getDmxInterface()->getStandAloneInterface(0);
    // Without an interface or without memory in it there is no fourth tab, and standAloneView_
    // stays unset. changeEvent checks for that.
    if (!memory || memory->getMemorySize() == 0) return;
    standAloneView_ = new QViewStandAlone(this);
    tabs_->addTab(standAloneView_, QtTralex::tr("Stand alone"));
    connect(this, &QORVMainWindow::updateView, standAloneView_, &QViewStandAlone::OnUpdate);
    connect(this, &QORVMainWindow::periodicUpdate, standAloneView_, &QViewStandAlone::updateView);
    // Commands on scenes and steps don't refresh this tab, but undo, redo and the scene builder run them from it too.
    connect(theApp()->undoStack(), &QUndoStack::indexChanged, standAloneView_, &QViewStandAlone::OnUpdate);
}

// --- The splitter between tabs and faders ---

void QORVMainWindow::applySplitter()
{
    // Sets the heights for the current tab from its stored position. A position equal to the
    // default counts as not chosen by the user and is adapted to the window; another one is kept,
    // within the limits of withBothInSight.
    const int tab = currentTab();
    const char position = splitterPositions_.at(tab);
    const int room = splitterRoom();
    int height = position * kSplitterUnit;
    // Until the user says otherwise, a short window is shared between the tab and the faders. The patch and the
    // stand-alone form may take all of it.
    if (position == kDefaultSplitterPositions.at(tab)) {
        // For a wanted height of 400: with a room of 900 it stays 400; with 700 the faders keep
        // their 350 and the tabs get 350; with 500 the tabs get their minimum of 215 and the
        // faders 285.
        if (tab != SetupTab) height = std::min(height, std::max(room - kUsefulFaders, kUsefulTabs));
        // The difference between the tab widget and the page area is what the tab bar and frame
        // take. With 400 and 370 that is 30, so a form that wants 520 needs 550.
        if (tab == StandAloneTab)
            height = std::max(height, tabs_->height() - standAloneView_->parentWidget()->height() +
                                          standAloneView_->sizeHint().height());
        // Rather than a strip of faders too low to read, these tabs get everything. With a room of
        // 700 and a height of 600, only 100 would be left, so the height becomes 700 and the
        // faders get 0.
        if ((tab == SetupTab || tab == StandAloneTab) && room - height < kLegibleFaders) height = room;
    } else {
        height = withBothInSight(height);
    }
    splitter_->setSizes({height, room - height});
}

int QORVMainWindow::splitterRoom() const
{
    // Without the handle, the two heights passed to setSizes add up to exactly what there is.
    // Otherwise QSplitter would scale both.
    return splitter_->height() - splitter_->handleWidth();
}

int QORVMainWindow::withBothInSight(int height) const
{
    // The minimum of the tabs is applied last and wins when there isn't room for both. With a room
    // of 700, 650 becomes 570 and 100 becomes 215; with a room of 300 the tabs still get 215 and
    // the faders 85.
    return std::max(std::min(height, splitterRoom() - kLegibleFaders), kUsefulTabs);
}

// Called for moves of the handle only. setSizes doesn't emit splitterMoved, so neither the
// correction below nor applySplitter leads back here.
void QORVMainWindow::onSplitterMoved(int position)
{
    const int height = withBothInSight(position);
    // Capped at 127, that is 1270 pixels, because a char may be signed and a larger value would
    // turn negative. A handle dropped at the default position gives the default byte again, and
    // applySplitter then adapts the height to the window as before.
    splitterPositions_[currentTab()] = static_cast<char>(qMin(height / kSplitterUnit, 127));
    if (height != position) splitter_->setSizes({height, splitterRoom() - height});
}

void QORVMainWindow::resizeEvent(QResizeEvent* event)
{
    // The resize in the constructor is delivered only when the window is shown, so the splitter
    // exists by the time this runs.
    QMainWindow::resizeEvent(event);
    applySplitter();
}

// --- Settings ---

void QORVMainWindow::readSettings()
{
    const QORVGlobalIni settings;
    UserOptions& options = UserOptions::current();
    // Starts from the defaults, so that the loops below can pass the present value of a member as
    // the fallback for a key that isn't stored.
    options = UserOptions();
    for (const BoolOption& option : kBoolOptions)
        options.*option.member = settings.value(option.key, options.*option.member).toBool();
    for (const NumberOption& option : kNumberOptions)
        options.*option.member = settings.value(option.key, options.*option.member).toInt();
    // A shorter stored value is padded to one byte for each tab, as applySplitter indexes it by
    // tab. A padded 0 differs from the default and is raised to the minimum height of 215 there.
    // Without the key, the defaults from the constructor stay.
    if (settings.contains(kGeometryKey))
        splitterPositions_ =
            settings.value(kGeometryKey).toByteArray().leftJustified(kDefaultSplitterPositions.size(), '\0');
}

void QORVMainWindow::writeSettings()
{
    QORVGlobalIni settings;
    UserOptions& options = UserOptions::current();
    // Fetched from the menu here, before the loop writes it with the other options.
    options.StartWithLastShow = startWithLastShowAction_->isChecked();
    for (const BoolOption& option : kBoolOptions)
        settings.setValue(option.key, options.*option.member);
    for (const NumberOption& option : kNumberOptions)
        settings.setValue(option.key, options.*option.member);
    settings.setValue(kGeometryKey, splitterPositions_);
}

// --- The show file ---

void QORVMainWindow::newFile()
{
    document_->newFile();
}

void QORVMainWindow::openLastShow()
{
    // The tab comes first: the show plays from its first frame on.
    if (!ShowDocument::recentFiles().isEmpty()) tabs_->setCurrentIndex(LiveTab);
    document_->openLastShow();
}

bool QORVMainWindow::maybeSave()
{
    return document_->maybeSave();
}

void QORVMainWindow::setCurrentFile(const QString& fileName)
{
    document_->setCurrentFile(fileName);
}

bool QORVMainWindow::loadShowData(const QByteArray& data)
{
    return document_->loadShowData(data);
}

// The show is mostly changed with the playback mutex held, and the title has to wait for the window system.
void QORVMainWindow::setModified(bool modified)
{
    QORVTimerLocker::afterwards(
        [this, modified] { modified ? document_->markChanged() : document_->setModified(false); });
}

// The clean state of the undo stack stands for the unmodified show: undoing or redoing back to it
// clears the mark in the title, and leaving it sets the mark.
void QORVMainWindow::OnCleanChanged(bool clean)
{
    QORVTimerLocker::afterwards([this, clean] { document_->setModified(!clean); });
}

// Serves whatever needs the entries in the show first: the document, undo and redo, and a change
// of the edited scene. A change of tab calls only finishChanges.
void QORVMainWindow::finishEntries()
{
    setupView_->finishEditing();
    editorView_->finishEditing();
    theApp()->finishChanges();
}

void QORVMainWindow::updateWindowTitle()
{
    // A file's name may hold anything; the mark alone is the window's.
    QStringList parts{document_->displayName().replace("[*]", "[*][*]") + "[*]", QCoreApplication::applicationName(),
                      theApp()->windowTitleText()};
    // Empty parts are dropped, or the title would show two separators in a row. The first part
    // always holds at least the mark.
    parts.removeAll(QString());
    setWindowTitle(parts.join(" - "));
}

void QORVMainWindow::updateRecentFileActions()
{
    const QStringList files = ShowDocument::recentFiles();
    for (int i = 0; i < recentFileActions_.size(); ++i) {
        QAction* action = recentFileActions_.at(i);
        // value() gives an empty string past the end of the list, which hides the entries that
        // have no file.
        const QString file = files.value(i);
        action->setVisible(!file.isEmpty());
        action->setData(file);
        // The first ampersand makes the digit the shortcut key. Those in the file name are doubled
        // to be shown as they are: "R&B" in first place becomes "&1 R&&B".
        action->setText(QString("&%1 %2").arg(QString::number(i + 1), QFileInfo(file).fileName().replace("&", "&&")));
    }
    recentFilesSeparator_->setVisible(!files.isEmpty());
}

// --- Events ---

void QORVMainWindow::onKeyPressed(QKeyEvent* event)
{
    keyboard_->onKeyPressed(event);
}

void QORVMainWindow::onKeyReleased(QKeyEvent* event)
{
    keyboard_->onKeyReleased(event);
    // The page keys change the scene, whatever has the focus.
    if (currentTab() == LiveTab) QCoreApplication::sendEvent(liveView_, event);
}

void QORVMainWindow::mouseMoveEvent(QMouseEvent* event)
{
    // Global coordinates, so that the position doesn't depend on which widget received the move.
    if (keyboard_->isDragging())
        keyboard_->mouseMoved(event->globalPos());
    else
        QMainWindow::mouseMoveEvent(event);
}

void QORVMainWindow::closeEvent(QCloseEvent* event)
{
    // Written before the question about saving, so the settings are stored even if the user then
    // cancels and the window stays open.
    writeSettings();
    // A refused event keeps the window open, which is how a cancelled question stops the program
    // from ending.
    event->setAccepted(maybeSave());
}

void QORVMainWindow::hideEvent(QHideEvent* event)
{
    // A spontaneous event comes from the window system, as when the window is minimized, and the
    // effects are kept then. Hiding by the program itself, as close() does, discards them.
    QMainWindow::hideEvent(event);
    // The scene builder's window is closed next, and would ask again. A log-out only asks, and may be cancelled.
    if (!event->spontaneous()) sceneBuilder_->discardEffects();
}

void QORVMainWindow::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        tabs_->setTabText(SetupTab, QtTralex::tr("Setup"));
        tabs_->setTabText(EditorTab, QtTralex::tr("Editor"));
        tabs_->setTabText(LiveTab, QtTralex::tr("User"));
        // This tab was added only if the interface has memory, so it may be missing.
        if (standAloneView_) tabs_->setTabText(StandAloneTab, QtTralex::tr("Stand alone"));
        fileMenu_->setTitle(QtTralex::tr("&File"));
        viewMenu_->setTitle(QtTralex::tr("&View"));
        userMenu_->setTitle(QtTralex::tr("&User options"));
        languageMenu_->setTitle(QtTralex::tr("&Language"));
    }
    QMainWindow::changeEvent(event);
}
