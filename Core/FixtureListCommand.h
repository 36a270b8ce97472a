// Base of the commands that put fixtures into the show or take them out. The fixtures' values in steps and their beams
// in groups stay where they are and count whenever the fixture is in the show.
#pragma once

#include "Core/ShowCommand.h"

#include <QList>

class CORVFixture;

class FixtureListCommand : public ShowCommand
{
protected:
    using ShowCommand::ShowCommand;

    // A fixture whose channels are taken stays out, and the user is told.
    void insertFixtures();
    void deleteFixtures();
    void warnAboutRoom() const;

    QList<CORVFixture*> fixtures_;
};
