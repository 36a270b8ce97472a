/*
 * Keeps the check marks of a model's tree consistent, with the mark of the root in header section
 * 0. A changed mark is handed down to the children by propagateDown() and summed up into the
 * parents by updateUp(); a changed header is handed down from the root. Both write to the model,
 * whose signals come back here, so `propagating_` is set meanwhile and the handlers ignore them.
 * With forced checkability, items that have no mark are given the default one when the model is
 * set or rows or columns are inserted.
 */
#include "widgets/basic/QControlCheckableModelHelper.h"

#include <QScopedValueRollback>
#include <QSignalBlocker>
#include <QStandardItemModel>

QControlCheckableModelHelper::QControlCheckableModelHelper(Qt::Orientation orientation, QObject* parent)
    : QObject(parent), orientation_(orientation)
{
}

void QControlCheckableModelHelper::setModel(QAbstractItemModel* model)
{
    if (model_) disconnect(model_, nullptr, this, nullptr);
    model_ = model;
    if (!model_) return;

    connect(model_, &QAbstractItemModel::headerDataChanged, this, &QControlCheckableModelHelper::onHeaderDataChanged);
    // With a depth of 0 a changed item concerns neither its children nor its parents.
    if (propagateDepth_ != 0)
        connect(model_, &QAbstractItemModel::dataChanged, this, &QControlCheckableModelHelper::onDataChanged);
    connect(model_, &QAbstractItemModel::columnsInserted, this, &QControlCheckableModelHelper::onColumnsInserted);
    connect(model_, &QAbstractItemModel::rowsInserted, this, &QControlCheckableModelHelper::onRowsInserted);

    if (forceCheckability_) {
        // Marks have to exist before the header is summed up below: updateUp() leaves an index
        // without a mark alone, and skips such children.
        makeTreeCheckable({});
        makeCheckable(root_);
    }
    updateHeadersFromItems();
}

void QControlCheckableModelHelper::setRootIndex(const QModelIndex& index)
{
    root_ = index;
    if (propagateDepth_ != 0 && model_) updateHeadersFromItems();
}

void QControlCheckableModelHelper::setForceCheckability(bool force)
{
    if (forceCheckability_ == force) return;
    forceCheckability_ = force;
    // This hands down the root's mark, if it has a clear one. It doesn't give default marks to the
    // items; setModel() does, so to have them the flag is set before the model.
    if (model_) propagateDown(root_);
}

void QControlCheckableModelHelper::setPropagateDepth(int depth)
{
    if (propagateDepth_ == depth) return;
    propagateDepth_ = depth;
    if (!model_) return;
    if (depth == 0) {
        disconnect(model_, &QAbstractItemModel::dataChanged, this, &QControlCheckableModelHelper::onDataChanged);
        return;
    }
    // The connection is there already when one depth other than 0 replaces another; a second one
    // would handle every change twice.
    connect(model_, &QAbstractItemModel::dataChanged, this, &QControlCheckableModelHelper::onDataChanged,
            Qt::UniqueConnection);
    updateHeadersFromItems();
}

Qt::CheckState QControlCheckableModelHelper::checkState(const QModelIndex& index) const
{
    if (!model_) {
        qWarning("QControlCheckableModelHelper::checkState : Model has not been set");
        return defaultCheckState_;
    }
    // An index without a mark reads as 0, which is Qt::Unchecked. The overload with a `state`
    // argument tells the two apart.
    return static_cast<Qt::CheckState>(index.data(Qt::CheckStateRole).toInt());
}

Qt::CheckState QControlCheckableModelHelper::headerCheckState(int section) const
{
    if (!model_) {
        qWarning("QControlCheckableModelHelper::headerCheckState : Model has not been set");
        return defaultCheckState_;
    }
    return static_cast<Qt::CheckState>(model_->headerData(section, orientation_, Qt::CheckStateRole).toInt());
}

bool QControlCheckableModelHelper::checkState(const QModelIndex& index, Qt::CheckState& state) const
{
    // Returns false and leaves `state` as it was when there is no mark.
    if (!isCheckable(index)) return false;
    state = model_ ? checkState(index) : defaultCheckState_;
    return true;
}

bool QControlCheckableModelHelper::headerCheckState(int section, Qt::CheckState& state) const
{
    if (!isHeaderCheckable(section)) return false;
    state = model_ ? headerCheckState(section) : defaultCheckState_;
    return true;
}

