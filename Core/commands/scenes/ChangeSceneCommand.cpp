#include "Core/commands/scenes/ChangeSceneCommand.h"

#include "Core/show/CORVShow.h"
#include "support/QtTralex.h"

ChangeSceneCommand::ChangeSceneCommand(int sceneIndex, const CORVSceneParam& parameters, QUndoCommand* parent)
    : ShowCommand({"ChangeSceneCommand::redo", "ChangeSceneCommand::undo"}, Refresh::View, {}, parent),
      scene_(show().GetScene(sceneIndex)), newParameters_(parameters)
{
    scene_->GetParameters(oldParameters_);
    setText(QtTralex::tr("Change parameters of ") + oldParameters_.name);

    const QString& oldName = oldParameters_.name;
    if (newParameters_.name == oldName) return;
    newParameters_.name = show().GetFreeSceneName(newParameters_.name, scene_);
    previousScenes_ = show().GetPreviousScenes(scene_);
    if (newParameters_.nextScene == oldName && show().GetSceneIndex(oldName) == sceneIndex)
        newParameters_.nextScene = newParameters_.name;
}

void ChangeSceneCommand::apply()
{
    setParameters(newParameters_);
    for (CORVScene* scene : qAsConst(previousScenes_))
        scene->SetNextScene(newParameters_.name);
    // A taken name may have led back to the scene's own one. The undo stack drops the command then.
    setObsolete(newParameters_ == oldParameters_);
}

void ChangeSceneCommand::revert()
{
    setParameters(oldParameters_);
    for (CORVScene* scene : qAsConst(previousScenes_))
        scene->SetNextScene(oldParameters_.name);
}

// Triggers are also learned in the Live tab, without a command, and no redo would bring those back.
void ChangeSceneCommand::setParameters(CORVSceneParam parameters)
{
    CORVSceneParam present;
    scene_->GetParameters(present);
    for (const auto trigger : {&CORVSceneParam::keyShortcut, &CORVSceneParam::midiShortcut})
        if (oldParameters_.*trigger == newParameters_.*trigger) parameters.*trigger = present.*trigger;
    scene_->SetParameters(parameters);
}
