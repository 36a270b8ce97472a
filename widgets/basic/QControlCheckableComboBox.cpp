/*
 * Shows a model's check marks as a combo box; the marks themselves are in the model. A click in
 * the open list goes through eventFilter() to the helper, which writes the mark, and the model's
 * dataChanged leads to refreshCheckedIndexes(). That renews the list of checked items, from which
 * summary() and paintEvent() work, and tells listeners if it differs. Changes made to the model by
 * others take the same way.
 */
#include "widgets/basic/QControlCheckableComboBox.h"

#include "support/QtTralex.h"
#include "widgets/basic/QControlComboBoxDelegate.h"

#include <QAbstractItemView>
#include <QMouseEvent>
#include <QSignalBlocker>
#include <QStylePainter>

namespace {

// Every item below `parent` that can be checked; separators can't.
template <class Visit>
void forEachItem(const QAbstractItemModel& model, const QModelIndex& parent, Visit visit)
{
    // Goes through column 0, depth first. A separator isn't visited, but what is below it is.
    for (int row = 0; row < model.rowCount(parent); ++row) {
        const QModelIndex index = model.index(row, 0, parent);
        if (!QControlComboBoxDelegate::isSeparator(index)) visit(index);
        forEachItem(model, index, visit);
    }
}

} // namespace

QControlCheckableComboBox::QControlCheckableComboBox(QWidget* parent)
    : QComboBox(parent), helper_(new QControlCheckableModelHelper(Qt::Horizontal, this))
{
    // Before the model is set: the helper gives marks to items without one in its setModel(), if
    // this is on by then.
    helper_->setForceCheckability(true);
    setCheckableModel(model());
    view()->installEventFilter(this);
    view()->viewport()->installEventFilter(this);
    setItemDelegate(new QControlComboBoxDelegate(this));
}

void QControlCheckableComboBox::setCheckableModel(QAbstractItemModel* model)
{
    if (model == helper_->model()) return;
    if (helper_->model()) disconnect(helper_->model(), nullptr, this, nullptr);
    if (model != this->model()) setModel(model);
    connect(model, &QAbstractItemModel::dataChanged, this, &QControlCheckableComboBox::onDataChanged);
    connect(model, &QAbstractItemModel::rowsInserted, this, &QControlCheckableComboBox::refreshCheckedIndexes);
    connect(model, &QAbstractItemModel::rowsRemoved, this, &QControlCheckableComboBox::refreshCheckedIndexes);
    connect(model, &QAbstractItemModel::modelReset, this, &QControlCheckableComboBox::refreshCheckedIndexes);
    // The box is connected before the helper, so for inserted rows it refreshes while they have no
    // marks yet. The dataChanged that the helper sends after marking them brings it up to date.
    helper_->setModel(model);
    refreshCheckedIndexes();
}

QModelIndexList QControlCheckableComboBox::checkedIndexes() const
{
    return {checked_.begin(), checked_.end()};
}

bool QControlCheckableComboBox::allChecked() const
{
    int items = 0;
    int unchecked = 0;
    forEachItem(*model(), {}, [&](const QModelIndex& index) {
        ++items;
        unchecked += helper_->checkState(index) == Qt::Unchecked;
    });
    // An empty box counts as "None" and not as "All".
    return items > 0 && unchecked == 0;
}

void QControlCheckableComboBox::setItemCheckState(int row, Qt::CheckState state)
{
    helper_->setCheckState(model()->index(row, 0), state);
}

Qt::CheckState QControlCheckableComboBox::itemCheckState(int row) const
{
    return helper_->checkState(model()->index(row, 0));
}

void QControlCheckableComboBox::setCheckedRows(const QSet<int>& rows)
{
    // Without rows there would be no valid index for the signal below.
    if (count() == 0) return;
    {
        // Each change would make every listener look at all items.
        const QSignalBlocker blocker(model());
        for (int row = 0; row < count(); ++row)
            setItemCheckState(row, rows.contains(row) ? Qt::Checked : Qt::Unchecked);
    }
    // Makes up for the blocked signals with one for the whole range; views, the helper and this
    // box learn of the changes only here.
    emit model()->dataChanged(model()->index(0, 0), model()->index(count() - 1, 0));
}

QString QControlCheckableComboBox::summary() const
{
    if (allChecked()) return QtTralex::tr(QStringLiteral("All"));
    if (noneChecked()) return QtTralex::tr(QStringLiteral("None"));
    QStringList names;
    for (const QModelIndex& index : checked_)
        names << index.data().toString();
    return names.join(QStringLiteral(", "));
}

void QControlCheckableComboBox::onDataChanged(const QModelIndex&, const QModelIndex&)
{
    refreshCheckedIndexes();
}

void QControlCheckableComboBox::refreshCheckedIndexes()
{
    QList<QPersistentModelIndex> checked;
    forEachItem(*model(), {}, [&](const QModelIndex& index) {
        if (index.data(Qt::CheckStateRole).toInt() == Qt::Checked) checked << index;
    });
    // Also when the checked items are the same: a new unchecked item turns "All" into names
    // without changing the list.
    update();
    // Persistent indexes follow their rows, so a row that is inserted or removed elsewhere makes
    // no difference here. The index of a removed row becomes invalid and does.
    if (checked == checked_) return;
    checked_ = checked;
    emit checkedIndexesChanged();
}

bool QControlCheckableComboBox::eventFilter(QObject* watched, QEvent* event)
{
    const bool release = event->type() == QEvent::MouseButtonRelease;
    if (!release && event->type() != QEvent::MouseButtonPress) return QComboBox::eventFilter(watched, event);

    // Remembers whether the press came while the list was open. A press on the closed box isn't
    // seen here, so the release that follows it finds false; a full click in the list finds true.
    const bool pressed = std::exchange(mousePressed_, !release && view()->isVisible());
    if (!release || !view()->isVisible()) return QComboBox::eventFilter(watched, event);

    const QModelIndex index = view()->indexAt(static_cast<QMouseEvent*>(event)->pos());
    const Qt::ItemFlags usable = Qt::ItemIsEnabled | Qt::ItemIsSelectable;
    if (!index.isValid() || (index.flags() & usable) != usable) return QComboBox::eventFilter(watched, event);
    // The release that belongs to opening the list toggles nothing. Either way the list stays open.
    if (pressed) {
        setCurrentIndex(index.row());
        helper_->toggleCheckState(index);
    }
    // The event ends here: the combo box doesn't get the release with which it would choose the
    // row and close the list.
    return true;
}

void QControlCheckableComboBox::paintEvent(QPaintEvent*)
{
    QStylePainter painter(this);
    painter.setPen(palette().color(QPalette::Text));
    QStyleOptionComboBox option;
    initStyleOption(&option);
    option.currentText = summary();
    // An icon stands for one item, so there is none beside "All", "None" or several names.
    option.currentIcon =
        checked_.size() == 1 && !allChecked() ? checked_.first().data(Qt::DecorationRole).value<QIcon>() : QIcon();
    painter.drawComplexControl(QStyle::CC_ComboBox, option);
    painter.drawControl(QStyle::CE_ComboBoxLabel, option);
}
