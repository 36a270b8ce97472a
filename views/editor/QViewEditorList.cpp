#include "views/editor/QViewEditorList.h"

#include <QHeaderView>
#include <QMouseEvent>

namespace {

// The two lists stand side by side.
constexpr int kHeaderHeight = 30;

} // namespace

QViewEditorList::QViewEditorList(QAbstractItemModel* model, SelectionMode mode, QWidget* parent) : CellList(parent)
{
    setModel(model);
    setSelectionMode(mode);
    setSelectionBehavior(SelectRows);
    setAlternatingRowColors(true);
    setRootIsDecorated(false);
    header()->setStretchLastSection(true);
    header()->setFixedHeight(kHeaderHeight);
}

int QViewEditorList::currentRow() const
{
    return selectionModel()->currentIndex().row();
}

QModelIndexList QViewEditorList::selectedRows() const
{
    return selectionModel()->selectedRows();
}

void QViewEditorList::selectRows(const QList<int>& rows)
{
    // Qt compares each range with every other one.
    QItemSelection selection;
    for (int first = 0, next = 0; first < rows.size(); first = next) {
        next = first + 1;
        while (next < rows.size() && rows[next] == rows[next - 1] + 1)
            ++next;
        selection.select(model()->index(rows[first], 0), model()->index(rows[next - 1], 0));
    }
    selectionModel()->select(selection, QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    // Where one of them is in sight, the list stays: it may be filled anew between the clicks of a double-click.
    const bool scrolls = hasAutoScroll();
    setAutoScroll(scrolls && !showsSelectedRow());
    selectionModel()->setCurrentIndex(model()->index(rows.last(), column_), QItemSelectionModel::NoUpdate);
    setAutoScroll(scrolls);
}

bool QViewEditorList::showsSelectedRow() const
{
    for (QModelIndex row = indexAt({}); row.isValid(); row = indexBelow(row)) {
        if (visualRect(row).bottom() >= viewport()->height()) return false;
        if (selectionModel()->isSelected(row)) return true;
    }
    return false;
}

void QViewEditorList::clearRows()
{
    model()->removeRows(0, model()->rowCount());
}

void QViewEditorList::finishEditing()
{
    // Editing ends when another cell becomes the current one, so only the current cell can have an editor.
    if (QWidget* editor = indexWidget(currentIndex())) closeEditor(editor, QAbstractItemDelegate::NoHint);
}

void QViewEditorList::currentChanged(const QModelIndex& current, const QModelIndex& previous)
{
    if (current.isValid()) column_ = current.column();
    CellList::currentChanged(current, previous);
}

void QViewEditorList::mousePressEvent(QMouseEvent* event)
{
    const QModelIndex index = indexAt(event->pos());
    pressedCell_ = index;
    rowsAtPress_.clear();
    if (event->modifiers() == Qt::NoModifier && selectionModel()->isSelected(index))
        for (const QModelIndex& row : selectedRows())
            rowsAtPress_.append(row.row());
    if (!index.isValid()) {
        // The order matters: the Editor replaces an empty selection with a new one.
        selectionModel()->clearCurrentIndex();
        selectionModel()->clearSelection();
    }
    QTreeView::mousePressEvent(event);
}

void QViewEditorList::mouseDoubleClickEvent(QMouseEvent* event)
{
    // An edit goes to all selected rows. The first click has left only this one of them or, with Ctrl, taken it out.
    const QModelIndex index = indexAt(event->pos());
    const QList<int> rows = rowsAtPress_;
    // The cell stays under the pointer.
    setAutoScroll(false);
    if (index.isValid()) {
        // If the first click ended an edit, the lists were filled anew, and Qt takes the second one for the first.
        if (!pressedCell_.isValid()) QTreeView::mouseDoubleClickEvent(event);
        if (!rows.isEmpty() && rows.last() < model()->rowCount()) selectRows(rows);
        selectionModel()->setCurrentIndex(index, QItemSelectionModel::NoUpdate);
        selectionModel()->select(index, QItemSelectionModel::Select | QItemSelectionModel::Rows);
    }
    QTreeView::mouseDoubleClickEvent(event);
    setAutoScroll(true);
}

void QViewEditorList::closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint)
{
    commitData(editor);
    CellList::closeEditor(editor, hint);
}
