// The gobo editor: a small paint program in a modeless dialog. It saves gobos where the preset palette finds them. The
// main frame opens one at a time, and reads the gobos again when it has closed after saving.
#pragma once

#include "editor/goboeditor/CKORImageEditorPicture.h"

#include <QDialog>

#include <array>

class QButtonGroup;
class QGroupBox;
class QMenuBar;

namespace zephora {

class CKORImageEditorPicker;

class CKORGoboEditorDlg : public QDialog
{
    Q_OBJECT

public:
    // The file dialogs start in the folder.
    explicit CKORGoboEditorDlg(const QString& folder, QWidget* parent = nullptr);

    bool wasSavedOnce() const { return savedOnce_; }
    // False if the user cancels, or wants the picture saved and it isn't.
    bool askSaveChanges();
    // Stays open if the user wants the picture saved and it isn't.
    void done(int result) override;

protected:
    void keyPressEvent(QKeyEvent* event) override;

private:
    // The first six are the tools, in the order of GoboTool.
    enum Command {
        Pencil,
        Fill,
        Picker,
        Line,
        Rectangle,
        Ellipse,
        Undo,
        Redo,
        Copy,
        Paste,
        Clear,
        Import,
        Left,
        Down,
        Up,
        Right,
        New,
        Open,
        Save,
        SaveAs,
        SavePicture,
        Quit,
        CommandCount
    };

    void createActions();
    QMenuBar* createMenuBar();
    QGroupBox* createToolBox(const QString& title, std::initializer_list<Command> commands);
    QGroupBox* createPalette();
    void run(Command command);

    void OnToolSelect(GoboTool tool);
    void selectSwatch(CKORImageEditorPicker* swatch);
    void OnCustomColourClick();
    void onColorPicked(QRgb color);

    void OnGoboNew();
    void OnGoboOpen();
    bool OnGoboSave();
    bool OnGoboSaveAs();
    bool saveTo(const QString& path);
    void OnGoboSavePicture();
    void onImport();
    void reportNotWritten(const QString& path);

    CKORImageEditorPicture* const canvas_;
    QButtonGroup* const swatches_;
    CKORImageEditorPicker* customSwatch_ = nullptr;
    std::array<QAction*, CommandCount> actions_{};
    // The picker gives way to it after one click.
    GoboTool drawingTool_ = GoboTool::Pencil;
    const QString folder_;
    QString path_; // empty while untitled
    bool savedOnce_ = false;
};

} // namespace zephora
