// The bar at the top of the main frame: the File menu and the quick buttons at the left; help, language and About at
// the right. It holds the commands as actions, with their captions and keys; CMainFrame says what they do.
#pragma once

#include <QToolBar>

#include <map>

class CLivery;
class QMenu;

namespace zephora {

class RecentFiles;

enum class Command {
    New,
    Open,
    Save,
    SaveAs,
    Print,
    PrintPreview,
    PrintSetup,
    ChannelsBeams,
    GoboEditor,
    Quit,
    About,
    Help,
    OnlineHelp,
    Admin, // hidden until an administrator has logged in
};

class Ribbon : public QToolBar
{
    Q_OBJECT

public:
    Ribbon(const CLivery& oem, const RecentFiles& recentFiles, QWidget* parent);

    QAction* action(Command command) const { return actions_.at(command); }
    // Enables the commands that work on a document, or disables them.
    void setHasDocument(bool hasDocument);
    // Sets every caption in the current language.
    void translateCaptions();

signals:
    void languageChosen(int language);
    void recentFileChosen(const QString& path);

private:
    void createActions();
    void createFileMenu();
    void createRightSide();
    QMenu* addMenuButton(const QIcon& icon);
    void addCaptionedButton(QAction* action);
    void fillRecentMenu();

    const CLivery& oem_;
    const RecentFiles& recentFiles_;
    std::map<Command, QAction*> actions_;
    QMenu* fileMenu_ = nullptr;
    QMenu* recentMenu_ = nullptr;
    QMenu* helpMenu_ = nullptr;
    QMenu* languageMenu_ = nullptr;
    QAction* aboutButton_ = nullptr;
};

} // namespace zephora
