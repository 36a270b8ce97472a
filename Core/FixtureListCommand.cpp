/*
 * Puts the listed fixtures into the show or takes them out, and leaves the list unchanged for the
 * next undo or redo. One refused fixture brings a warning but does not stop the others.
 */
#include "Core/FixtureListCommand.h"

#include "Core/CORVShow.h"
#include "Core/ShowHost.h"
#include "support/QtTralex.h"

void FixtureListCommand::insertFixtures()
{
    for (CORVFixture* fixture : qAsConst(fixtures_))
        if (!show().InsertFixture(fixture)) warnAboutRoom();
}

void FixtureListCommand::deleteFixtures()
{
    for (CORVFixture* fixture : qAsConst(fixtures_))
        show().DeleteFixture(fixture);
}

void FixtureListCommand::warnAboutRoom() const
{
    ShowHost::instance()->warn(QtTralex::tr("Error"), QtTralex::tr("Not enough free adresses to insert all fixtures"));
}
