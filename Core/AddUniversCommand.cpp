/*
 * Sets the number of universes on the first redo; undo keeps what it deleted, so that later redos
 * restore it instead.
 */
#include "Core/AddUniversCommand.h"

AddUniversCommand::AddUniversCommand(int universe, QUndoCommand* parent)
    : ShowCommand({"AddUniversCommand::redo", "AddUniversCommand::undo"}, Refresh::All, {}, parent), universe_(universe)
{
}

void AddUniversCommand::apply()
{
    if (removed_)
        show().RestoreUnivers(removed_);
    else
        show().SetNbUnivers(universe_ + 1);
}

void AddUniversCommand::revert()
{
    removed_ = show().DeleteUnivers(universe_);
}
