/*
 * Each redo deletes the universe and keeps what the show hands back for it; undo passes exactly
 * that back, so it needs the redo before it.
 */
#include "Core/DeleteUniversCommand.h"

#include "support/QtTralex.h"

DeleteUniversCommand::DeleteUniversCommand(int universe, QUndoCommand* parent)
    : ShowCommand({"DeleteUniversCommand::redo", "DeleteUniversCommand::undo"}, Refresh::All,
                  QtTralex::tr("Delete universe"), parent),
      universe_(universe)
{
}

void DeleteUniversCommand::apply()
{
    removed_ = show().DeleteUnivers(universe_);
}

void DeleteUniversCommand::revert()
{
    show().RestoreUnivers(removed_);
}
