/*
 * Looks the scene up by its old position once, at construction. From then on it moves that same
 * object, so redo and undo differ only in the target position.
 */
#include "Core/commands/scenes/ChangePositionSceneCommand.h"

#include "Core/show/CORVShow.h"
#include "support/QtTralex.h"

ChangePositionSceneCommand::ChangePositionSceneCommand(int oldPosition, int newPosition, QUndoCommand* parent)
    : ShowCommand({"ChangePositionSceneCommand::redo", "ChangePositionSceneCommand::undo"}, Refresh::View, {}, parent),
      scene_(show().GetScene(oldPosition)), oldPosition_(oldPosition), newPosition_(newPosition)
{
    setText(QtTralex::tr("Move ") + scene_->GetName());
}

void ChangePositionSceneCommand::moveTo(int position)
{
    show().MoveScene(scene_, position);
}
