// Moves a scene to another place in the show.
#pragma once

#include "Core/commands/ShowCommand.h"

class CORVScene;

class ChangePositionSceneCommand : public ShowCommand
{
public:
    ChangePositionSceneCommand(int oldPosition, int newPosition, QUndoCommand* parent = nullptr);

private:
    void apply() override { moveTo(newPosition_); }
    void revert() override { moveTo(oldPosition_); }
    void moveTo(int position);

    CORVScene* scene_;
    int oldPosition_;
    int newPosition_;
};
