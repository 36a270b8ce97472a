#include "Core/commands/scenes/DeleteSceneCommand.h"

#include "Core/show/CORVShow.h"
#include "support/QtTralex.h"

DeleteSceneCommand::DeleteSceneCommand(CORVScene* scene, int position, QUndoCommand* parent)
    : ShowCommand({"DeleteSceneCommand::redo", "DeleteSceneCommand::undo"}, Refresh::View,
                  QtTralex::tr("Delete") + QLatin1Char(' ') + scene->GetName(), parent),
      scene_(scene), position_(position)
{
}

void DeleteSceneCommand::apply()
{
    show().DeleteScene(scene_);
}

void DeleteSceneCommand::revert()
{
    show().InsertScene(scene_, position_);
}
