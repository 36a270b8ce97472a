/*
 * Only hands the fixtures to the base class, whose list serves both taking them out and putting
 * them back.
 */
#include "Core/DeleteFixtureCommand.h"

#include "support/QtTralex.h"

DeleteFixtureCommand::DeleteFixtureCommand(const QList<CORVFixture*>& fixtures, QUndoCommand* parent)
    : FixtureListCommand({"DeleteFixtureCommand::redo", "DeleteFixtureCommand::undo"}, Refresh::All,
                         QtTralex::tr("Delete Fixture(s)"), parent)
{
    fixtures_ = fixtures;
}
