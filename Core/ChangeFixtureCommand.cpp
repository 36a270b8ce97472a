/*
 * Records the fixture's present parameters at construction, before the first redo, so that undo
 * can put back name, position and shortcut. The address is not changed.
 */
#include "Core/ChangeFixtureCommand.h"

#include "support/QtTralex.h"

ChangeFixtureCommand::ChangeFixtureCommand(CORVFixture* fixture, const CORVFixtureParam& parameters,
                                           QUndoCommand* parent)
    : ShowCommand({"ChangeFixtureCommand::redo", "ChangeFixtureCommand::undo"}, Refresh::All,
                  QtTralex::tr("Change %1").arg(fixture->GetName()), parent),
      fixture_(fixture), newParameters_(parameters)
{
    fixture->GetParameters(oldParameters_);
}
