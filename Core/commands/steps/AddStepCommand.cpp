/*
 * Builds all the steps at construction and moves them to the base class, together with their
 * position.
 */
#include "Core/commands/steps/AddStepCommand.h"

#include "Core/show/CORVScene.h"
#include "support/QtTralex.h"

AddStepCommand::AddStepCommand(CORVScene* scene, int position, int count, QUndoCommand* parent)
    : StepListCommand({"AddStepCommand::redo", "AddStepCommand::undo"}, QtTralex::tr("Add Step(s)"), scene, parent)
{
    // All new steps copy this one model. If it is null, they stay as constructed.
    const CORVStep* model = scene->GetStep(position - 1);
    CORVStepList steps;
    for (int i = 0; i < count; ++i) {
        steps.push_back(std::make_unique<CORVStep>(scene));
        if (model) steps.back()->Copy(*model);
    }
    setInserted(std::move(steps), position);
}
