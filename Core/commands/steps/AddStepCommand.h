// Adds new steps to a scene.
#pragma once

#include "Core/commands/steps/StepListCommand.h"

class AddStepCommand : public StepListCommand
{
public:
    // The steps take over times, levels and values of the step in front of the position.
    AddStepCommand(CORVScene* scene, int position, int count, QUndoCommand* parent = nullptr);
};
