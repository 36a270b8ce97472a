/*
 * Collects what a hand changes on one fixture and plays it onto levels. A new change absorbs an
 * earlier one of its kind and index, goes to the end of the list and is shown at once, in the live
 * values or, over a scene, in the out-mode levels. For a step, the whole list is replayed on the
 * step's own values, so the order of the list is the order of effect.
 */
#include "Core/commands/steps/FixtureGesture.h"

#include "Core/commands/steps/LevelGesture.h"
#include "Core/library/BeamLevels.h"
#include "Core/library/CZFLChannel.h"
#include "Core/patch/CORVFixture.h"

#include <algorithm>

namespace {

using Colors = std::vector<std::pair<ColorPart, QColor>>;

// Successive movements of one part are one.
void append(Colors& colors, const Colors& moved)
{
    for (const auto& [part, color] : moved) {
        if (part == ColorPart::Whole) colors.clear();
        // Once the gesture has a colour, a picker that passes black lights no other lamps.
        if (part == ColorPart::Light && !colors.empty()) continue;
        // Only neighbours merge, because each part is moved on the result of those before it: for
        // two parts A and B other than the two above, A, A, B, A becomes A, B, A.
        if (!colors.empty() && colors.back().first == part) colors.pop_back();
        colors.emplace_back(part, color);
    }
}

// What goes out now, as out-mode levels: the colours that the scene shows can be changed in part, too.
CFixtureDmx shownLevels(const CORVFixture& fixture)
{
    // A copy: channels at a fixed level keep their out-mode level in it, the others get their live
    // one.
    CFixtureDmx levels = fixture.GetOutModeDmx();
    for (int i = 0; i < fixture.GetNbChannel(); ++i)
        if (fixture.GetPatchChannel(i)->outMode != CPatchChannel::FixedLevel)
            levels.SetValueOnly(i, fixture.GetDmxValue(i));
    return levels;
}

} // namespace

FixtureGesture::FixtureGesture(CORVFixture& fixture, bool isOverScene)
    : fixture_(fixture.shared_from_this()), isOverScene_(isOverScene),
      before_(isOverScene ? shownLevels(fixture) : fixture.GetDmx())
{
    // Live values can be restored from before_ alone; out modes also need the mode of each channel
    // and the out-mode levels.
    if (!isOverScene) return;
    outModeLevelsBefore_ = fixture.GetOutModeDmx();
    for (int i = 0; i < fixture.GetNbChannel(); ++i)
        outModesBefore_.push_back(fixture.GetPatchChannel(i)->outMode);
}

void FixtureGesture::set(Change change)
{
    const auto isSame = [&change](const Change& earlier) {
        return earlier.kind == change.kind && earlier.index == change.index;
    };
    // The earlier change leaves the list and hands its colours on, so the new one acts last. A
    // fader that goes from 10 to 200 leaves one Level change of 200.
    if (const auto earlier = std::find_if(changes_.begin(), changes_.end(), isSame); earlier != changes_.end()) {
        append(earlier->colors, change.colors);
        change.colors = std::move(earlier->colors);
        changes_.erase(earlier);
    }
    changes_.push_back(std::move(change));
    // The parameter has been moved from, so the change is read from the list.
    show(changes_.back());
}

void FixtureGesture::dropColors()
{
    const auto isColor = [](const Change& change) { return change.kind == Change::Color; };
    // The colours go first, so that the replay at the end shows only what remains.
    changes_.erase(std::remove_if(changes_.begin(), changes_.end(), isColor), changes_.end());
    if (isOverScene_) {
        fixture_->ClearOutMode();
        for (int i = 0; i < fixture_->GetNbChannel(); ++i)
            if (const int outMode = outModesBefore_[static_cast<size_t>(i)]) {
                fixture_->GetPatchChannel(i)->outMode = outMode;
                fixture_->AddOutModeChannel(fixture_->GetPatchChannel(i));
            }
        // Assigned after the modes, so that the levels end as they were, whatever the calls above
        // do to them.
        fixture_->GetOutModeDmx() = outModeLevelsBefore_;
        fixture_->UpdateHasOutMode();
    } else {
        fixture_->SetDmx(before_);
    }
    // The state from before the gesture is back, without the other changes too, so these are laid
    // on it again in their order.
    for (const Change& change : changes_)
        show(change);
}

