// The show's groups of beams: makes one of the selection, deletes the newest, and selects each with a learnable button.
#pragma once

#include "scenebuilder/plan/BuilderToolBar.h"

class QViewScene2D;

class GroupBar : public BuilderToolBar
{
public:
    explicit GroupBar(QViewScene2D* plan);

    void refreshGroupButtons();

private:
    void addGroup();
    void deleteGroup();
    void groupsChanged();
    void OnButtonGroup(int id);

    QViewScene2D* plan_;
    QAction* new_;
    QAction* delete_;
    QList<QAction*> buttons_;
};
