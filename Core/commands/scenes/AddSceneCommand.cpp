/*
 * Shares ownership of the scene, so that it outlives an undo. The free name is settled at
 * construction, before the text is made from it, and each redo brings the scene back under it.
 */
#include "Core/commands/scenes/AddSceneCommand.h"

#include "Core/show/CORVShow.h"
#include "support/QtTralex.h"

AddSceneCommand::AddSceneCommand(std::unique_ptr<CORVScene> scene, int position, QUndoCommand* parent)
    : ShowCommand({"AddSceneCommand::redo", "AddSceneCommand::undo"}, Refresh::View, {}, parent),
      scene_(show().Follow(std::move(scene))), position_(position)
{
    scene_->SetName(show().GetFreeSceneName(scene_->GetName(), scene_.get()));
    setText(QtTralex::tr("Add ") + scene_->GetName());
}

void AddSceneCommand::apply()
{
    show().InsertScene(scene_.get(), position_);
}

void AddSceneCommand::revert()
{
    show().DeleteScene(scene_.get());
}
