/*
 * Turns a change of values into one undoable command for the selected steps. Each step's values
 * are copied, the callback alters the copy once per beam, and the command gets steps and copies
 * together. recordLiveValues() goes the same way with a callback that takes over the fixture's
 * present values.
 */
#include "scenebuilder/panels/presets/Recording.h"

#include "Core/commands/steps/ChangeDmxLevelCommand.h"
#include "Core/show/CORVShow.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"

#include <QUndoStack>

bool isRecording()
{
    const int tab = theApp()->getCurrentTab();
    return (tab == SetupTab || tab == EditorTab) && !theApp()->currentShow()->IsPlaying();
}

void recordIntoSteps(const QList<CORVFixtureBeam*>& beams,
                     const std::function<void(const CORVFixtureBeam&, CFixtureDmxList&)>& change)
{
    if (beams.isEmpty() || !isRecording()) return;
    const QList<CORVStep*> steps = theApp()->currentShow()->GetSelectedSteps();
    QList<CFixtureDmxList> copies;
    for (const CORVStep* step : steps) {
        CFixtureDmxList values = step->GetFixtureDmx();
        for (const CORVFixtureBeam* beam : beams) {
            // The copy gets an entry for a fixture it lacks before the callback works on it.
            if (!values.Find(beam->GetFixture())) values.SetFixtureDmx(step->GetFixtureDmx(beam->GetFixture()));
            change(*beam, values);
        }
        // copies[i] belongs to steps[i].
        copies.append(values);
    }
    if (!steps.isEmpty()) theApp()->undoStack()->push(new ChangeDmxLevelCommand(steps, copies));
}

void recordLiveValues(const QList<CORVFixtureBeam*>& beams)
{
    recordIntoSteps(beams, [](const CORVFixtureBeam& beam, CFixtureDmxList& values) {
        values.SetFixtureDmx(beam.GetFixture()->GetDmx());
    });
}
