// A drag that has no end: only the movement counts, so the hidden pointer is put back before it reaches the edge of the
// screen, and on the press point when the drag ends. Where the system doesn't let a program move the pointer, movement
// is measured from the last position all the same. Global positions; GUI thread.
#pragma once

#include <QPoint>

class RelativeDrag
{
public:
    void begin(const QPoint& position);
    // The movement since the last call; call it for every mouse move of the drag.
    QPoint move(const QPoint& position);
    // Shows the pointer where the drag began. Does nothing when nothing was dragged.
    void end();

private:
    QPoint press_;
    QPoint last_;
    QPoint home_;
    bool moved_ = false;
    // The pointer was sent home and the move that tells of it hasn't come yet.
    bool returning_ = false;
};
