/*
 * Builds the window around the canvas and turns menus, tool buttons, shortcuts and swatches into
 * calls on it. Each action passes its index to run(), so a menu item, a button and a key share one
 * path. The canvas answers with signals when its history changes or a colour is picked. New, Open
 * and closing the dialog go through askSaveChanges() first. The actions must be created before the
 * menu bar and the tool boxes, which take them from actions_.
 */
#include "editor/goboeditor/CKORGoboEditorDlg.h"

#include "editor/controls/basic/Pictures.h"
#include "editor/dialogs/Refusals.h"
#include "editor/goboeditor/CKORImageEditorPicker.h"
#include "editor/goboeditor/GoboFiles.h"
#include "editor/support/Words.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

#include <QActionGroup>
#include <QButtonGroup>
#include <QColorDialog>
#include <QFileDialog>
#include <QGridLayout>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenuBar>
#include <QToolButton>

namespace zephora {
namespace {

// Describes one action. A null picture means no icon, but keys must not be null, since
// createActions() reads its first character. A semicolon separates shortcuts, so "Del; Ctrl+Del"
// gives Clear two of them.
struct CommandRow
{
    int word; // 0: the text stands here
    const char* text;
    const char* picture;
    const char* keys;
};
// In the order of the dialog's commands.
constexpr CommandRow kCommands[] = {
    {0, "Pencil", "pencil", ""},
    {0, "Fill", "fill", ""},
    {Word::Color, "", "picker", ""},
    {Word::Line, "", "line", ""},
    {Word::Rectangle, "", "rectangle", ""},
    {Word::Circle, "", "ellipse", ""},
    {Word::Undo, "", "undo", "Ctrl+Z"},
    {Word::Redo, "", "redo", "Ctrl+Y"},
    {Word::Copy, "", "copy", "Ctrl+C"},
    {Word::Paste, "", "paste", "Ctrl+V"},
    {Word::Clear, "", "clear", "Del; Ctrl+Del"},
    {Word::Import, "", "import", ""},
    {0, "", "left", ""},
    {0, "", "down", ""},
    {0, "", "up", ""},
    {0, "", "right", ""},
    {Word::New, "", nullptr, "Ctrl+N"},
    {Word::OpenFile, "", nullptr, "Ctrl+O"},
    {Word::Save, "", nullptr, "Ctrl+S"},
    {Word::SaveAs, "", nullptr, ""},
    {0, "Save as picture...", nullptr, ""},
    {Word::Quit, "", nullptr, ""},
};

constexpr int kPaletteColumns = 8;
constexpr QRgb kPalette[] = {0xFF000000, 0xFF808080, 0xFF800000, 0xFF808000, 0xFF008000, 0xFF008080,
                             0xFF000080, 0xFF800080, 0xFFFFFFFF, 0xFFC0C0C0, 0xFFFF0000, 0xFFFFFF00,
                             0xFF00FF00, 0xFF00FFFF, 0xFF0000FF, 0xFFFF00FF};
constexpr int kSwatchPitch = 13;
constexpr QSize kSwatchSize(11, 11);
// The palette's two rows end at 13 + 11 = 24, so this lies below them. The transparent swatch
// overlaps its lower right corner and, being created later, lies on top.
constexpr QRect kCustomSwatch(0, 32, 22, 22);
constexpr QRect kTransparentSwatch(10, 45, 22, 22);
constexpr QPoint kTransparencyLabel(37, 51);

constexpr int kToolColumns = 4;
constexpr QSize kToolButtonSize(23, 23);
constexpr QSize kToolIconSize(16, 16);
constexpr int kGroupWidth = 118;

// The dialog hides the last brackets. With a dot in them, Qt would replace whatever follows the last one in the name
// when the type changes.
constexpr char kExportFilter[] = "Bitmap Files (*.bmp) (*?bmp);;JPEG Files (*.jpg) (*?jpg);;"
                                 "Gif Files (*.gif) (*?gif);;PNG Files (*.png) (*?png)";
constexpr char kImportFilter[] =
    "All Picture Files (*.bmp *.wmf *.emf *.ico *.dib *.cur *.gif *.jpg);;Bitmaps (*.bmp *.dib);;"
    "Metafiles (*.wmf *.emf);;Icons (*.ico *.cur);;GIF (*.gif);;JPEG (*.jpg);;All Files (*)";

QGroupBox* makeGroup(const QString& title)
{
    auto* group = new QGroupBox(title);
    group->setMinimumWidth(kGroupWidth);
    return group;
}

} // namespace

CKORGoboEditorDlg::CKORGoboEditorDlg(const QString& folder, QWidget* parent)
    : QDialog(parent), canvas_(new CKORImageEditorPicture), swatches_(new QButtonGroup(this)), folder_(folder)
{
    setWindowTitle("Gobo Editor");
    createActions();

    auto* groups = new QVBoxLayout;
    groups->setSpacing(2);
    groups->addWidget(createToolBox(getWordText(Word::Tools), {Pencil, Fill, Undo, Redo, Picker, Line, Copy, Paste,
                                                               Rectangle, Ellipse, Clear, Import}));
    groups->addWidget(createToolBox(getWordText(Word::Move), {Left, Down, Up, Right}));
    groups->addWidget(createPalette());
    auto* layout = new QHBoxLayout(this);
    layout->setMenuBar(createMenuBar());
    layout->setContentsMargins(10, 6, 10, 10);
    layout->setSpacing(14);
    layout->addWidget(canvas_, 0, Qt::AlignBottom);
    layout->addLayout(groups);
    layout->setSizeConstraint(QLayout::SetFixedSize);

    connect(canvas_, &CKORImageEditorPicture::colorPicked, this, &CKORGoboEditorDlg::onColorPicked);
    connect(canvas_, &CKORImageEditorPicture::historyChanged, this, [this] {
        actions_[Undo]->setEnabled(canvas_->canUndo());
        actions_[Redo]->setEnabled(canvas_->canRedo());
    });
    // With no other widget to take it back, the menu bar would keep the focus after its first use, and swallow Escape.
    canvas_->setFocusPolicy(Qt::StrongFocus);
    canvas_->setFocus();
    // Emits historyChanged with both histories empty, which disables Undo and Redo at the start,
    // so it must come after the connection above.
    canvas_->open({});
    OnToolSelect(GoboTool::Pencil);
}

// A row's index is its Command, so a new command needs its row at the same place in the table. The
// assertion catches a missing row, but not two rows that have changed places.
void CKORGoboEditorDlg::createActions()
{
    static_assert(std::size(kCommands) == CommandCount);
    auto* tools = new QActionGroup(this);
    for (int i = 0; i < CommandCount; ++i) {
        const CommandRow& row = kCommands[i];
        auto* action = new QAction(row.word ? getWordText(row.word) : untranslatedText(row.text), this);
        if (row.picture) action->setIcon(editorIcon(QStringLiteral("gobo/") + row.picture));
        if (*row.keys) action->setShortcuts(QKeySequence::listFromString(row.keys));
        if (i <= Ellipse) tools->addAction(action)->setCheckable(true);
        connect(action, &QAction::triggered, this, [this, i] { run(Command(i)); });
        actions_[size_t(i)] = action;
    }
}

QMenuBar* CKORGoboEditorDlg::createMenuBar()
{
    auto* bar = new QMenuBar(this);
    QMenu* file = bar->addMenu(getWordText(Word::File));
    file->addActions(
        {actions_[New], actions_[Open], actions_[Import], actions_[Save], actions_[SaveAs], actions_[SavePicture]});
    file->addSeparator();
    file->addAction(actions_[Quit]);
    QMenu* edit = bar->addMenu(getWordText(Word::Edit));
    edit->addActions({actions_[Undo], actions_[Redo]});
    edit->addSeparator();
    edit->addActions({actions_[Copy], actions_[Paste], actions_[Clear]});
    return bar;
}

QGroupBox* CKORGoboEditorDlg::createToolBox(const QString& title, std::initializer_list<Command> commands)
{
    QGroupBox* group = makeGroup(title);
    auto* layout = new QGridLayout(group);
    layout->setContentsMargins(4, 3, 4, 3);
    layout->setSpacing(0);
    for (const Command command : commands) {
        auto* button = new QToolButton;
        button->setDefaultAction(actions_[command]);
        button->setFixedSize(kToolButtonSize);
        button->setIconSize(kToolIconSize);
        // A click on a button leaves the focus on the canvas, which needs it to receive Escape
        // during a stroke.
        button->setFocusPolicy(Qt::NoFocus);
        // count() is the number of buttons placed so far: the sixth button finds 5 and goes to row
        // 5 / 4 = 1, column 5 % 4 = 1.
        layout->addWidget(button, layout->count() / kToolColumns, layout->count() % kToolColumns);
    }
    return group;
}

QGroupBox* CKORGoboEditorDlg::createPalette()
{
    auto* field = new QWidget;
    const auto addSwatch = [this, field](QRgb color, const QRect& place) {
        auto* swatch = new CKORImageEditorPicker(color, place, field);
        swatches_->addButton(swatch);
        connect(swatch, &QAbstractButton::clicked, this, [this, swatch] { selectSwatch(swatch); });
        return swatch;
    };
    for (int i = 0; i < int(std::size(kPalette)); ++i)
        addSwatch(kPalette[i], {QPoint(i % kPaletteColumns, i / kPaletteColumns) * kSwatchPitch, kSwatchSize});
    // This only marks the swatch and doesn't tell the canvas, so the first palette entry must stay
    // the opaque black that the canvas starts with.
    swatches_->buttons().first()->setChecked(true);
    customSwatch_ = addSwatch(kPalette[0], kCustomSwatch);
    // addSwatch() has already connected selectSwatch(), and slots run in the order of connection:
    // a click first selects the swatch with its old colour, then opens the colour dialog.
    connect(customSwatch_, &QAbstractButton::clicked, this, &CKORGoboEditorDlg::OnCustomColourClick);
    addSwatch(kTransparentColor, kTransparentSwatch);
    auto* label = new QLabel(getWordText(Word::Transparency), field);
    label->adjustSize();
    label->move(kTransparencyLabel);
    field->setFixedSize(field->childrenRect().size());

    QGroupBox* group = makeGroup(getWordText(Word::Color));
    auto* layout = new QVBoxLayout(group);
    layout->setContentsMargins(7, 6, 7, 6);
    layout->addWidget(field);
    return group;
}

// The tools have no case of their own. Their numbers are the same in Command and GoboTool, so
// Ellipse, 5 in both, can be cast. A new command without a case would also reach the default and
// be taken for a tool.
void CKORGoboEditorDlg::run(Command command)
{
    switch (command) {
    case Undo:
        return canvas_->Undo();
    case Redo:
        return canvas_->Redo();
    case Copy:
        return canvas_->Copy();
    case Paste:
        return canvas_->Paste();
    case Clear:
        return canvas_->ClearPicture();
    case Import:
        return onImport();
    case Left:
        return canvas_->Shift({-1, 0});
    case Down:
        return canvas_->Shift({0, 1});
    case Up:
        return canvas_->Shift({0, -1});
    case Right:
        return canvas_->Shift({1, 0});
    case New:
        return OnGoboNew();
    case Open:
        return OnGoboOpen();
    case Save:
        OnGoboSave();
        return;
    case SaveAs:
        OnGoboSaveAs();
        return;
    case SavePicture:
        return OnGoboSavePicture();
    case Quit:
        return reject();
    default:
        return OnToolSelect(GoboTool(command));
    }
}

// The dialog has no default button that could take Enter, so it is turned into accept() here.
// Escape goes on to QDialog, which rejects; during a stroke the canvas uses it up before it gets
// this far.
void CKORGoboEditorDlg::keyPressEvent(QKeyEvent* event)
{
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        accept();
    else
        QDialog::keyPressEvent(event);
}

// Enter, Escape, Quit and the window's close button all end here, so this one question covers
// every way of closing.
void CKORGoboEditorDlg::done(int result)
{
    if (askSaveChanges()) QDialog::done(result);
}

// --- Tools and colours ---

void CKORGoboEditorDlg::OnToolSelect(GoboTool tool)
{
    // The picker is not remembered, so choosing Line and then Picker twice still returns to Line
    // after the pick.
    if (tool != GoboTool::Picker) drawingTool_ = tool;
    // setChecked() doesn't emit triggered, so this can't come back through run().
    actions_[size_t(tool)]->setChecked(true);
    canvas_->setTool(tool);
}

void CKORGoboEditorDlg::selectSwatch(CKORImageEditorPicker* swatch)
{
    swatch->setChecked(true);
    canvas_->setColor(swatch->color());
}

void CKORGoboEditorDlg::OnCustomColourClick()
{
    QColorDialog dialog(QColor(customSwatch_->color()), this);
    if (Dialogs::exec(dialog) == QDialog::Accepted) customSwatch_->setColor(dialog.selectedColor().rgb());
    // Needed after a cancel as well as after a choice: the canvas holds its own copy of the colour
    // and doesn't follow the swatch.
    selectSwatch(customSwatch_);
}

void CKORGoboEditorDlg::onColorPicked(QRgb color)
{
    customSwatch_->setColor(color);
    selectSwatch(customSwatch_);
    OnToolSelect(drawingTool_);
}

// --- Files ---

bool CKORGoboEditorDlg::askSaveChanges()
{
    if (!canvas_->isChanged()) return true;
    const auto answer = Dialogs::question(this, getWordText(Word::Warning), getWordText(Word::SaveChangesQuestion),
                                          QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, QMessageBox::Yes);
    // Yes counts only if the save succeeds. Cancelling the file dialog for an untitled picture
    // therefore also stops the New, Open or closing that asked.
    return answer == QMessageBox::No || (answer == QMessageBox::Yes && OnGoboSave());
}

void CKORGoboEditorDlg::OnGoboNew()
{
    if (!askSaveChanges()) return;
    canvas_->open({});
    // Otherwise the next Save would overwrite the file that was open before.
    path_.clear();
}

void CKORGoboEditorDlg::OnGoboOpen()
{
    if (!askSaveChanges()) return;
    const QString path = Dialogs::openFileName(this, {}, folder_, "Gobo Files (*.evg)");
    if (path.isEmpty()) return;
    const CAlphaBitmap picture = readGoboFile(path);
    // Checked before the canvas and path_ change, so a refused file leaves the current picture and
    // its history as they were.
    if (picture.isNull()) return refusePicture(this, path);
    canvas_->open(picture);
    path_ = path;
}

bool CKORGoboEditorDlg::OnGoboSave()
{
    return path_.isEmpty() ? OnGoboSaveAs() : saveTo(path_);
}

bool CKORGoboEditorDlg::OnGoboSaveAs()
{
    const QString chosen = Dialogs::saveFileName(this, {}, folder_, "Gobo Files (*.evg)", "evg");
    if (chosen.isEmpty()) return false;
    // The file dialog has asked only about the name that was typed.
    const QString path = goboPathFor(chosen);
    // goboPathFor() may have changed the name: the user agreed to star.evg, but Gstar.evg is
    // written, so that name needs a check of its own.
    return (path == chosen || Dialogs::mayReplace(this, getWordText(Word::Warning), path)) && saveTo(path);
}

bool CKORGoboEditorDlg::saveTo(const QString& path)
{
    const bool hasPicture = writeGoboFile(canvas_->picture(), path);
    // Set as soon as the gobo file is there, even if its icon then fails, because the folder has
    // changed. path_ and the canvas's saved state wait for both files, so after a failure the
    // picture still counts as unsaved and Save keeps its earlier target.
    savedOnce_ = savedOnce_ || hasPicture;
    if (!hasPicture || !writeGoboIcon(canvas_->picture(), path)) {
        reportNotWritten(path);
        return false;
    }
    path_ = path;
    canvas_->markSaved();
    return true;
}

void CKORGoboEditorDlg::OnGoboSavePicture()
{
    QFileDialog dialog(this, {}, {}, kExportFilter);
    // The handler below looks for the name box among the dialog's child widgets, which works only
    // with Qt's own dialog.
    dialog.setOptions(QFileDialog::DontUseNativeDialog | QFileDialog::HideNameFilterDetails);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    // Matches the first filter, since filterSelected comes only when the user chooses another.
    dialog.setDefaultSuffix("bmp");
    connect(&dialog, &QFileDialog::filterSelected, [&dialog](const QString& filter) {
        // The signal carries the filter as the list shows it, without the last brackets: "JPEG
        // Files (*.jpg)" gives "jpg)" after the last dot, and "jpg" once the bracket is cut off.
        dialog.setDefaultSuffix(filter.section('.', -1).chopped(1));
        auto* nameBox = dialog.findChild<QLineEdit*>("fileNameEdit");
        const QString name = nameBox->text();
        // Only a known picture ending is exchanged: photo.bmp becomes photo.jpg, while v1.2 stays
        // as typed and gets its ending after the dialog has closed.
        if (namesPictureFormat(name))
            nameBox->setText(name.chopped(QFileInfo(name).suffix().size()) + dialog.defaultSuffix());
    });
    QString path = Dialogs::chooseFile(dialog);
    if (path.isEmpty()) return;
    if (!namesPictureFormat(path)) {
        // Qt completes only names without a dot.
        path += '.' + dialog.defaultSuffix();
        if (!Dialogs::mayReplace(this, getWordText(Word::Warning), path)) return;
    }
    if (!exportPicture(canvas_->picture(), path)) reportNotWritten(path);
}

void CKORGoboEditorDlg::onImport()
{
    const QString path = Dialogs::openFileName(this, {}, {}, kImportFilter);
    if (path.isEmpty()) return;
    const CAlphaBitmap picture = importPicture(path);
    if (picture.isNull()) return refusePicture(this, path);
    // There is no question about saving, because the import is a step that Undo takes back. path_
    // stays too, so Save writes the imported picture to the gobo that is open.
    canvas_->replacePicture(picture);
}

void CKORGoboEditorDlg::reportNotWritten(const QString& path)
{
    // The callers know only that writing failed, so the picture itself decides which message fits.
    Dialogs::warning(this, getWordText(Word::Warning),
                     canvas_->picture().showsAnything()
                         ? QtTralex::tr("%1 could not be written.").arg(QFileInfo(path).fileName())
                         : QtTralex::tr("The picture is empty. Nothing was written."));
}

} // namespace zephora
