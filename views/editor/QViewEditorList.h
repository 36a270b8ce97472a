// A list of whole rows whose cells are edited in place: scenes and steps in the Editor. However an editor is closed, by
// Escape too, its entry is taken. GUI thread.
#pragma once

#include "widgets/basic/CellList.h"

class QViewEditorList : public CellList
{
    Q_OBJECT

public:
    explicit QViewEditorList(QAbstractItemModel* model, SelectionMode mode, QWidget* parent = nullptr);

    // -1 when there is none.
    int currentRow() const;
    // In the order in which they were selected; column 0.
    QModelIndexList selectedRows() const;
    // The rows become the only ones selected, the last of them the current one.
    void selectRows(const QList<int>& rows);
    void selectRow(int row) { selectRows({row}); }
    void clearRows();
    // Takes the entry of an editor that is still open.
    void finishEditing();

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;

protected slots:
    void currentChanged(const QModelIndex& current, const QModelIndex& previous) override;
    void closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) override;

private:
    bool showsSelectedRow() const;

    int column_ = 0; // of the current cell. F2 opens it again after an edit, which fills the list anew.
    QPersistentModelIndex pressedCell_; // invalid once the list is filled anew
    // What was selected when a selected row was pressed, in ascending order.
    QList<int> rowsAtPress_;
};