bool QControlCheckableModelHelper::isCheckable(const QModelIndex& index) const
{
    if (!model_) {
        qWarning("QControlCheckableModelHelper::isCheckable : Model has not been set");
        return forceCheckability_ && index.column() == 0;
    }
    // What counts is that a mark is stored, not whether the item's flags let the user change it.
    return index.data(Qt::CheckStateRole).isValid();
}

bool QControlCheckableModelHelper::isHeaderCheckable(int section) const
{
    if (!model_) {
        qWarning("QControlCheckableModelHelper::isHeaderCheckable : Model has not been set");
        return forceCheckability_ && section == 0;
    }
    return model_->headerData(section, orientation_, Qt::CheckStateRole).isValid();
}

void QControlCheckableModelHelper::setCheckState(const QModelIndex& index, Qt::CheckState state)
{
    if (!model_) {
        qWarning("Model has not been set.");
        return;
    }
    model_->setData(index, state, Qt::CheckStateRole);
}

void QControlCheckableModelHelper::setHeaderCheckState(int section, Qt::CheckState state)
{
    if (!model_) {
        qWarning("Model has not been set.");
        return;
    }
    model_->setHeaderData(section, orientation_, state, Qt::CheckStateRole);
}

void QControlCheckableModelHelper::toggleCheckState(const QModelIndex& index)
{
    Qt::CheckState state;
    // A partially checked item becomes checked, and an item without a mark stays without one.
    if (checkState(index, state)) setCheckState(index, state == Qt::Checked ? Qt::Unchecked : Qt::Checked);
}

void QControlCheckableModelHelper::toggleHeaderCheckState(int section)
{
    Qt::CheckState state;
    if (headerCheckState(section, state))
        setHeaderCheckState(section, state == Qt::Checked ? Qt::Unchecked : Qt::Checked);
}

void QControlCheckableModelHelper::onHeaderDataChanged(Qt::Orientation orientation, int, int)
{
    // The section isn't looked at: whichever changed, the mark in section 0 is handed down.
    if (orientation != orientation_ || propagating_) return;
    const QScopedValueRollback<bool> guard(propagating_, true);
    propagateDown(root_);
}

void QControlCheckableModelHelper::onDataChanged(const QModelIndex& topLeft, const QModelIndex&)
{
    Qt::CheckState state;
    // Of a changed range only the first index is looked at. The sum for its parent reads the other
    // children too, so their new marks count there.
    if (propagating_ || !read(topLeft, state)) return;
    const QScopedValueRollback<bool> guard(propagating_, true);
    propagateDown(topLeft);
    updateUp(topLeft.parent());
}

void QControlCheckableModelHelper::updateHeadersFromItems()
{
    // The header is only a result here. Unguarded, writing it would hand it down to the items it
    // was summed up from.
    const QScopedValueRollback<bool> guard(propagating_, true);
    updateUp(root_);
}

void QControlCheckableModelHelper::onColumnsInserted(const QModelIndex& parent, int first, int last)
{
    onInserted(parent, first, last, Qt::Vertical);
}

void QControlCheckableModelHelper::onRowsInserted(const QModelIndex& parent, int first, int last)
{
    onInserted(parent, first, last, Qt::Horizontal);
}

// `dimension` is the orientation whose children were inserted: rows for horizontal, columns for vertical.
void QControlCheckableModelHelper::onInserted(const QModelIndex& parent, int first, int last, Qt::Orientation dimension)
{
    if (dimension != orientation_) {
        // For a horizontal header the marks are in column 0, so a column inserted further right
        // changes none of them.
        if (first == 0) updateHeadersFromItems();
        return;
    }
    const auto child = [&](int i) {
        return orientation_ == Qt::Horizontal ? model_->index(i, 0, parent) : model_->index(0, i, parent);
    };
    if (forceCheckability_) {
        // A model that was empty may not have had a header to hold the root's mark.
        makeCheckable(root_);
        {
            // Each mark would make every listener look at all items.
            const QSignalBlocker blocker(model_);
            for (int i = first; i <= last; ++i)
                makeCheckable(child(i));
        }
        // The signal is for views and other listeners. The new marks are defaults, so they mustn't
        // be handled as changes here.
        const QScopedValueRollback<bool> guard(propagating_, true);
        emit model_->dataChanged(child(first), child(last));
    }
    // Now the new children count in the parent's sum: a checked parent with checked children
    // becomes partially checked when an unchecked one joins them. During a propagation, as when
    // fetchMore() inserts rows, this does nothing.
    onDataChanged(child(first), child(first));
}

