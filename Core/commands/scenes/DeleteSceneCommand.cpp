/*
 * Shares ownership of the deleted scene and remembers which scenes led to it, since redo clears
 * those links and they could not be found again afterwards.
 */
#include "Core/commands/scenes/DeleteSceneCommand.h"

#include "Core/show/CORVShow.h"
#include "support/QtTralex.h"

DeleteSceneCommand::DeleteSceneCommand(CORVScene* scene, int position, QUndoCommand* parent)
    : ShowCommand({"DeleteSceneCommand::redo", "DeleteSceneCommand::undo"}, Refresh::View,
                  QtTralex::tr("Delete") + QLatin1Char(' ') + scene->GetName(), parent),
      scene_(scene->shared_from_this()), position_(position), previousScenes_(show().GetPreviousScenes(scene))
{
}

void DeleteSceneCommand::apply()
{
    show().DeleteScene(scene_.get());
    for (CORVScene* scene : qAsConst(previousScenes_))
        scene->SetNextScene({});
    if (show().GetNumberofScene(true) > 0) return;
    // Runs after the deletion, so the count is the new one: with position 4 of five scenes, four
    // are left and min(4, 3) picks the last.
    enabledScene_ = show().GetScene(qMin(position_, show().GetNumberofScene() - 1));
    enabledScene_->SetEnable(true);
}

void DeleteSceneCommand::revert()
{
    if (enabledScene_) enabledScene_->SetEnable(false);
    // Forgotten so that a later redo decides afresh whether a neighbour has to be enabled.
    enabledScene_ = nullptr;
    for (CORVScene* scene : qAsConst(previousScenes_))
        scene->SetNextScene(scene_->GetName());
    show().InsertScene(scene_.get(), position_);
}
