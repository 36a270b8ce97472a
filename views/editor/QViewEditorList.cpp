#include "views/editor/QViewEditorList.h"

#include <QHeaderView>
#include <QMouseEvent>

namespace {

// The two lists stand side by side.
constexpr int kHeaderHeight = 30;

} // namespace

QViewEditorList::QViewEditorList(QAbstractItemModel* model, SelectionMode mode, QWidget* parent) : QTreeView(parent)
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
    QItemSelection selection;
    for (const int row : rows)
        selection.select(model()->index(row, 0), model()->index(row, 0));
    selectionModel()->select(selection, QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    selectionModel()->setCurrentIndex(model()->index(rows.last(), 0), QItemSelectionModel::NoUpdate);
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

void QViewEditorList::mousePressEvent(QMouseEvent* event)
{
    if (!indexAt(event->pos()).isValid()) {
        // The order matters: the Editor replaces an empty selection with a new one.
        selectionModel()->clearCurrentIndex();
        selectionModel()->clearSelection();
    }
    QTreeView::mousePressEvent(event);
}

void QViewEditorList::mouseDoubleClickEvent(QMouseEvent* event)
{
    // An edit goes to all selected rows: with Ctrl, the first click may have taken this one out.
    const QModelIndex index = indexAt(event->pos());
    if (index.isValid()) {
        selectionModel()->setCurrentIndex(index, QItemSelectionModel::NoUpdate);
        selectionModel()->select(index, QItemSelectionModel::Select | QItemSelectionModel::Rows);
    }
    QTreeView::mouseDoubleClickEvent(event);
}

void QViewEditorList::closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint)
{
    commitData(editor);
    QTreeView::closeEditor(editor, hint);
}
