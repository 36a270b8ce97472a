// A scrolling grid of square cells that are selected, dragged or double-clicked: the preset icons of a family, or the
// colour filters of a manufacturer.
#pragma once

#include "editor/context/CPresetParam.h"
#include "editor/controls/basic/DrawnControl.h"

class QScrollBar;

namespace zephora {

class EditorContext;

// A palette in a view hands presets to a channel. One in a dialog only holds a single choice.
enum class PaletteMode { DragSource, SingleChoice };

// The ground and frame of a cell or a button that is under the pointer, pressed or selected.
void drawHighlight(QPainter& painter, const QRect& rect, bool pressed);
void drawNeutralButton(QPainter& painter, const QRect& rect);

// Makes the entries the pending presets. The first starts a drag with them; the second appends them to the channel
// whose presets are open.
void dragPresets(EditorContext& context, const QVector<CCurPreset>& entries);
void appendPresets(EditorContext& context, const QVector<CCurPreset>& entries);

class CellGrid : public DrawnControl
{
    Q_OBJECT

public:
    static constexpr int kCellSize = 26;
    static constexpr int kPitch = 31;

    CellGrid(EditorContext& context, PaletteMode mode, QWidget* parent);

    // Replaces the cells, selects none and scrolls to the top. A colour entry is drawn as a square with its label.
    void setEntries(const QVector<CCurPreset>& entries, const QStringList& labels = {});
    const QVector<CCurPreset>& entries() const { return entries_; }

    // In the order in which they were selected. Of a drag source, they stay selected only while Ctrl is held.
    const QVector<int>& selection() const { return selection_; }
    // Also scrolls the cell into view.
    void selectOnly(int index);
    void clearSelection() { setSelection({}); }

    // Where a cell is now, after scrolling.
    QRect cellRect(int index) const;
    // -1 between the cells, and for one that is partly hidden.
    int cellAt(const QPoint& point) const;
    QString toolTipAt(const QPoint& point) const override;

signals:
    // In single-choice mode.
    void chosen(int index);
    void confirmed();

    void rightClicked(int index, const QPoint& point);
    // A left press, or scrolling.
    void touched();

protected:
    void paintCached(QPainter& painter) override;
    void paintLive(QPainter& painter) override;
    void resizeEvent(QResizeEvent* event) override;
    void onMousePress(const MouseInput& mouse) override;
    void onDoubleClick(const MouseInput& mouse) override;
    void onMouseMove(const MouseInput& mouse) override;
    void onMouseRelease(const MouseInput& mouse) override;
    void onMouseLeave() override;
    void onGestureEnd() override { pressed_ = -1; }
    bool onWheel(int notches) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void relayout();
    void drawCell(QPainter& painter, int index, const QRect& rect) const;
    void setHot(int index);
    void setSelection(const QVector<int>& selection);
    QVector<CCurPreset> selectedEntries() const;
    void beginDrag();

    EditorContext& context_;
    const PaletteMode mode_;
    QScrollBar* const scrollBar_; // counts rows
    QVector<CCurPreset> entries_;
    QStringList labels_;
    int columns_ = 1;
    int firstLeft_ = 0;
    QVector<int> selection_;
    int hot_ = -1;
    int pressed_ = -1; // until the release or the start of a drag
    bool deselectOnRelease_ = false;
    QPoint pressPoint_;
};

} // namespace zephora
