// Takes steps out of a scene.
#pragma once

#include "Core/StepListCommand.h"

class DeleteStepCommand : public StepListCommand
{
public:
    DeleteStepCommand(CORVScene* scene, const QList<CORVStep*>& steps, QUndoCommand* parent = nullptr);
};
