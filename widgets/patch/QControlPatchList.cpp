/*
 * Sets up a tree view on a model of one universe. The delegate gives the rows a fixed size,
 * editors as large as their cell and a selection mark across the row; a table gives the columns
 * their widths. Model and delegate are children of the view and go with it. A change of universe
 * first writes back an open editor and then lets the model build its rows anew.
 */
#include "widgets/patch/QControlPatchList.h"

#include "widgets/patch/QFixtureTreeModel.h"

#include <QHeaderView>
#include <QStyledItemDelegate>

namespace {

// All rows are alike, so the view needn't measure the hundreds of them.
class myItemDelegate : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QSize sizeHint(const QStyleOptionViewItem&, const QModelIndex&) const override { return {20, 20}; }

    void updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option, const QModelIndex&) const override
    {
        // The whole cell: text of its own width would leave no room to type.
        editor->setGeometry(option.rect);
    }

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override
    {
        QStyledItemDelegate::initStyleOption(option, index);
        // A selected row is marked from end to end, also where its cells cannot be chosen.
        const auto* view = qobject_cast<const QAbstractItemView*>(option->widget);
        // Column 0 stands for the whole row: the address is selectable in each kind of row, while
        // a cell without ItemIsSelectable never gets into the selection itself.
        if (view && view->selectionModel()->isSelected(index.sibling(index.row(), 0)))
            option->state |= QStyle::State_Selected;
    }
};

struct Section
{
    int width;
    QHeaderView::ResizeMode mode;
};
constexpr Section kFlag{30, QHeaderView::Fixed};
// One entry a column, in the order of QFixtureTreeModel::Column. A column added there without an
// entry here would get width 0.
constexpr Section kSections[QFixtureTreeModel::ColumnCount] = {{100, QHeaderView::Fixed},
                                                               {250, QHeaderView::Interactive},
                                                               {250, QHeaderView::Interactive},
                                                               {60, QHeaderView::Interactive},
                                                               kFlag,
                                                               kFlag,
                                                               kFlag,
                                                               kFlag,
                                                               kFlag};

} // namespace

QControlPatchList::QControlPatchList(QWidget* parent) : CellList(parent), fixtures_(new QFixtureTreeModel(this))
{
    setAnimated(true);
    setAlternatingRowColors(true);
    setSelectionBehavior(QAbstractItemView::SelectRows);
    setSelectionMode(QAbstractItemView::ExtendedSelection);
    setUniformRowHeights(true);
    setItemDelegate(new myItemDelegate(this));
    // The header has no sections before it has a model, so the widths below can only be set after
    // this.
    setModel(fixtures_);
    header()->setStretchLastSection(false);
    for (int column = 0; column < QFixtureTreeModel::ColumnCount; ++column) {
        header()->setSectionResizeMode(column, kSections[column].mode);
        header()->resizeSection(column, kSections[column].width);
    }
}

void QControlPatchList::setUniverse(int index)
{
    // This must come before the load, which deletes the row the editor writes to.
    finishEditing();
    fixtures_->loadUniverse(index);
}

void QControlPatchList::finishEditing()
{
    // indexWidget also finds an editor that the delegate has opened. It gives null when nothing is
    // current or being edited.
    QWidget* editor = indexWidget(currentIndex());
    if (!editor) return;
    // Closing alone would drop the entry. The commit ends in the model's setData, so dataChanged
    // comes before this method returns, provided that the entry differs.
    commitData(editor);
    closeEditor(editor, QAbstractItemDelegate::NoHint);
}
