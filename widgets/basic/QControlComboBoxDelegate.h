// Draws the items of a combo box's open list: separators as a line across the list, everything else as usual, check
// marks included. Belongs to the box. GUI thread.
#pragma once

#include <QStyledItemDelegate>

class QComboBox;

class QControlComboBoxDelegate : public QStyledItemDelegate
{
    Q_OBJECT

public:
    explicit QControlComboBoxDelegate(QComboBox* box);

    static bool isSeparator(const QModelIndex& index);

protected:
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;

private:
    QComboBox* box_;
};
