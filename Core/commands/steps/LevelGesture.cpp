#include "Core/commands/steps/LevelGesture.h"

#include "Core/commands/steps/ChangeDmxLevelCommand.h"
#include "Core/library/BeamLevels.h"
#include "Core/library/CZFLChannel.h"
#include "Core/show/CORVShow.h"
#include "Core/show/ShowHost.h"

#include <QUndoStack>

#include <algorithm>

namespace {

CORVShow& show()
{
    return *ShowHost::instance()->currentShow();
}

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

CFixtureDmx::Channels LevelGesture::Change::applyTo(CFixtureDmx& values) const
{
    switch (kind) {
    case Level:
        values.SetValue(index, static_cast<uchar>(level));
        break;
    case Preset:
        for (const auto& [channel, wanted] : levelsOfPreset(*values.GetFixture()->GetZFLChannel(index), *preset,
                                                            static_cast<uchar>(level), values.GetOutputData()))
            values.SetValue(channel->GetIndex(), wanted);
        break;
    case Color:
        return values.ChooseBeamColor(color, index);
    case Dimmer:
        values.SetBeamDimmer(level, index);
        break;
    case Opening:
        values.OpenBeam(index);
        break;
    }
    return {};
}

// What a wheel was turned to by one colour stays if it has nothing like the next.
bool LevelGesture::Change::replaces(const Change& earlier) const
{
    const auto isSet = [this](const CZFLChannel* channel) {
        return std::find(colored.begin(), colored.end(), channel) != colored.end();
    };
    return kind == earlier.kind && index == earlier.index &&
           std::all_of(earlier.colored.begin(), earlier.colored.end(), isSet);
}

void LevelGesture::set(CORVFixture& fixture, Change change)
{
    change.colored = change.applyTo(fixture.GetDmx());
    const auto known = places_.constFind(&fixture);
    if (known == places_.constEnd()) {
        places_.insert(&fixture, places_.size());
        fixtures_.push_back({fixture.shared_from_this(), {change}});
        return;
    }
    std::vector<Change>& changes = fixtures_[static_cast<size_t>(*known)].changes;
    const auto isReplaced = [&change](const Change& earlier) { return change.replaces(earlier); };
    changes.erase(std::remove_if(changes.begin(), changes.end(), isReplaced), changes.end());
    changes.push_back(change);
}

void LevelGesture::setFader(const CDmxAddr& address, uchar level)
{
    if (CORVFixture* fixture = show().GetFixtureByAddress(address)) {
        const int channel = fixture->GetChannelAt(address);
        setLevel(*fixture, channel, level);
        keepLevel(*fixture, fineChannelOf(*fixture->GetZFLChannel(channel)));
    } else {
        show().SetDmxValue(address, level);
        freeLevels_[address] = level;
    }
}

void LevelGesture::setLevel(CORVFixture& fixture, int channel, uchar level)
{
    set(fixture, {Change::Level, channel, {}, level});
}

void LevelGesture::setPreset(CORVFixture& fixture, const CZFLChannel& channel, const CZFLPreset& preset, uchar level)
{
    set(fixture, {Change::Preset, channel.GetIndex(), {}, level, {}, &preset});
}

void LevelGesture::keepLevel(CORVFixture& fixture, const CZFLChannel* channel)
{
    if (channel) setLevel(fixture, channel->GetIndex(), fixture.GetDmxValue(channel));
}

void LevelGesture::setColor(const CORVFixtureBeam& beam, const QColor& color)
{
    set(*beam.GetFixture(), {Change::Color, beam.GetIndex(), color, 0});
}

void LevelGesture::setDimmer(const CORVFixtureBeam& beam, int level)
{
    set(*beam.GetFixture(), {Change::Dimmer, beam.GetIndex(), {}, level});
}

void LevelGesture::setPanTilt(CORVFixtureBeam& beam, const QPoint& position, Axes axes)
{
    const QPoint now = beam.GetPanTilt();
    beam.SetPanTilt(axes & Pan ? position.x() : now.x(), axes & Tilt ? position.y() : now.y());
    CORVFixture& fixture = *beam.GetFixture();
    const CZFLBeam::PanTilt& channels = beam.GetPanTiltChannels();
    const bool isSwapped = fixture.IsSwapPanTilt();
    for (const auto& [axis, channel] :
         {std::pair{isSwapped ? Tilt : Pan, channels.pan}, {isSwapped ? Pan : Tilt, channels.tilt}})
        if (channel && (axes & axis)) {
            keepLevel(fixture, channel);
            keepLevel(fixture, fineChannelOf(*channel));
        }
}

void LevelGesture::openBeam(const CORVFixtureBeam& beam)
{
    set(*beam.GetFixture(), {Change::Opening, beam.GetIndex(), {}, 0});
}

void LevelGesture::record()
{
    if (fixtures_.empty() && freeLevels_.empty()) return;
    if (const QList<CORVStep*> steps = show().GetRecordedSteps(); !steps.isEmpty()) {
        QList<CFixtureDmxList> values;
        std::vector<Changed> last(fixtures_.size());
        for (const CORVStep* step : steps)
            values.append(changedValues(*step, last));
        auto command = std::make_unique<ChangeDmxLevelCommand>(steps, values, freeLevels_);
        if (command->changesSteps())
            ShowHost::instance()->undoStack()->push(command.release());
        else
            show().HoldSelectedStep(); // on the way back to its level, a fader may have opened a dimmer
    }
    fixtures_.clear();
    places_.clear();
    freeLevels_.clear();
}

CFixtureDmxList LevelGesture::changedValues(const CORVStep& step, std::vector<Changed>& last) const
{
    CFixtureDmxList changed;
    const CFixtureDmxList::Values values = step.GetFixtureDmx().ValuesOf(places_);
    for (size_t i = 0; i < fixtures_.size(); ++i) {
        if (!fixtures_[i].fixture->IsPatched()) continue;
        const CFixtureDmx& before = values[i] ? *values[i] : fixtures_[i].fixture->GetDarkDmx();
        const bool isShared = before.GetOutputData() == last[i].before.GetOutputData();
        if (!isShared) {
            last[i] = {before, before};
            for (const Change& change : fixtures_[i].changes)
                change.applyTo(last[i].after);
        }
        changed.Append(last[i].after);
    }
    return changed;
}
