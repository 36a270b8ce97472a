// Changes beam dimmers in steps.
#pragma once

#include "Core/commands/steps/StepValuesCommand.h"

// Hands new fixture values to the base class, which exchanges them with the steps' own; the
// separate id keeps dimmer changes from merging with other level changes.
class ChangeDimmerCommand : public StepValuesCommand
{
public:
    ChangeDimmerCommand(const QList<CORVStep*>& steps, const QList<CFixtureDmxList>& values,
                        QUndoCommand* parent = nullptr);
    ChangeDimmerCommand(CORVStep* step, const CFixtureDmxList& values, QUndoCommand* parent = nullptr);

    int id() const override { return DimmerChange; }
};
