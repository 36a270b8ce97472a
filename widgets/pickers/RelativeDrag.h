// A drag that has no end: only the movement counts. The hidden pointer is sent back to the middle of the screen before
// it reaches an edge, and to the place of the press when the drag ends. Where the system doesn't let a program move the
// pointer, movement is measured from the last position all the same. Global positions; GUI thread.
#pragma once

#include <QPoint>

class RelativeDrag
{
public:
    void begin(const QPoint& position);
    // The movement since the last call; call it for every mouse move of the drag.
    QPoint move(const QPoint& position);
    // Returns where the pointer now is: back at the press after a drag, else at `position`.
    QPoint end(const QPoint& position);

private:
    // Whether the mouse came to a position from home rather than from the last position.
    bool isNearerHome(const QPoint& position) const;

    QPoint press_;
    QPoint last_;
    QPoint home_;
    bool moved_ = false;
    // The pointer was sent home, and the move that tells of it hasn't come yet.
    bool returning_ = false;
};
