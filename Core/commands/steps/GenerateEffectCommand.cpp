/*
 * Lists the current step as removed and the generated ones as inserted; the base class swaps them
 * and can swap them back.
 */
#include "Core/commands/steps/GenerateEffectCommand.h"

#include "Core/show/CORVScene.h"
#include "support/QtTralex.h"

GenerateEffectCommand::GenerateEffectCommand(CORVScene* scene, CORVStepList steps, int position, QUndoCommand* parent)
    : StepListCommand({"GenerateEffectCommand::redo", "GenerateEffectCommand::undo"}, QtTralex::tr("Generate Effect"),
                      scene, parent)
{
    setRemoved({scene->GetCurrentStep()});
    setInserted(std::move(steps), position);
}
