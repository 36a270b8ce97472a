/*
 * Gives separator rows a thin height and a line in place of text, and leaves all other rows to
 * QStyledItemDelegate.
 */
#include "widgets/basic/QControlComboBoxDelegate.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QPainter>

QControlComboBoxDelegate::QControlComboBoxDelegate(QComboBox* box) : QStyledItemDelegate(box), box_(box) {}

bool QControlComboBoxDelegate::isSeparator(const QModelIndex& index)
{
    // QComboBox::insertSeparator marks its rows with this text in this role; paint and sizeHint
    // both rely on it.
    return index.data(Qt::AccessibleDescriptionRole).toString() == QLatin1String("separator");
}

void QControlComboBoxDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option,
                                     const QModelIndex& index) const
{
    if (!isSeparator(index)) {
        QStyledItemDelegate::paint(painter, option, index);
        return;
    }
    // The state stays without State_Horizontal, which asks the style for the separator of a
    // vertical tool bar: a line from left to right.
    QStyleOption line;
    // A quiet line in both themes.
    const QColor color = option.palette.color(QPalette::Disabled, QPalette::Text);
    line.palette.setColor(QPalette::Dark, color);
    line.palette.setColor(QPalette::Light, Qt::transparent);
    line.rect = option.rect;
    if (const auto* view = qobject_cast<const QAbstractItemView*>(option.widget))
        line.rect.setWidth(view->viewport()->width());
    box_->style()->drawPrimitive(QStyle::PE_IndicatorToolBarSeparator, &line, painter, box_);
}

QSize QControlComboBoxDelegate::sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const
{
    if (!isSeparator(index)) return QStyledItemDelegate::sizeHint(option, index);
    const int size = box_->style()->pixelMetric(QStyle::PM_DefaultFrameWidth, nullptr, box_);
    // The width may be this small because paint widens the line to the viewport.
    return {size, size};
}
