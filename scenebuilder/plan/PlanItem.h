// The base of what stands on the plan. GUI thread.
#pragma once

#include <QGraphicsObject>

class CORVFixture;
class QViewScene2D;

class PlanItem : public QGraphicsObject
{
protected:
    using QGraphicsObject::QGraphicsObject;

    // Null until the item is added.
    QViewScene2D* plan() const;
    // Turns antialiasing on or off as the plan's options say.
    void beginPainting(QPainter& painter) const;
    // Positions are saved with the show, but moving is no undo command. Call it before a new fixture gets its first
    // place: the plan chooses that, not the user.
    static void markMoved(const CORVFixture& fixture);
};
