// The tool bar above the plan: moving, turning and lining up the selected fixtures, the zoom, and the selection mode.
#pragma once

#include "scenebuilder/plan/BuilderToolBar.h"

#include <QPointer>

class QAbstractAnimation;
class QGraphicsView2D;
class QViewScene2D;

class PlanToolBar : public BuilderToolBar
{
public:
    explicit PlanToolBar(QGraphicsView2D* view);

    // Checks or unchecks "Enable move fixture(s)".
    void setMoveEnabled(bool enabled);
    // Takes moving away from the user, or gives it back.
    void setMoveLocked(bool locked);
    // After a change of the selection.
    void updateActions();

private:
    void addArrangements();
    void OnMoveEnable();
    void OnRotate();
    void OnPosSquare();
    void OnPosCustom();
    void OnPosCircle();
    void OnPosHLine();
    void OnPosVLine();

    bool canMove() const;
    // Fixtures that are on their way to an arrangement arrive at once.
    void finishMoving();
    // Sizes and places are those of the selected fixtures, in selection order.
    QVector<QSizeF> selectedSizes() const;
    void moveInMatrix(int columns);
    void moveTo(const QVector<QPointF>& places);

    QGraphicsView2D* view_;
    QViewScene2D* plan_;
    QAction* move_;
    QAction* rotate_;
    QList<QAction*> arrangements_;
    QPointer<QAbstractAnimation> animation_;
};
