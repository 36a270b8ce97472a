// Changes levels of fixtures and free channels in steps.
#pragma once

#include "Core/commands/steps/StepValuesCommand.h"

// Gives steps new values of fixtures and of free channels through the base class's exchange, with
// an id that keeps them apart from dimmer changes.
class ChangeDmxLevelCommand : public StepValuesCommand
{
public:
    ChangeDmxLevelCommand(const QList<CORVStep*>& steps, const QList<CFixtureDmxList>& values,
                          const FreeLevels& freeLevels = {}, QUndoCommand* parent = nullptr);
    ChangeDmxLevelCommand(CORVStep* step, const CFixtureDmxList& values, QUndoCommand* parent = nullptr);

    int id() const override { return DmxLevelChange; }
};
