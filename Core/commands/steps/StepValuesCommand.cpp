#include "Core/commands/steps/StepValuesCommand.h"

#include "Core/show/CORVShow.h"

StepValuesCommand::StepValuesCommand(const Holders& holders, const QString& text, const QList<CORVStep*>& steps,
                                     const QList<CFixtureDmxList>& values, QUndoCommand* parent)
    : ShowCommand(holders, Refresh::Nothing, text, parent), steps_(steps), newValues_(values)
{
    for (const CORVStep* step : steps)
        oldValues_.append(step->GetFixtureDmx());
}

void StepValuesCommand::apply()
{
    for (int i = 0; i < steps_.size(); ++i)
        for (const CFixtureDmx& values : newValues_.at(i))
            steps_.at(i)->SetFixtureDmx(values);
    loadLastStep();
}

void StepValuesCommand::revert()
{
    for (int i = 0; i < steps_.size(); ++i)
        steps_.at(i)->SetFixtureDmxList(oldValues_.at(i));
    loadLastStep();
}

void StepValuesCommand::loadLastStep()
{
    if (!steps_.isEmpty()) show().LoadStep(steps_.last());
}

bool StepValuesCommand::mergeWith(const QUndoCommand* other)
{
    // The same id is the same class. Its redo has been run: the steps hold the newest values.
    if (static_cast<const StepValuesCommand*>(other)->steps_ != steps_) return false;
    for (int i = 0; i < steps_.size(); ++i)
        newValues_[i] = steps_.at(i)->GetFixtureDmx();
    return true;
}
