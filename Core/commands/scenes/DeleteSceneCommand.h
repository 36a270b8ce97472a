// Takes a scene out of the show. The last one stays, and one at least is enabled.
#pragma once

#include "Core/commands/ShowCommand.h"

#include <memory>

class CORVScene;

class DeleteSceneCommand : public ShowCommand
{
public:
    DeleteSceneCommand(CORVScene* scene, int position, QUndoCommand* parent = nullptr);
    ~DeleteSceneCommand() override { freeInBackground(scene_); }

private:
    void apply() override;
    void revert() override;

    std::shared_ptr<CORVScene> scene_;
    int position_;
    // The neighbour that was enabled because no other scene was.
    CORVScene* enabledScene_ = nullptr;
};
