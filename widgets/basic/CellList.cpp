#include "widgets/basic/CellList.h"

void CellList::focusInEvent(QFocusEvent* event)
{
    // Qt makes the first row current, unless it was told that there shall be none.
    if (!currentIndex().isValid()) setCurrentIndex({});
    QTreeView::focusInEvent(event);
}

void CellList::keyPressEvent(QKeyEvent* event)
{
    // What an open cell has no use for comes here: it would choose another row.
    if (state() != EditingState || hasFocus()) QTreeView::keyPressEvent(event);
}

void CellList::closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint)
{
    // Tab would open the next cell.
    QTreeView::closeEditor(editor, QAbstractItemDelegate::NoHint);
}
