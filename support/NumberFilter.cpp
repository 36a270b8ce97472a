#include "support/NumberFilter.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QRegularExpression>

// Qt's search goes on to the next entry that begins like that: from 8 to 40 for a typed 4, and from 1 to 10 for 11. It
// still finds words. A number that the list doesn't have changes nothing in the end.
bool NumberFilter::eventFilter(QObject* object, QEvent* event)
{
    if (event->type() != QEvent::KeyPress) return false;
    auto* const box = qobject_cast<QComboBox*>(object);
    // Into an editable box goes text.
    if (box ? box->isEditable() : !object->inherits("QComboBoxListView")) return false;
    const QString key = static_cast<QKeyEvent*>(event)->text();
    const bool opensList = box && key == " ";
    if (key.isEmpty() || !key[0].isPrint() || opensList) return false;

    QAbstractItemView* const list = box ? box->view() : static_cast<QAbstractItemView*>(object);
    const int current = box ? box->currentIndex() : list->currentIndex().row();
    if (object != searched_ || sinceLastKey_.hasExpired(QApplication::keyboardInputInterval())) {
        typed_.clear();
        rowBefore_ = current;
    }
    searched_ = object;
    sinceLastKey_.start();
    typed_ += key;
    if (!typed_[0].isDigit()) return false;

    const QAbstractItemModel& entries = *list->model();
    const auto find = [&](const QString& rest) {
        // A digit that is typed again goes on to the next name.
        const int first = typed_.size() == 1 && current + 1 < entries.rowCount() ? current + 1 : 0;
        const QString pattern = '^' + QRegularExpression::escape(typed_) + rest;
        const QModelIndexList found = entries.match(entries.index(first, 0), Qt::DisplayRole, pattern, 1,
                                                    Qt::MatchRegularExpression | Qt::MatchWrap);
        return found.isEmpty() ? -1 : found.first().row();
    };
    int row = find(typed_.back().isDigit() ? "(?![0-9])" : "");
    if (row < 0) row = find("[0-9]+[^0-9]"); // a name such as "80s"
    if (row < 0) row = rowBefore_;
    if (row < 0 || row == current) return true;
    if (box) {
        box->setCurrentIndex(row);
        emit box->activated(row);
    } else {
        list->setCurrentIndex(entries.index(row, 0));
    }
    return true;
}
