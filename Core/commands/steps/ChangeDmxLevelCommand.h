// Changes levels of fixtures in steps.
#pragma once

#include "Core/commands/steps/StepValuesCommand.h"

class ChangeDmxLevelCommand : public StepValuesCommand
{
public:
    ChangeDmxLevelCommand(const QList<CORVStep*>& steps, const QList<CFixtureDmxList>& values,
                          QUndoCommand* parent = nullptr);
    ChangeDmxLevelCommand(CORVStep* step, const CFixtureDmxList& values, QUndoCommand* parent = nullptr);

    int id() const override { return DmxLevelChange; }
};
