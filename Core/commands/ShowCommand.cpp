/*
 * Runs redo and undo along one path: lock, do the change, hold the selected step, then ask for the
 * refresh that the command chose.
 */
#include "Core/commands/ShowCommand.h"

#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "Core/show/ShowHost.h"

// There has to be a current show. Pending changes are finished here because this runs before the
// derived constructors, which record the old state.
ShowCommand::ShowCommand(const Holders& holders, Refresh refresh, const QString& text, QUndoCommand* parent)
    : QUndoCommand(text, parent), show_(*ShowHost::instance()->currentShow()), holders_(holders), refresh_(refresh)
{
    // Only the commands that record levels refresh nothing.
    if (refresh != Refresh::Nothing) ShowHost::instance()->finishChanges();
}

void ShowCommand::redo()
{
    run(holders_.redo, &ShowCommand::apply);
}

void ShowCommand::undo()
{
    run(holders_.undo, &ShowCommand::revert);
}

void ShowCommand::run(const char* holder, void (ShowCommand::*change)())
{
    // Lives until the end of the function, so it covers HoldSelectedStep() as well as the change.
    const QORVTimerLocker locker(holder);
    (this->*change)();
    show_.HoldSelectedStep();
    if (refresh_ == Refresh::All)
        QORVTimerLocker::afterwards([] { ShowHost::instance()->refreshAll(); });
    else if (refresh_ == Refresh::View)
        QORVTimerLocker::afterwards([] { ShowHost::instance()->refreshView(); });
}
