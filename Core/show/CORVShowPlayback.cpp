// The frame of one tick: what CORVShow::Process computes in each tab of the main window.
#include "Core/library/CZFLChannel.h"
#include "Core/show/CORVShow.h"

#include <algorithm>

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
    if (fixture.GetOutModeDmx().IsDimmed()) dimBeams(fixture);
    for (const CPatchChannel* channel : fixture.GetOutModeChannels()) {
        const uchar level = fixture.GetOutModeValue(channel->address);
        if (channel->outMode == CPatchChannel::FixedLevel ||
            (channel->outMode == CPatchChannel::AtLeastLevel && working_.GetValue(channel->address) < level))
            working_.SetValue(channel->address, level);
    }
}

// Scales what the scene sets, by the beams' own dimmers. The darkest beam counts for a channel that several share.
void CORVShow::dimBeams(const CORVFixture& fixture)
{
    QVarLengthArray<int, 64> dimmers(fixture.GetNbChannel());
    std::fill(dimmers.begin(), dimmers.end(), CFixtureDmx::kFullDimmer);
    for (const CORVFixtureBeam* beam : fixture.GetBeams())
        for (const CZFLChannel* channel : beam->GetChannels())
            dimmers[channel->GetIndex()] = std::min(dimmers[channel->GetIndex()], beam->GetOutModeDimmer());
    for (int i = 0; i < dimmers.size(); ++i) {
        const CPatchChannel& channel = *fixture.GetPatchChannel(i);
        if (channel.IsIntensity())
            working_.SetValue(channel.address, CFixtureDmx::Dimmed(working_.GetValue(channel.address), dimmers[i]));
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
