/*
 * Passes the steps and their new values to the base class under its own text and holder names. The
 * form for a single step wraps both in lists of one, so there is only one path.
 */
#include "Core/commands/steps/ChangeDimmerCommand.h"

#include "support/QtTralex.h"

ChangeDimmerCommand::ChangeDimmerCommand(const QList<CORVStep*>& steps, const QList<CFixtureDmxList>& values,
                                         QUndoCommand* parent)
    : StepValuesCommand({"ChangeDimmerCommand::redo", "ChangeDimmerCommand::undo"}, QtTralex::tr("Change dimmer"),
                        steps, values, {}, parent)
{
}

ChangeDimmerCommand::ChangeDimmerCommand(CORVStep* step, const CFixtureDmxList& values, QUndoCommand* parent)
    : ChangeDimmerCommand(QList<CORVStep*>{step}, QList<CFixtureDmxList>{values}, parent)
{
}
