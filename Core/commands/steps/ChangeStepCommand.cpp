/*
 * Switches steps between two sets of parameters: the constructor reads what each step has now, and
 * apply and revert write the new or the old set.
 */
#include "Core/commands/steps/ChangeStepCommand.h"

#include "support/QtTralex.h"

ChangeStepCommand::ChangeStepCommand(const QList<CORVStep*>& steps, const QList<CORVStepParam>& parameters,
                                     QUndoCommand* parent)
    : ShowCommand({"ChangeStepCommand::redo", "ChangeStepCommand::undo"}, Refresh::View,
                  QtTralex::tr("Change Step(s) parameters"), parent)
{
    // Parameters are taken by the step's index, so there must be at least as many as steps.
    for (int i = 0; i < steps.size(); ++i) {
        Change change{steps.at(i), {}, parameters.at(i)};
        // Read before the first apply, or revert would have nothing to go back to.
        change.step->GetParameters(change.oldParameters);
        changes_.append(change);
    }
}

// Repeats the one element for each step, so that the indices match.
ChangeStepCommand::ChangeStepCommand(const QList<CORVStep*>& steps, const CORVStepParam& parameters,
                                     QUndoCommand* parent)
    : ChangeStepCommand(steps, QVector<CORVStepParam>(steps.size(), parameters).toList(), parent)
{
}

void ChangeStepCommand::apply()
{
    for (const Change& change : qAsConst(changes_))
        change.step->SetParameters(change.newParameters);
}

void ChangeStepCommand::revert()
{
    for (const Change& change : qAsConst(changes_))
        change.step->SetParameters(change.oldParameters);
}
