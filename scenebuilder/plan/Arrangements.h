// Where fixtures of given sizes go when they are lined up on the plan. Plain geometry.
#pragma once

#include <QRectF>
#include <QVector>

// To even coordinates.
QPoint snapToGrid(const QPoint& point);

// Row by row from the corner on; each row starts below the tallest fixture of the one before. A line is a matrix of one
// row or one column.
QVector<QPointF> arrangeInMatrix(const QVector<QSizeF>& sizes, int columns, const QPointF& corner);
int squareColumns(int count);

// Clockwise from the top, on a circle that has room for as many of the first one.
QVector<QPointF> arrangeInCircle(const QVector<QSizeF>& sizes, const QPointF& centre);
