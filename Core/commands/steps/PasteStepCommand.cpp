/*
 * Copies the clipboard's steps, gives the copies levels for the show's fixtures and leaves the
 * insertion to the base class. The clipboard's own steps stay untouched.
 */
#include "Core/commands/steps/PasteStepCommand.h"

#include "Core/show/CORVShow.h"
#include "support/QtTralex.h"

PasteStepCommand::PasteStepCommand(CORVScene* scene, const QList<CORVStep*>& clipboard, int position,
                                   QUndoCommand* parent)
    : StepListCommand({"PasteStepCommand::redo", "PasteStepCommand::undo"}, QtTralex::tr("Paste Step(s)"), scene,
                      parent)
{
    CORVStepList copies;
    for (const CORVStep* step : clipboard) {
        copies.push_back(std::make_unique<CORVStep>(*step));
        // Fixtures may have been patched since it was copied.
        copies.back()->GiveLevelsToFixtures(show());
    }
    // Position 2 inserts from 3 on; -1 becomes 0, the start, and not the negative value that means
    // the end.
    setInserted(std::move(copies), position + 1);
}
