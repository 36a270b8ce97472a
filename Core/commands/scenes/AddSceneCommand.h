// Puts a new scene into the show.
#pragma once

#include "Core/commands/ShowCommand.h"

#include <memory>

class CORVScene;

class AddSceneCommand : public ShowCommand
{
public:
    // The show owns the scene from now on. A name that the show has already gets a number.
    AddSceneCommand(std::unique_ptr<CORVScene> scene, int position, QUndoCommand* parent = nullptr);

private:
    void apply() override;
    void revert() override;

    CORVScene* scene_;
    int position_;
};
