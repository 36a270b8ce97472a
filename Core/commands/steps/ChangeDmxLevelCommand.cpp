/*
 * Passes steps, fixture values and free levels on to the base class, which does the whole
 * exchange; just the names and the text are set here.
 */
#include "Core/commands/steps/ChangeDmxLevelCommand.h"

#include "support/QtTralex.h"

ChangeDmxLevelCommand::ChangeDmxLevelCommand(const QList<CORVStep*>& steps, const QList<CFixtureDmxList>& values,
                                             const FreeLevels& freeLevels, QUndoCommand* parent)
    : StepValuesCommand({"ChangeDmxLevelCommand::redo", "ChangeDmxLevelCommand::undo"},
                        QtTralex::tr("Change dmx level"), steps, values, freeLevels, parent)
{
}

// A single step is a list of one, without free levels.
ChangeDmxLevelCommand::ChangeDmxLevelCommand(CORVStep* step, const CFixtureDmxList& values, QUndoCommand* parent)
    : ChangeDmxLevelCommand(QList<CORVStep*>{step}, QList<CFixtureDmxList>{values}, {}, parent)
{
}
