// How changes made in the scene builder get into the selected steps. With the playback mutex held.
#pragma once

#include <QList>

#include <functional>

class CFixtureDmxList;
class CORVFixtureBeam;

// In the Setup and Editor tabs, unless a scene plays: what that puts out must not get into its steps.
bool isRecording();

// While recording: lets `change` work on a copy of each selected step's values for each beam, and pushes the copies as
// one undo command.
void recordIntoSteps(const QList<CORVFixtureBeam*>& beams,
                     const std::function<void(const CORVFixtureBeam&, CFixtureDmxList&)>& change);
// The same with all live values of the beams' fixtures.
void recordLiveValues(const QList<CORVFixtureBeam*>& beams);