CFixtureDmx FixtureGesture::changed(const CFixtureDmx& values) const
{
    CFixtureDmx after = values;
    // Each change builds on the result of the last one, but a colour also gets the untouched
    // values to start from.
    for (const Change& change : changes_)
        apply(change, after, values);
    return after;
}

CFixtureDmx::Channels FixtureGesture::apply(const Change& change, CFixtureDmx& values, const CFixtureDmx& before)
{
    // Stays empty for levels, presets and openings; over a scene, those returned are the
    // candidates for an out mode.
    CFixtureDmx::Channels channels;
    switch (change.kind) {
    case Change::Level:
        values.SetValue(change.index, static_cast<uchar>(change.level));
        break;
    case Change::Preset:
        for (const auto& [channel, level] :
             levelsOfPreset(*values.GetFixture()->GetZFLChannel(change.index), *change.preset,
                            static_cast<uchar>(change.level), values.GetOutputData()))
            values.SetValue(channel->GetIndex(), level);
        break;
    case Change::Color: {
        // Works on copies, so that a colour that moves no channel can be given up at the end
        // without a trace in the values.
        CFixtureDmx start = before;
        CFixtureDmx colored = values;
        // Both copies are converted, so that the colour taken from one fits the other.
        if (change.isWithoutDimmer) {
            start.TakeDimmerIntoColor(change.index);
            colored.TakeDimmerIntoColor(change.index);
        }
        // Goes back to the colour from before the gesture and then moves all parts again, so the
        // result doesn't depend on the colours shown on the way.
        colored.CopyBeamColor(start, change.index);
        for (const auto& [part, color] : change.colors)
            for (const CZFLChannel* channel : colored.MoveBeamColor(color, part, change.index))
                channels.append(channel);
        // A lamp that stays dark keeps its dimmer.
        if (!change.isWithoutDimmer || !channels.isEmpty()) values = colored;
        break;
    }
    case Change::Dimmer:
        return values.SetBeamDimmer(change.level, change.index);
    case Change::Opening:
        values.OpenBeam(change.index);
        break;
    }
    return channels;
}

void FixtureGesture::show(const Change& change)
{
    if (isOverScene_)
        layOverScene(change);
    else
        apply(change, fixture_->GetDmx(), before_);
}

void FixtureGesture::layOverScene(const Change& change)
{
    const auto follows = [this](int channel) {
        return LevelGesture::overridesScene() ||
               fixture_->GetPatchChannel(channel)->outMode != CPatchChannel::NoOutMode;
    };
    CFixtureDmx::Channels channels;
    switch (change.kind) {
    case Change::Level:
        if (follows(change.index)) fixture_->SetOutModeValue(change.index, static_cast<short>(change.level));
        break;
    case Change::Preset:
        if (follows(change.index))
            fixture_->SetOutModePreset(*fixture_->GetZFLChannel(change.index), *change.preset,
                                       static_cast<uchar>(change.level));
        break;
    case Change::Color:
    case Change::Dimmer:
        // The levels of the whole colour or dimmer are written to the out-mode values, but only
        // channels that follow are then added to the out mode.
        for (const CZFLChannel* channel : apply(change, fixture_->GetOutModeDmx(), before_))
            if (follows(channel->GetIndex())) channels.append(channel);
        fixture_->AddToOutMode(channels);
        break;
    // Over a scene an opening stays in the list and sets no out mode.
    case Change::Opening:
        break;
    }
}
