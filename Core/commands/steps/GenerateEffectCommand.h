// Puts the steps of a generated effect into the place of the scene's current step.
#pragma once

#include "Core/commands/steps/StepListCommand.h"

class GenerateEffectCommand : public StepListCommand
{
public:
    // The position is the current step's.
    GenerateEffectCommand(CORVScene* scene, CORVStepList steps, int position, QUndoCommand* parent = nullptr);
};
