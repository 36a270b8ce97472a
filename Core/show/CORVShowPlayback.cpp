// The frame of one tick: what CORVShow::Process computes in each tab of the main window.
#include "Core/show/CORVShow.h"

void CORVShow::Process()
{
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
        if (playing_) playLive();
        break;
    }
}

void CORVShow::outputEditedLevels()
{
    frame_.SetFromUniverses(levels_);
    for (const CORVFixture* fixture : qAsConst(fixtures_))
        frame_.SetValues(fixture->GetAddress(), fixture->GetDmxData(), fixture->GetNbChannel());
}

void CORVShow::playInEditor()
{
    if (!currentScene_) return;
    currentScene_->GetLiveDmxData(fixtures_, working_);
    outputWorkingLevels();
}

void CORVShow::playLive()
{
    const auto isPlayable = [this] { return currentScene_ && currentScene_->GetTotalTicks() > 0; };
    if (!isPlayable()) return;
    handOverToNextScene();
    if (!isPlayable()) return;
    currentScene_->GetLiveDmxData(fixtures_, working_);
    applyOutModes();
    outputWorkingLevels();
}

void CORVShow::handOverToNextScene()
{
    const QString name = currentScene_->GetNextScene();
    if (!config_.playCycle || name.isEmpty() || !currentScene_->IsLastPassDone()) return;
    const int next = GetSceneIndex(name);
    if (next >= 0) SetCurrentScene(scenes_.at(next));
}

void CORVShow::applyOutModes()
{
    for (const CPatchChannel* channel : qAsConst(outModeChannels_)) {
        // A fixture may have been put on the channel since.
        if (channel->owner) continue;
        const uchar level = outModeLevels_.GetValue(channel->address);
        if (channel->outMode == CPatchChannel::FixedLevel || working_.GetValue(channel->address) < level)
            working_.SetValue(channel->address, level);
    }
    for (const CORVFixture* fixture : qAsConst(fixtures_))
        if (fixture->HasOutMode()) applyOutModes(*fixture);
}

void CORVShow::applyOutModes(const CORVFixture& fixture)
{
    for (const CPatchChannel* channel : fixture.GetOutModeChannels()) {
        // Not the out-mode output: the beam dimmers, which are in it already, follow below.
        const uchar level = fixture.GetOutModeDmx().GetRequestedValue(fixture.GetChannelAt(channel->address));
        if (channel->outMode == CPatchChannel::FixedLevel ||
            (channel->outMode == CPatchChannel::AtLeastLevel && working_.GetValue(channel->address) < level))
            working_.SetValue(channel->address, level);
    }
    // The dimmer of every beam counts for all intensity channels of the fixture.
    for (const CORVFixtureBeam* beam : fixture.GetBeams()) {
        const int dimmer = beam->GetOutModeDimmer();
        if (dimmer == 255) continue;
        for (int i = 0; i < fixture.GetNbChannel(); ++i) {
            const CPatchChannel& channel = *fixture.GetPatchChannel(i);
            if (channel.IsIntensity())
                working_.SetValue(channel.address,
                                  static_cast<uchar>(working_.GetValue(channel.address) * (dimmer / 255.0)));
        }
    }
}

// The fixtures take on what is put out, so that the views show it.
void CORVShow::outputWorkingLevels()
{
    for (const CORVFixture* fixture : qAsConst(fixtures_)) {
        fixture->GetDmx().Prefetch();
        for (const CORVFixtureBeam* beam : fixture->GetBeams())
            prefetch(beam);
    }
    for (CORVFixture* fixture : qAsConst(fixtures_))
        if (working_.Contains(fixture->GetAddress())) fixture->SetDmxFromUniverse(working_);
    frame_.SetFromUniverses(working_);
}
