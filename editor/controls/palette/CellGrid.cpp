/*
 * Lays preset entries out in rows and turns mouse gestures on them into pending presets in the
 * shared DragState or, in single-choice mode, into signals. The scroll bar counts rows, so its
 * value times the column count is the first index to paint and to test for hits. A press selects
 * and remembers a cell; the drag starts once the pointer has moved far enough or has left the
 * grid, and the release ends it. Plain cells go into the cached picture, while selected and
 * hovered ones are drawn again on top.
 */
#include "editor/controls/palette/CellGrid.h"

#include "editor/context/EditorContext.h"
#include "editor/controls/basic/Fonts.h"
#include "editor/controls/basic/Painting.h"
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/controls/presets/CChannelPresets.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPainter>
#include <QScrollBar>

#include <utility>

namespace zephora {
namespace {

constexpr int kSideMargin = 10;
constexpr int kTopMargin = 5;
constexpr int kScrollBarWidth = 16;
constexpr QMargins kHalo(3, 3, 3, 3);

} // namespace

void drawHighlight(QPainter& painter, const QRect& rect, bool pressed)
{
    fillVerticalGradient(painter, rect, pressed ? kPressedGradient : kHotGradient);
    drawFrame(painter, rect, kHighlightFrame);
}

void drawNeutralButton(QPainter& painter, const QRect& rect)
{
    fillVerticalGradient(painter, rect, {Qt::white, {230, 230, 230}});
    drawFrame(painter, rect, kNeutralFrame);
}

// The entries must not be empty, because the first one decides which cursor the drag shows.
void dragPresets(EditorContext& context, const QVector<CCurPreset>& entries)
{
    constexpr QSize kSize(CellGrid::kCellSize, CellGrid::kCellSize);
    DragState& drag = context.drag;
    drag.curPresets = entries;
    drag.dragPendingPresets = true;
    const CCurPreset& first = entries.first();
    // Tested before the family, so that a half colour shows both of its colours.
    if (first.kind == PresetFunction::HalfColor)
        drag.cursors.setDragTwoColorCursor(toQColor(first.color2), toQColor(first.color), kSize);
    else if (first.family == PresetFamily::Color)
        drag.cursors.setDragColorCursor(toQColor(first.color), kSize);
    else
        drag.cursors.setDragIconCursor(first.icon, kSize);
}

void appendPresets(EditorContext& context, const QVector<CCurPreset>& entries)
{
    context.drag.curPresets = entries;
    if (const ActiveView* const view = context.getActiveView())
        view->channelStrip()->presetEditor().appendPendingPresets();
}

CellGrid::CellGrid(EditorContext& context, PaletteMode mode, QWidget* parent)
    : DrawnControl(parent), context_(context), mode_(mode), scrollBar_(new QScrollBar(Qt::Vertical, this))
{
    // Scrolling brings other cells under the pointer, so the hovered index no longer holds.
    connect(scrollBar_, &QScrollBar::valueChanged, this, [this] {
        hot_ = -1;
        dropCachedPicture();
        emit touched();
    });
}

void CellGrid::setEntries(const QVector<CCurPreset>& entries, const QStringList& labels)
{
    entries_ = entries;
    labels_ = labels;
    // The old indices are dropped first, as they could lie beyond the end of a shorter list.
    hot_ = pressed_ = -1;
    clearSelection();
    scrollBar_->setValue(0);
    relayout();
}

void CellGrid::selectOnly(int index)
{
    if (index < 0 || index >= entries_.size()) return clearSelection();
    setSelection({index});
    const int row = index / columns_;
    // Scrolls no further than needed. With 4 whole rows, row 9 is visible for values from 6 to 9,
    // so 2 becomes 6, 12 becomes 9 and 7 stays.
    scrollBar_->setValue(qBound(row - scrollBar_->pageStep() + 1, scrollBar_->value(), row));
}

// The filter may be installed anew with each selection: Qt keeps an object only once in the list.
void CellGrid::setSelection(const QVector<int>& selection)
{
    selection_ = selection;
    // Ctrl may be released while any widget has the keyboard.
    if (mode_ == PaletteMode::DragSource && !selection_.isEmpty())
        qApp->installEventFilter(this);
    else
        qApp->removeEventFilter(this);
    update();
}

bool CellGrid::eventFilter(QObject*, QEvent* event)
{
    if (event->type() == QEvent::KeyRelease && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Control &&
        !context_.drag.dragPendingPresets)
        clearSelection();
    return false;
}

void CellGrid::resizeEvent(QResizeEvent*)
{
    relayout();
}

void CellGrid::relayout()
{
    // The scroll bar takes width, so the columns are counted again if the rows don't fit. A width
    // of 300 gives 9 columns and a height of 129 gives 4 rows; 40 entries need 5, so the bar
    // appears, 284 remain and the columns become 8. The last call of rowsIn leaves the columns_
    // and firstLeft_ that count.
    const int wholeRows = qMax(1, (height() - kTopMargin) / kPitch);
    const auto rowsIn = [this](int freeWidth) {
        columns_ = qMax(1, (freeWidth - 2 * kSideMargin) / kPitch);
        // Centres the cells without the gap after the last column: 8 columns in 284 start at 20.
        firstLeft_ = (freeWidth - columns_ * kPitch + kPitch - kCellSize) / 2;
        return (entries_.size() + columns_ - 1) / columns_;
    };
    const bool scrolls = rowsIn(width()) > wholeRows;
    scrollBar_->setRange(0, scrolls ? rowsIn(width() - kScrollBarWidth) - wholeRows : 0);
    scrollBar_->setPageStep(wholeRows);
    scrollBar_->setGeometry(width() - kScrollBarWidth, 0, kScrollBarWidth, height());
    scrollBar_->setVisible(scrolls);
    dropCachedPicture();
}

QRect CellGrid::cellRect(int index) const
{
    return {firstLeft_ + index % columns_ * kPitch, kTopMargin + (index / columns_ - scrollBar_->value()) * kPitch,
            kCellSize, kCellSize};
}

int CellGrid::cellAt(const QPoint& point) const
{
    for (int index = scrollBar_->value() * columns_; index < entries_.size(); ++index) {
        const QRect cell = cellRect(index);
        // Later cells are never higher up, so the search can end at the first one that is cut off.
        if (bottomEdge(cell) > height()) break;
        if (cell.contains(point)) return index;
    }
    return -1;
}

QString CellGrid::toolTipAt(const QPoint& point) const
{
    // For -1, value() returns a default entry instead of reading outside the list.
    return entries_.value(cellAt(point)).name;
}

void CellGrid::drawCell(QPainter& painter, int index, const QRect& rect) const
{
    const CCurPreset& entry = entries_[index];
    if (entry.family != PresetFamily::Color)
        return drawPicture(painter, rect, entry.icon.isNull() ? Catalogues::iconNotFound() : entry.icon);
    const QColor color = toQColor(entry.color);
    painter.fillRect(rect, color);
    drawFrame(painter, rect, QColor(0, 0, 0, 40));
    painter.setFont(cellFont(12));
    // Dark colours get white text: pure red has a grey value of 87, pure green one of 127 and so
    // black text.
    drawTextLine(painter, rect, labels_.value(index), qGray(color.rgb()) < 110 ? Qt::white : Qt::black);
}

void CellGrid::paintCached(QPainter& painter)
{
    for (int index = scrollBar_->value() * columns_; index < entries_.size() && cellRect(index).top() < height();
         ++index)
        drawCell(painter, index, cellRect(index));
}

void CellGrid::paintLive(QPainter& painter)
{
    for (const int index : qAsConst(selection_)) {
        drawHighlight(painter, cellRect(index) + kHalo, true);
        drawCell(painter, index, cellRect(index));
    }
    const DragState& drag = context_.drag;
    // A selected cell already has its highlight, and during a drag the cells are no targets.
    if (hot_ < 0 || selection_.contains(hot_) || drag.dragPendingPresets || drag.dragChannelType) return;
    const QRect lifted = cellRect(hot_).translated(-1, -1);
    drawHighlight(painter, lifted + kHalo, false);
    drawCell(painter, hot_, lifted);
}

void CellGrid::setHot(int index)
{
    if (std::exchange(hot_, index) != index) update();
}

QVector<CCurPreset> CellGrid::selectedEntries() const
{
    QVector<CCurPreset> selected;
    for (const int index : selection_)
        selected += entries_[index];
    return selected;
}

// Taking pressed_ lets each press start one drag at most. The check of the selection keeps an
// empty list from dragPresets().
void CellGrid::beginDrag()
{
    if (std::exchange(pressed_, -1) >= 0 && !selection_.isEmpty()) dragPresets(context_, selectedEntries());
}

void CellGrid::onMousePress(const MouseInput& mouse)
{
    setHot(cellAt(mouse.point));
    if (mouse.isRight() && hot_ >= 0) emit rightClicked(hot_, mouse.point);
    // If this returns true, the press does nothing more, not even select.
    if (!mouse.isLeft() || context_.commitPendingEdits()) return;
    emit touched();
    if (hot_ < 0) return;
    if (mode_ == PaletteMode::SingleChoice) {
        setSelection({hot_});
        emit chosen(hot_);
        return;
    }
    pressed_ = hot_;
    pressPoint_ = mouse.point;
    // Not at once: the press may be the start of a drag.
    deselectOnRelease_ = selection_.contains(hot_);
    // With 2 and 5 selected, a press on 7 gives 2, 5, 7 with Ctrl and only 7 without. A press on a
    // selected cell keeps them all, so that they can be dragged together.
    if (!deselectOnRelease_) setSelection((mouse.ctrlHeld() ? selection_ : QVector<int>()) << hot_);
}

void CellGrid::onDoubleClick(const MouseInput& mouse)
{
    onMousePress(mouse);
    if (!mouse.isLeft() || hot_ < 0) return;
    if (mode_ == PaletteMode::SingleChoice) return emit confirmed();
    // Still -1 if onMousePress() gave up early. Taking it here also means that the release after a
    // double click with Ctrl deselects nothing.
    if (std::exchange(pressed_, -1) < 0) return;
    const QVector<CCurPreset> selected = selectedEntries();
    // A message box may take the release.
    if (!mouse.ctrlHeld()) clearSelection();
    appendPresets(context_, selected);
}

void CellGrid::onMouseMove(const MouseInput& mouse)
{
    if (isDragDistance(pressPoint_, mouse.point)) beginDrag();
    setHot(cellAt(mouse.point));
}

void CellGrid::onMouseRelease(const MouseInput& mouse)
{
    if (!mouse.isLeft() || mode_ == PaletteMode::SingleChoice) return;
    // Once a drag has begun this is -1, so with Ctrl the dragged cells all stay selected. Only a
    // plain click on a selected cell removes it.
    const int clicked = std::exchange(pressed_, -1);
    context_.endDrag(DragSource::PresetPalette, mouse.point);
    QVector<int> kept = mouse.ctrlHeld() ? selection_ : QVector<int>();
    if (deselectOnRelease_) kept.removeAll(clicked);
    setSelection(kept);
}

// A quick hand is outside before the first move is reported.
void CellGrid::onMouseLeave()
{
    beginDrag();
    setHot(-1);
}

bool CellGrid::onWheel(int notches)
{
    scrollBar_->setValue(scrollBar_->value() - notches);
    // The pointer may rest while the cells move under it, so no move would report the new cell.
    setHot(cellAt(mapFromGlobal(QCursor::pos())));
    return true;
}

} // namespace zephora
