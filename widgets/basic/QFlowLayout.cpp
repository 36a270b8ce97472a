/*
 * Lays items along rows and breaks a row where the next item no longer fits. arrangeItems does
 * both the measuring and the placing, so the height that heightForWidth reports is the height
 * setGeometry fills at the same width. Each item gets its size hint, and a gap comes from the
 * constructor's value, else from the parent, else from the item's own style. The layout owns its
 * items until takeAt hands them out.
 */
#include "widgets/basic/QFlowLayout.h"

#include <QStyle>
#include <QWidget>

QFlowLayout::QFlowLayout(int margin, int hSpacing, int vSpacing) : QFlowLayout(nullptr, margin, hSpacing, vSpacing) {}

QFlowLayout::QFlowLayout(QWidget* parent, int margin, int hSpacing, int vSpacing)
    : QLayout(parent), hSpacing_(hSpacing), vSpacing_(vSpacing)
{
    setContentsMargins(margin, margin, margin, margin);
}

QFlowLayout::~QFlowLayout()
{
    // takeAt returns null once the list is empty, which ends the loop. Deleting an item leaves its
    // widget alone; that belongs to its parent widget.
    while (QLayoutItem* item = takeAt(0))
        delete item;
}

void QFlowLayout::addItem(QLayoutItem* item)
{
    items_.append(item);
}

int QFlowLayout::count() const
{
    return items_.size();
}

QLayoutItem* QFlowLayout::itemAt(int index) const
{
    // value() gives null for an index out of range, and Qt's own walks over a layout's items stop
    // at that null.
    return items_.value(index);
}

QLayoutItem* QFlowLayout::takeAt(int index)
{
    // QList::takeAt requires a valid index, whereas QLayout promises null for one that does not
    // exist.
    return index >= 0 && index < items_.size() ? items_.takeAt(index) : nullptr;
}

Qt::Orientations QFlowLayout::expandingDirections() const
{
    return {};
}

bool QFlowLayout::hasHeightForWidth() const
{
    return true;
}

int QFlowLayout::heightForWidth(int width) const
{
    // The height of 0 does no harm: arrangeItems breaks rows by the width and lets them run down
    // as far as they need.
    return arrangeItems(QRect(0, 0, width, 0), true);
}

void QFlowLayout::setGeometry(const QRect& rect)
{
    // The base class stores the rectangle that geometry() returns.
    QLayout::setGeometry(rect);
    arrangeItems(rect, false);
}

QSize QFlowLayout::sizeHint() const
{
    return minimumSize();
}

QSize QFlowLayout::minimumSize() const
{
    // Wide enough for the widest item and high enough for the highest, not for a whole row: items
    // of 40x20 and 30x50 with margins of 5 give 50x60.
    QSize size;
    for (const QLayoutItem* item : items_)
        size = size.expandedTo(item->minimumSize());
    const QMargins margins = contentsMargins();
    return size + QSize(margins.left() + margins.right(), margins.top() + margins.bottom());
}

int QFlowLayout::arrangeItems(const QRect& rect, bool measureOnly) const
{
    const QMargins margins = contentsMargins();
    const QRect area = rect.marginsRemoved(margins);
    // The first x beyond the area, so an item that ends exactly at the edge still fits. Example:
    // width 100, no margins, gaps of 5, three items of 40x20. They start at x 0 and 45; the third
    // would reach 130, so it goes to x 0, y 25, and the height returned is 45.
    const int end = area.x() + area.width();
    int x = area.x();
    int y = area.y();
    int lineHeight = 0;
    for (QLayoutItem* item : items_) {
        if (item->isEmpty()) continue; // a hidden widget leaves no gap
        const QSize size = item->sizeHint();
        // A line height of 0 means that the row is still empty. An item wider than the area then
        // stays there instead of leaving a blank row above it.
        if (x + size.width() > end && lineHeight > 0) {
            x = area.x();
            y += lineHeight + itemSpacingY(item);
            lineHeight = 0;
        }
        if (!measureOnly) item->setGeometry(QRect(QPoint(x, y), size));
        x += size.width() + itemSpacingX(item);
        lineHeight = qMax(lineHeight, size.height());
    }
    // Relative to the rectangle's top, which need not be 0. With no visible item just the two
    // margins remain.
    return y + lineHeight - rect.y() + margins.bottom();
}

int QFlowLayout::itemSpacingX(QLayoutItem* item) const
{
    return itemSpacing(item, hSpacing_, Qt::Horizontal);
}

int QFlowLayout::itemSpacingY(QLayoutItem* item) const
{
    return itemSpacing(item, vSpacing_, Qt::Vertical);
}

int QFlowLayout::itemSpacing(QLayoutItem* item, int given, Qt::Orientation orientation) const
{
    // A given 0 counts as a real spacing; a negative value means unset and passes the question on.
    // If the item's style has no answer either, the gap is 0.
    int spacing = given >= 0 ? given : defaultSpacing(orientation);
    if (spacing < 0 && item->widget())
        spacing = item->widget()->style()->layoutSpacing(QSizePolicy::PushButton, QSizePolicy::PushButton, orientation);
    return qMax(0, spacing);
}

int QFlowLayout::defaultSpacing(Qt::Orientation orientation) const
{
    // Without a parent there is no one to ask, and itemSpacing turns to the item's style.
    if (!parent()) return -1;
    if (parent()->isWidgetType()) {
        const auto* widget = static_cast<QWidget*>(parent());
        const auto metric =
            orientation == Qt::Horizontal ? QStyle::PM_LayoutHorizontalSpacing : QStyle::PM_LayoutVerticalSpacing;
        return widget->style()->pixelMetric(metric, nullptr, widget);
    }
    // A layout's parent is either a widget or another layout, so the cast holds here.
    return static_cast<QLayout*>(parent())->spacing();
}
