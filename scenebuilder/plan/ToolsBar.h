// Chooses what the mouse does on the plan, and offers the commands that select many beams at once. Those reach only the
// fixtures of the plan's category.
#pragma once

#include "scenebuilder/plan/BuilderToolBar.h"

class QGraphicsView2D;
class QViewScene2D;

class ToolsBar : public BuilderToolBar
{
public:
    explicit ToolsBar(QGraphicsView2D* view);

private:
    void OnMenuTools(QAction* tool);
    void selectAll();
    void invertSelection();
    void selectOdd();
    void invertIndex();

    QGraphicsView2D* view_;
    QViewScene2D* plan_;
};
