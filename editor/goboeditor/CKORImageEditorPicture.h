// The canvas of the gobo editor: shows the picture at twice its size, applies the tools to it, and keeps the undo and
// redo histories. One press, drag and release is one step. Owned by the dialog, which sets the tool and the colour.
#pragma once

#include "editor/goboeditor/CAlphaBitmap.h"

#include <QWidget>

#include <optional>

namespace zephora {

enum class GoboTool { Pencil, Fill, Picker, Line, Rectangle, Ellipse };

class CKORImageEditorPicture : public QWidget
{
    Q_OBJECT

public:
    explicit CKORImageEditorPicture(QWidget* parent = nullptr);

    void setTool(GoboTool tool);
    void setColor(QRgb color) { color_ = color; }

    const CAlphaBitmap& picture() const { return current_; }
    // Begins anew with a picture that needn't be saved.
    void open(const CAlphaBitmap& picture);
    // One step that can be undone.
    void replacePicture(const CAlphaBitmap& picture);
    void ClearPicture() { change({}); }
    void Shift(const QPoint& offset);
    void Copy() const;
    void Paste();

    bool canUndo() const { return !undo_.isEmpty(); }
    bool canRedo() const { return !redo_.isEmpty(); }
    void Undo() { travel(undo_, redo_); }
    void Redo() { travel(redo_, undo_); }

    // Whether something is drawn, or was before it was cleared, that wasn't saved.
    bool isChanged() const;
    void markSaved();

signals:
    void historyChanged();
    void colorPicked(QRgb color);

protected:
    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    struct Stroke
    {
        QPoint press;
        std::optional<QPoint> last;
        QRgb pencilColor;
    };

    // A step that adds nothing to the drawing.
    void change(const CAlphaBitmap& picture);
    void BeginChange();
    void Commit();
    void continueStroke(const QPoint& point);
    void endStroke();
    void travel(QVector<CAlphaBitmap>& from, QVector<CAlphaBitmap>& to);

    GoboTool tool_ = GoboTool::Pencil;
    QRgb color_ = qRgb(0, 0, 0);
    CAlphaBitmap current_;
    CAlphaBitmap previous_; // during a change
    QVector<CAlphaBitmap> undo_;
    QVector<CAlphaBitmap> redo_;
    std::optional<Stroke> stroke_;
    CAlphaBitmap saved_;
    bool isDrawnOn_ = false; // since it was saved
};

} // namespace zephora
