// The colour of a beam or of a preset. A colour wheel that stands between two filters makes it two: one on the left,
// one on the right.
#pragma once

#include <QBrush>
#include <QColor>

struct SplitColor
{
    SplitColor(const QColor& color = Qt::white) : left(color), right(color) {}
    SplitColor(Qt::GlobalColor color) : SplitColor(QColor(color)) {}
    SplitColor(const QColor& onTheLeft, const QColor& onTheRight) : left(onTheLeft), right(onTheRight) {}

    bool operator==(const SplitColor& other) const { return left == other.left && right == other.right; }
    bool operator!=(const SplitColor& other) const { return !(*this == other); }

    // What the halves are together, for whatever has room for one colour only.
    QColor mean() const;
    // What is left of it behind a filter.
    SplitColor through(const SplitColor& filter) const;
    // Fills any shape with both halves.
    QBrush brush() const;

    QColor left;
    QColor right;
};
