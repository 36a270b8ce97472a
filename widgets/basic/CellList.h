// A list whose cells are edited in place. An open cell keeps all keys, and neither its closing nor a focus that comes
// back selects anything. GUI thread.
#pragma once

#include <QTreeView>

class CellList : public QTreeView
{
    Q_OBJECT

public:
    using QTreeView::QTreeView;

protected:
    void focusInEvent(QFocusEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

protected slots:
    void closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) override;
};
