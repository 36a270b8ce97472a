// Changes times and dimmers of steps.
#pragma once

#include "Core/commands/ShowCommand.h"
#include "Core/show/CORVStep.h"

#include <QList>
#include <QVector>

class ChangeStepCommand : public ShowCommand
{
public:
    // One element of parameters a step, in the same order.
    ChangeStepCommand(const QList<CORVStep*>& steps, const QList<CORVStepParam>& parameters,
                      QUndoCommand* parent = nullptr);
    // The same parameters for all.
    ChangeStepCommand(const QList<CORVStep*>& steps, const CORVStepParam& parameters, QUndoCommand* parent = nullptr);

private:
    struct Change
    {
        CORVStep* step;
        CORVStepParam oldParameters;
        CORVStepParam newParameters;
    };

    void apply() override;
    void revert() override;

    QVector<Change> changes_;
};
