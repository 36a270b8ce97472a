// Puts copies of the clipboard's steps into a scene.
#pragma once

#include "Core/commands/steps/StepListCommand.h"

class PasteStepCommand : public StepListCommand
{
public:
    // Behind the step at the position; -1 is the start of the scene.
    PasteStepCommand(CORVScene* scene, const QList<CORVStep*>& clipboard, int position, QUndoCommand* parent = nullptr);
};
