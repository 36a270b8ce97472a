// A drag without an end: only the movement counts. The hidden pointer is put back to the point of the press when it
// reaches an edge of the screen, and when the drag ends. It also works where the pointer can't be moved by a program,
// or doesn't stay where it was put: tablets, touch screens and remote desktops report absolute positions. On XWayland
// the drag ends at the edge. When the scale or the arrangement of the screens changes, it goes on from the new place.
// Global positions; GUI thread.
#pragma once

#include "widgets/basic/HandleDrag.h"

#include <QPoint>
#include <QRect>

#include <optional>

class RelativeDrag
{
public:
    void begin(const QPoint& position);
    // For a press of the mouse, which is a click as long as it only trembles.
    void beginWithPress(const QPoint& position);
    // Returns the movement since the last call. Call it for every mouse move of the drag.
    QPoint move(const QPoint& position);
    // Returns where the pointer is now: back at the press after a drag, else at `position`.
    QPoint end(const QPoint& position);

private:
    QPoint press_;
    QPoint last_;
    QRect screens_;
    // Where the pointer was when it was last put back, until a real movement shows from where it goes on.
    std::optional<QPoint> leftAt_;
    bool moved_ = false;
    // What the press has pulled along, and how far the mouse has gone.
    std::optional<HandleDrag> handle_;
    QPoint handleWay_;
    QPoint way_;
};
