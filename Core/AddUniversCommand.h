// Adds a universe at the end.
#pragma once

#include "Core/CORVShow.h"
#include "Core/ShowCommand.h"

class AddUniversCommand : public ShowCommand
{
public:
    // The new universe's place, counted from 0: the number of universes so far.
    explicit AddUniversCommand(int universe, QUndoCommand* parent = nullptr);

private:
    void apply() override;
    void revert() override;

    int universe_;
    // What was on the universe when it was taken back; it returns with it.
    CORVShow::RemovedUniverse* removed_ = nullptr;
};
