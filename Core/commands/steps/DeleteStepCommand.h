// Takes steps out of a scene.
#pragma once

#include "Core/commands/steps/StepListCommand.h"

class DeleteStepCommand : public StepListCommand
{
public:
    DeleteStepCommand(CORVScene* scene, const QList<CORVStep*>& steps, QUndoCommand* parent = nullptr);
};
