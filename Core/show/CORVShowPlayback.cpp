// The frame of one tick: what CORVShow::Process computes in each tab of the main window.
#include "Core/show/CORVShow.h"

#include <utility>

// Settles playback when the tab changes. Live starts playing, any other tab stops a running scene,
// and a change from a tab that neither played nor recorded reloads the selected step over what was
// tried there.
void CORVShow::EnterMode(int mode)
{
    Q_ASSERT(isReachable());
    // IsRecording depends on mode_, so it has to be asked before the exchange below.
    const bool wasRecording = IsRecording();
    const int previous = std::exchange(mode_, mode);
    if (mode == Live) {
        // What is on stage goes on, also if undo has just disabled it.
        if (previous != Live || !playing_) LeaveDisabledScene();
        Play();
    } else if (playing_) {
        Stop();
    } else if (mode != previous && !wasRecording) {
        HoldSelectedStep();
    }
}

void CORVShow::Play()
{
    Q_ASSERT(isReachable());
    // A second call while playing changes nothing, so a running fade isn't started again from the
    // frame.
    if (!std::exchange(playing_, true)) startFromFrame();
}

void CORVShow::Stop()
{
    Q_ASSERT(isReachable());
    // Cleared before the selection is made again, because the selected step is only loaded onto
    // the fixtures while no scene plays.
    playing_ = false;
    SelectSteps(selectedSteps_);
}

void CORVShow::ContinueFrom(const CORVShow& previous)
{
    CDmxUniverses levels;
    levels.SetFromBuffers(previous.frame_);
    frame_.SetFromUniverses(levels);
}

void CORVShow::LeaveDisabledScene()
{
    // With no enabled scene in the show, the disabled one stays current.
    if (!currentScene_ || currentScene_->IsEnable()) return;
    const QList<CORVScene*> enabled = GetScenes(true);
    if (!enabled.isEmpty()) SetCurrentScene(enabled.first());
}

void CORVShow::startFromFrame()
{
    sceneLevels_.SetFromBuffers(frame_);
    // Only playLive applies the beams' dimmers, so for the editor the frame is already the right
    // start.
    if (mode_ != Live) return;
    // The frame is to go out again after Live has dimmed some lamps.
    for (const CORVFixture* fixture : qAsConst(fixtures_)) {
        if (!fixture->GetOutModeDmx().IsDimmed()) continue;
        for (int i = 0; i < fixture->GetNbChannel(); ++i) {
            const CDmxAddr& address = fixture->GetPatchChannel(i)->address;
            // With a beam at half, a lamp that went out at 100 has to start near 200, so that
            // dimBeams brings it back to 100.
            sceneLevels_.SetValue(address, fixture->GetOutModeDmx().Undimmed(i, sceneLevels_.GetValue(address)));
        }
    }
}

void CORVShow::Process()
{
    Q_ASSERT(isReachable());
    switch (mode_) {
    case Setup:
    case StandAlone:
        outputEditedLevels();
        break;
    case Editor:
        if (playing_)
            playInEditor();
        else
            outputEditedLevels();
        break;
    case Live:
        // Without playing, frame_ isn't touched and the last frame stays.
        if (playing_) playLive();
        break;
    }
}

void CORVShow::outputEditedLevels()
{
    // Free levels go first, since the fixtures' values have to replace whatever lies under them.
    frame_.SetFromUniverses(levels_);
    for (const CORVFixture* fixture : qAsConst(fixtures_))
        frame_.SetValues(fixture->GetAddress(), fixture->GetDmxData(), fixture->GetNbChannel());
}

void CORVShow::playInEditor()
{
    if (!currentScene_) return;
    currentScene_->GetLiveDmxData(*this, sceneLevels_);
    working_ = sceneLevels_;
    outputWorkingLevels();
}

void CORVShow::playLive()
{
    // Asked twice, because the hand-over may make a scene without ticks current. The last frame
    // then stays out.
    const auto isPlayable = [this] { return currentScene_ && currentScene_->GetTotalTicks() > 0; };
    if (!isPlayable()) return;
    handOverToNextScene();
    if (!isPlayable()) return;
    currentScene_->GetLiveDmxData(*this, sceneLevels_);
    // Out modes and dimmers work on this copy. In sceneLevels_ they would enter the start of the
    // next fade and be applied again with each tick.
    working_ = sceneLevels_;
    applyOutModes();
    outputWorkingLevels();
}

void CORVShow::handOverToNextScene()
{
    const QString name = currentScene_->GetNextScene();
    if (!config_.playCycle || name.isEmpty() || !currentScene_->IsLastPassDone()) return;
    // A name that no scene has gives -1, and the current scene goes on.
    const int next = GetSceneIndex(name);
    if (next >= 0) SetCurrentScene(scenes_.at(next));
}

void CORVShow::applyOutModes()
{
    for (const CPatchChannel* channel : qAsConst(outModeChannels_)) {
        // A fixture may have been put on the channel since.
        if (channel->owner) continue;
        const uchar level = outModeLevels_.GetValue(channel->address);
        // A fixed level replaces the scene's, the other kind only raises it: 200 over 120 gives
        // 200, 120 over 200 leaves 200.
        if (channel->outMode == CPatchChannel::FixedLevel || working_.GetValue(channel->address) < level)
            working_.SetValue(channel->address, level);
    }
    for (const CORVFixture* fixture : qAsConst(fixtures_))
        if (fixture->HasOutMode()) applyOutModes(*fixture);
}

void CORVShow::applyOutModes(const CORVFixture& fixture)
{
    // Dimming comes first, so that the out-mode levels set below go out unscaled.
    if (fixture.GetOutModeDmx().IsDimmed()) dimBeams(fixture);
    for (const CPatchChannel* channel : fixture.GetOutModeChannels()) {
        const uchar level = fixture.GetOutModeValue(channel->address);
        if (channel->outMode == CPatchChannel::FixedLevel ||
            (channel->outMode == CPatchChannel::AtLeastLevel && working_.GetValue(channel->address) < level))
            working_.SetValue(channel->address, level);
    }
}

// Scales what the scene sets, by the beams' own dimmers.
void CORVShow::dimBeams(const CORVFixture& fixture)
{
    for (int i = 0; i < fixture.GetNbChannel(); ++i) {
        const CDmxAddr& address = fixture.GetPatchChannel(i)->address;
        working_.SetValue(address, fixture.GetOutModeDmx().Dimmed(i, working_.GetValue(address)));
    }
}

// The fixtures take on what is put out, so that the views show it.
void CORVShow::outputWorkingLevels()
{
    // This pass only fetches memory ahead for the next loop and changes no level.
    for (const CORVFixture* fixture : qAsConst(fixtures_)) {
        fixture->GetDmx().Prefetch();
        for (const CORVFixtureBeam* beam : fixture->GetBeams())
            prefetch(beam);
    }
    for (CORVFixture* fixture : qAsConst(fixtures_))
        if (working_.Contains(fixture->GetAddress())) fixture->SetDmxFromUniverse(working_);
    frame_.SetFromUniverses(working_);
}
