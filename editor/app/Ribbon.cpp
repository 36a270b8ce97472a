/*
 * Builds the toolbar and its menus from one table of commands. Each row of kCommands becomes one
 * action, which the menus and buttons share, so a caption or an enabled state set once holds
 * wherever the command appears. The constructor's order matters: createActions comes before the
 * menus that look actions up, and translateCaptions comes last, because it writes to menus and
 * buttons that must exist by then. A chosen language or recent file is only reported, by a signal.
 */
#include "editor/app/Ribbon.h"

#include "editor/app/documents/RecentFiles.h"
#include "editor/controls/basic/Pictures.h"
#include "editor/support/Words.h"
#include "support/CLivery.h"

#include <QActionGroup>
#include <QMenu>
#include <QToolButton>

namespace zephora {
namespace {

constexpr int kIconSize = 22;
// The languages 0 to 18 get an item each, in the order of their numbers, on which
// translateCaptions relies.
constexpr int kMenuLanguageCount = 19;
constexpr int kItalian = 2;
// The edition that has no manual of its own, and offers one for download.
constexpr int kOemWithoutManual = 53;
// Marks a command whose caption isn't translated; createActions sets it once.
constexpr int kNoWord = -1;

// The word is the number of the caption for getWordText, the icon a name below "commands/", and an
// empty key means no shortcut.
struct CommandRow
{
    Command command;
    int word;
    const char* icon;
    const char* key = "";
    bool needsDocument = false;
};

constexpr CommandRow kCommands[] = {
    {Command::New, Word::New, "new", "Ctrl+N"},
    {Command::Open, Word::OpenFile, "open", "Ctrl+O"},
    {Command::Save, Word::Save, "save", "Ctrl+S", true},
    {Command::SaveAs, Word::SaveAs, "saveAs", "", true},
    {Command::Print, Word::Print, "print", "Ctrl+P", true},
    {Command::PrintPreview, Word::PrintPreview, "printPreview", "", true},
    {Command::PrintSetup, Word::PrintSetup, "printSetup"},
    {Command::ChannelsBeams, Word::BeamAssignment, "beams", "", true},
    {Command::GoboEditor, Word::GoboEditor, "goboEditor"},
    {Command::Quit, Word::Quit, "quit"},
    {Command::About, Word::AboutProgram, "about"},
    {Command::Help, Word::Help, "help"},
    {Command::OnlineHelp, Word::OnlineHelp, "onlineHelp"},
    {Command::Admin, kNoWord, "admin"},
};

QIcon commandIcon(const char* name)
{
    return editorIcon(QStringLiteral("commands/") + name);
}

} // namespace

Ribbon::Ribbon(const CLivery& oem, const RecentFiles& recentFiles, QWidget* parent)
    : QToolBar("Zephora Ribbon", parent), oem_(oem), recentFiles_(recentFiles)
{
    setMovable(false);
    // The main window's own context menu would let the user hide the toolbar. This policy also
    // keeps the request from being passed on to the parent.
    setContextMenuPolicy(Qt::PreventContextMenu);
    setIconSize({kIconSize, kIconSize});
    createActions();
    createFileMenu();
    addSeparator();
    addActions({action(Command::New), action(Command::Open), action(Command::Save)});
    createRightSide();
    translateCaptions();
}

// Leaves the other rows alone, so Help stays disabled in the edition for which createActions
// disabled it.
void Ribbon::setHasDocument(bool hasDocument)
{
    for (const CommandRow& row : kCommands)
        if (row.needsDocument) action(row.command)->setEnabled(hasDocument);
}

// Writes the captions from the current language, so it can simply be called again after a change
// of language.
void Ribbon::translateCaptions()
{
    for (const CommandRow& row : kCommands)
        if (row.word != kNoWord) action(row.command)->setText(getWordText(row.word));
    // Without a tooltip of its own, the action would show its text, which is Word::OpenFile.
    action(Command::Open)->setToolTip(getWordText(Word::Open));
    // Comes after the loop, which has just given the command its ordinary caption.
    if (oem_.GetIndexOem() == kOemWithoutManual && getCurrentLanguage() == kItalian)
        action(Command::OnlineHelp)->setText(QStringLiteral("Scarica manuale d\u2019istruzioni"));

    fileMenu_->setTitle(getWordText(Word::File));
    recentMenu_->setTitle(getWordText(Word::RecentFile));
    helpMenu_->setTitle(getWordText(Word::HelpMenu));
    languageMenu_->setTitle(getWordText(Word::Language));
    aboutButton_->setText(getWordText(Word::About));
    // A button would drop the dots.
    aboutButton_->setIconText(aboutButton_->text());
    // The language's number is the index of its item, so language 2 is the third one. For a number
    // outside the menu, value returns null and the check mark stays where it was.
    if (QAction* current = languageMenu_->actions().value(getCurrentLanguage())) current->setChecked(true);
}

void Ribbon::createActions()
{
    for (const CommandRow& row : kCommands) {
        auto* action = new QAction(commandIcon(row.icon), {}, this);
        action->setShortcut(QKeySequence(row.key));
        actions_[row.command] = action;
    }
    action(Command::Help)->setEnabled(oem_.GetIndexOem() != kOemWithoutManual);
    action(Command::Admin)->setText("Admin");
    // The action is hidden but still gets its button in createRightSide, so making it visible is
    // enough to show the button.
    action(Command::Admin)->setVisible(false);
}

void Ribbon::createFileMenu()
{
    fileMenu_ = addMenuButton(commandIcon("system"));
    fileMenu_->addActions(
        {action(Command::New), action(Command::Open), action(Command::Save), action(Command::SaveAs)});
    fileMenu_->addSeparator();
    fileMenu_->addActions({action(Command::Print), action(Command::PrintPreview), action(Command::PrintSetup)});
    fileMenu_->addSeparator();
    recentMenu_ = fileMenu_->addMenu(commandIcon("recent"), {});
    fileMenu_->addSeparator();
    fileMenu_->addActions({action(Command::ChannelsBeams), action(Command::GoboEditor)});
    fileMenu_->addSeparator();
    fileMenu_->addAction(action(Command::Quit));
    // Tied to the File menu and not to the submenu, because fillRecentMenu may also disable the
    // submenu's entry, which has to be settled before the File menu shows.
    connect(fileMenu_, &QMenu::aboutToShow, this, &Ribbon::fillRecentMenu);
}

void Ribbon::createRightSide()
{
    // An empty widget that takes all spare width, which pushes whatever is added after it to the
    // right edge.
    auto* gap = new QWidget;
    gap->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    addWidget(gap);

    helpMenu_ = addMenuButton({});
    helpMenu_->addActions({action(Command::About), action(Command::Help)});
    if (oem_.GetStringCodeOem() != "KLT") helpMenu_->addAction(action(Command::OnlineHelp));

    languageMenu_ = addMenuButton(commandIcon("language"));
    // The group is exclusive: checking one language unchecks the one before.
    auto* languages = new QActionGroup(this);
    for (int language = 0; language < kMenuLanguageCount; ++language) {
        QAction* item = languageMenu_->addAction(getWordTextEx(Word::LanguageName, language));
        item->setCheckable(true);
        item->setActionGroup(languages);
        // The signal triggered comes from the user's choice but not from setChecked, so
        // translateCaptions can move the check mark without choosing the language again.
        connect(item, &QAction::triggered, this, [this, language] { emit languageChosen(language); });
    }

    // The button needs an action of its own because its caption differs from that of the menu
    // entry. It passes each click on to the About command.
    aboutButton_ = new QAction(action(Command::About)->icon(), {}, this);
    connect(aboutButton_, &QAction::triggered, action(Command::About), &QAction::trigger);
    addCaptionedButton(aboutButton_);
    addCaptionedButton(action(Command::Admin));
}

QMenu* Ribbon::addMenuButton(const QIcon& icon)
{
    auto* menu = new QMenu(this);
    // Set before addCaptionedButton, which chooses the button's style by whether there is an icon.
    // The title can follow later.
    menu->setIcon(icon);
    addCaptionedButton(menu->menuAction());
    auto* button = static_cast<QToolButton*>(widgetForAction(menu->menuAction()));
    button->setPopupMode(QToolButton::InstantPopup);
    // A dialog that the menu opens takes the leave event, and the button would stay lit.
    connect(menu, &QMenu::aboutToHide, button, [button] { button->setAttribute(Qt::WA_UnderMouse, false); });
    return menu;
}

void Ribbon::addCaptionedButton(QAction* action)
{
    // The toolbar creates the button here, so widgetForAction would find none before this.
    addAction(action);
    static_cast<QToolButton*>(widgetForAction(action))
        ->setToolButtonStyle(action->icon().isNull() ? Qt::ToolButtonTextOnly : Qt::ToolButtonTextBesideIcon);
}

void Ribbon::fillRecentMenu()
{
    recentMenu_->clear();
    for (const QString& path : recentFiles_.paths()) {
        const QString number = QString::number(recentMenu_->actions().size() + 1);
        // The ampersand makes the number the entry's key, and those in the name are doubled so
        // that they show. A display name "R&D" in third place becomes "&3 R&&D".
        recentMenu_->addAction('&' + number + ' ' + RecentFiles::displayName(path).replace('&', "&&"), this,
                               [this, path] { emit recentFileChosen(path); });
    }
    recentMenu_->setEnabled(!recentMenu_->isEmpty());
}

} // namespace zephora
