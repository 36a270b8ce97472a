// Patches new fixtures.
#pragma once

#include "Core/CDmxAddr.h"
#include "Core/FixtureListCommand.h"

class CZFLFixture;

class AddFixtureCommand : public FixtureListCommand
{
public:
    // So many fixtures of one type, one behind the other; one that would pass the end of its universe starts the next.
    // They are numbered from `firstNumber` on. The library fixture belongs to the show.
    AddFixtureCommand(CZFLFixture* libraryFixture, const CDmxAddr& start, int firstNumber, int count,
                      QUndoCommand* parent = nullptr);
    // For every model another fixture of its type, at the first free place from the start on. A model that finds none
    // is left out, and the user is told.
    AddFixtureCommand(const QList<CORVFixture*>& models, const CDmxAddr& start, int firstNumber,
                      QUndoCommand* parent = nullptr);

private:
    void apply() override;
    void revert() override { deleteFixtures(); }
    CORVFixture* addFixture(CZFLFixture* libraryFixture, const CDmxAddr& address, int number);

    int modelsWithoutRoom_ = 0;
};
