// Puts a new scene into the show.
#pragma once

#include "Core/commands/ShowCommand.h"

#include <memory>

class CORVScene;

class AddSceneCommand : public ShowCommand
{
public:
    // A name that the show has already gets a number.
    AddSceneCommand(std::unique_ptr<CORVScene> scene, int position, QUndoCommand* parent = nullptr);
    ~AddSceneCommand() override { freeInBackground(scene_); }

private:
    void apply() override;
    void revert() override;

    std::shared_ptr<CORVScene> scene_;
    int position_;
};
