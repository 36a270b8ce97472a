#include "Core/commands/scenes/ChangeSceneCommand.h"

#include "Core/show/CORVShow.h"
#include "support/QtTralex.h"

ChangeSceneCommand::ChangeSceneCommand(int sceneIndex, const CORVSceneParam& parameters, QUndoCommand* parent)
    : ShowCommand({"ChangeSceneCommand::redo", "ChangeSceneCommand::undo"}, Refresh::View, {}, parent),
      scene_(show().GetScene(sceneIndex)), newParameters_(parameters)
{
    scene_->GetParameters(oldParameters_);
    setText(QtTralex::tr("Change parameters of ") + oldParameters_.name);

    // Of several scenes with one name, the first is the one that is meant.
    const QString& oldName = oldParameters_.name;
    if (newParameters_.name == oldName || show().GetSceneIndex(oldName) != sceneIndex) return;
    if (newParameters_.nextScene == oldName) newParameters_.nextScene = newParameters_.name;
    for (CORVScene* scene : show().GetScenes())
        if (scene != scene_ && scene->GetNextScene() == oldName) previousScenes_.append(scene);
}

void ChangeSceneCommand::apply()
{
    scene_->SetParameters(newParameters_);
    for (CORVScene* scene : qAsConst(previousScenes_))
        scene->SetNextScene(newParameters_.name);
}

void ChangeSceneCommand::revert()
{
    scene_->SetParameters(oldParameters_);
    for (CORVScene* scene : qAsConst(previousScenes_))
        scene->SetNextScene(oldParameters_.name);
}
