/*
 * Names steps to remove and none to insert, so revert puts them back at their old positions.
 */
#include "Core/commands/steps/DeleteStepCommand.h"

#include "support/QtTralex.h"

DeleteStepCommand::DeleteStepCommand(CORVScene* scene, const QList<CORVStep*>& steps, QUndoCommand* parent)
    : StepListCommand({"DeleteStepCommand::redo", "DeleteStepCommand::undo"}, QtTralex::tr("Delete Step"), scene,
                      parent)
{
    setRemoved(steps);
}
