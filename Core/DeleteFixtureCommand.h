// Takes fixtures out of the show.
#pragma once

#include "Core/FixtureListCommand.h"

class DeleteFixtureCommand : public FixtureListCommand
{
public:
    explicit DeleteFixtureCommand(const QList<CORVFixture*>& fixtures, QUndoCommand* parent = nullptr);

private:
    void apply() override { deleteFixtures(); }
    // Undo passes the same check as any insertion: a fixture whose channels are taken by then
    // stays out, with a warning.
    void revert() override { insertFixtures(); }
};
