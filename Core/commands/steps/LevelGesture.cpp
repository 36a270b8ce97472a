/*
 * Gathers the changes of one movement, shows them at once and turns them into one undo command at
 * its end. Each fixture gets a FixtureGesture at its first change, found again through places_;
 * levels of free channels are kept apart by address. At the end, the new values of each recorded
 * step are computed from these, the command is pushed if it changes something, and the containers
 * are emptied for the next movement. During a trial, recording returns at once and everything
 * stays gathered.
 */
#include "Core/commands/steps/LevelGesture.h"

#include "Core/commands/steps/ChangeDmxLevelCommand.h"
#include "Core/library/CZFLChannel.h"
#include "Core/show/CORVShow.h"
#include "Core/show/ShowHost.h"

#include <QUndoStack>

namespace {

using Change = FixtureGesture::Change;

// Needs a host that has a current show.
CORVShow& show()
{
    return *ShowHost::instance()->currentShow();
}

// The scene would take live values back at once.
bool isOverScene()
{
    return show().IsPlaying() && show().GetMode() == CORVShow::Live;
}

// Null for a channel that isn't coarse, which keepLevel takes as nothing to keep.
const CZFLChannel* fineChannelOf(const CZFLChannel& channel)
{
    return channel.IsCoarse() ? channel.GetPairChannel() : nullptr;
}

} // namespace

LevelGesture& LevelGesture::current()
{
    static LevelGesture gesture;
    return gesture;
}

bool LevelGesture::overridesScene()
{
    return isOverScene() && ShowHost::instance()->allowsLtp();
}

void LevelGesture::set(CORVFixture& fixture, Change change)
{
    auto known = places_.constFind(&fixture);
    if (known == places_.constEnd()) {
        // The size before the insertion is the index of the element appended next: the third
        // fixture gets 2. Both containers must grow and be cleared together.
        known = places_.insert(&fixture, places_.size());
        // Whether the fixture's changes go over a scene is decided here and holds until the
        // gesture is cleared.
        fixtures_.emplace_back(fixture, isOverScene());
    }
    fixtures_[static_cast<size_t>(*known)].set(std::move(change));
}

void LevelGesture::setFader(const CDmxAddr& address, uchar level)
{
    const bool isOver = isOverScene();
    if (CORVFixture* fixture = show().GetFixtureByAddress(address)) {
        const int channel = fixture->GetChannelAt(address);
        setLevel(*fixture, channel, level);
        // Records the fine byte at its live level; otherwise a step would keep its own fine byte
        // beside the new coarse one.
        if (!isOver) keepLevel(*fixture, fineChannelOf(*fixture->GetZFLChannel(channel)));
    } else if (isOver) {
        show().SetOutModeValue(address, level);
    } else {
        show().SetDmxValue(address, level);
        // Kept for the steps, as no FixtureGesture covers a free channel; of several levels for
        // one address the last counts.
        freeLevels_[address] = level;
    }
}

void LevelGesture::setLevel(CORVFixture& fixture, int channel, uchar level)
{
    set(fixture, {Change::Level, channel, level});
}

void LevelGesture::setPreset(CORVFixture& fixture, const CZFLChannel& channel, const CZFLPreset& preset, uchar level)
{
    set(fixture, {Change::Preset, channel.GetIndex(), level, &preset});
}

void LevelGesture::keepLevel(CORVFixture& fixture, const CZFLChannel* channel)
{
    if (channel) setLevel(fixture, channel->GetIndex(), fixture.GetDmxValue(channel));
}

void LevelGesture::setColor(const CORVFixtureBeam& beam, const QColor& color, ColorPart part)
{
    set(*beam.GetFixture(), {Change::Color, beam.GetIndex(), 0, nullptr, {{part, color}}});
}

void LevelGesture::setFaderColor(const CORVFixtureBeam& beam, const QColor& color, ColorPart part)
{
    // Channels that go on following the scene stay dimmed.
    const bool isWithoutDimmer = !isOverScene() || overridesScene();
    set(*beam.GetFixture(), {Change::Color, beam.GetIndex(), 0, nullptr, {{part, color}}, isWithoutDimmer});
}

void LevelGesture::setDimmer(const CORVFixtureBeam& beam, int level)
{
    set(*beam.GetFixture(), {Change::Dimmer, beam.GetIndex(), level});
}

void LevelGesture::setPanTilt(const CORVFixtureBeam& beam, const QPoint& position, PositionPart part)
{
    // A position becomes plain levels, so a later fader on one of these channels replaces that
    // level.
    for (const auto& [channel, level] : beam.GetLevelsOfPanTilt(position, part))
        setLevel(*beam.GetFixture(), channel->GetIndex(), level);
}

void LevelGesture::openBeam(const CORVFixtureBeam& beam)
{
    set(*beam.GetFixture(), {Change::Opening, beam.GetIndex()});
}

void LevelGesture::record()
{
    // Returns without clearing, so the changes wait for the first call after the trial.
    if (trial_) return;
    if (fixtures_.empty() && freeLevels_.empty()) return;
    if (const QList<CORVStep*> steps = show().GetRecordedSteps(); !steps.isEmpty()) {
        QList<CFixtureDmxList> values;
        // One entry a fixture, shared by the whole loop, so that results carry over from one step
        // to the next.
        std::vector<Changed> last(fixtures_.size());
        for (const CORVStep* step : steps)
            values.append(changedValues(*step, last));
        auto command = std::make_unique<ChangeDmxLevelCommand>(steps, values, freeLevels_);
        // The stack takes ownership, and push applies the command at once; a command that isn't
        // pushed is deleted here.
        if (command->changesSteps())
            ShowHost::instance()->undoStack()->push(command.release());
        else
            show().HoldSelectedStep(); // on the way back to its level, a fader may have opened a dimmer
    }
    // Also reached when no step was recorded: the next gesture must take the state before it anew.
    fixtures_.clear();
    places_.clear();
    freeLevels_.clear();
}

void LevelGesture::beginTrial(QObject* dialog)
{
    // Must come before trial_ is set, which would stop it. Colours from before the dialog are then
    // recorded, and dropColors can't take them back.
    record();
    trial_ = dialog;
}

void LevelGesture::dropColors()
{
    for (FixtureGesture& fixture : fixtures_)
        fixture.dropColors();
    // Ended before recording, which would otherwise return at once; what is left to record are the
    // changes other than colours.
    endTrial();
    record();
}

CFixtureDmxList LevelGesture::changedValues(const CORVStep& step, std::vector<Changed>& last) const
{
    CFixtureDmxList changed;
    const CFixtureDmxList::Values values = step.GetFixtureDmx().ValuesOf(places_);
    for (size_t i = 0; i < fixtures_.size(); ++i) {
        const CORVFixture& fixture = fixtures_[i].fixture();
        // The fixture may have left the show during the gesture; the steps then get nothing for
        // it.
        if (!fixture.IsPatched()) continue;
        // A step without values for the fixture starts from its dark levels.
        const CFixtureDmx& before = values[i] ? *values[i] : fixture.GetDarkDmx();
        // Only the last result is kept: steps with the values A, A, B, A compute it three times,
        // for the first, third and fourth.
        if (before.GetOutputData() != last[i].before.GetOutputData()) last[i] = {before, fixtures_[i].changed(before)};
        changed.Append(last[i].after);
    }
    return changed;
}
