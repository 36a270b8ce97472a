// Takes out a universe with everything on it; those behind it move down.
#pragma once

#include "Core/CORVShow.h"
#include "Core/ShowCommand.h"

class DeleteUniversCommand : public ShowCommand
{
public:
    // Counted from 0. The only universe stays.
    explicit DeleteUniversCommand(int universe, QUndoCommand* parent = nullptr);

private:
    void apply() override;
    void revert() override;

    int universe_;
    CORVShow::RemovedUniverse* removed_ = nullptr;
};