// The root's check mark is in the header; all others are in their items.
bool QControlCheckableModelHelper::read(const QModelIndex& index, Qt::CheckState& state) const
{
    const QVariant value =
        index == root_ ? model_->headerData(0, orientation_, Qt::CheckStateRole) : index.data(Qt::CheckStateRole);
    if (value.isValid()) state = static_cast<Qt::CheckState>(value.toInt());
    return value.isValid();
}

void QControlCheckableModelHelper::write(const QModelIndex& index, Qt::CheckState state)
{
    if (index == root_)
        setHeaderCheckState(0, state);
    else
        setCheckState(index, state);
}

void QControlCheckableModelHelper::makeCheckable(const QModelIndex& index)
{
    Qt::CheckState state;
    // A mark that is there is kept, whatever its state.
    if (read(index, state)) return;
    // A new mark isn't the user's: it must not be handed down over marks that are there.
    const QScopedValueRollback<bool> guard(propagating_, true);
    write(index, defaultCheckState_);
    // In a standard item model a stored mark alone doesn't let the user change it; the item's
    // checkable flag does. The header may have no item.
    if (auto* model = qobject_cast<QStandardItemModel*>(model_.data())) {
        QStandardItem* header =
            orientation_ == Qt::Horizontal ? model->horizontalHeaderItem(0) : model->verticalHeaderItem(0);
        if (QStandardItem* item = index == root_ ? header : model->itemFromIndex(index)) item->setCheckable(true);
    }
}

void QControlCheckableModelHelper::makeTreeCheckable(const QModelIndex& parent)
{
    forEachChild(parent, [this](const QModelIndex& child) {
        makeCheckable(child);
        makeTreeCheckable(child);
        return true;
    });
}

// Calls visit(child) until it returns false.
template <class Visit>
void QControlCheckableModelHelper::forEachChild(const QModelIndex& index, Visit visit) const
{
    // Children lie along one line: with a horizontal header and 3 rows they are (0, 0), (1, 0) and
    // (2, 0), with a vertical one the columns of row 0.
    const int rows = orientation_ == Qt::Horizontal ? model_->rowCount(index) : 1;
    const int columns = orientation_ == Qt::Vertical ? model_->columnCount(index) : 1;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            if (!visit(model_->index(row, column, index))) return;
}

int QControlCheckableModelHelper::depth(const QModelIndex& index) const
{
    // The root has -1, its children 0 and their children 1. An index outside the root is counted
    // from the top of the model.
    return index.isValid() && index != root_ ? 1 + depth(index.parent()) : -1;
}

void QControlCheckableModelHelper::propagateDown(const QModelIndex& index)
{
    // A depth of -1 has no limit. With 1, the root hands its mark to its children and these to
    // theirs, which have depth 1 and stop.
    if (propagateDepth_ == 0 || (propagateDepth_ != -1 && depth(index) >= propagateDepth_)) return;
    Qt::CheckState state;
    // Partially checked stands for children that differ; handed down, it would wipe out their
    // marks.
    if (!read(index, state) || state == Qt::PartiallyChecked) return;
    // A model that loads its rows on demand would otherwise leave out children that aren't loaded
    // yet.
    if (forceCheckability_)
        while (model_->canFetchMore(index))
            model_->fetchMore(index);
    forEachChild(index, [&](const QModelIndex& child) {
        Qt::CheckState old;
        // Without forced checkability a child that has no mark is passed over, together with all
        // below it.
        if (forceCheckability_ || read(child, old)) {
            // Written before going deeper, because the next level reads the child's mark back from
            // the model.
            write(child, state);
            propagateDown(child);
        }
        return true;
    });
}

void QControlCheckableModelHelper::updateUp(const QModelIndex& index)
{
    Qt::CheckState old;
    // This also ends the way up for an index outside the root: the invalid index at the top has no
    // mark.
    if (!model_ || !read(index, old)) return;
    // Without children that have a mark the index is partially checked.
    Qt::CheckState sum = Qt::PartiallyChecked;
    bool first = true;
    forEachChild(index, [&](const QModelIndex& child) {
        Qt::CheckState state;
        if (!read(child, state)) return true;
        // Checked, checked, unchecked gives checked, checked, partially checked. From there no
        // further child can change the result, so the visit stops.
        sum = first || state == sum ? state : Qt::PartiallyChecked;
        first = false;
        return sum != Qt::PartiallyChecked;
    });
    // With the same mark here, nothing changes for the parents either, and no needless signal is
    // sent.
    if (sum == old) return;
    write(index, sum);
    if (index != root_) updateUp(index.parent());
}
