/*
 * Keeps the light of a step in two layers, levels_ for free channels and fixtures_ for the values
 * of fixtures, and lays them over each other when the whole picture is asked for. The step's
 * dimmer is applied only then, so the stored values stay undimmed. Merging compares these finished
 * pictures and folds the times of dropped steps into the one that is kept. GiveLevelsToFixtures
 * moves light from the first layer to the second where a fixture covers it.
 */
#include "Core/show/CORVStep.h"

#include "Core/patch/CORVFixture.h"
#include "Core/patch/DmxLevels.h"
#include "Core/show/CORVShow.h"

#include <algorithm>

CORVStep::CORVStep(CORVScene* scene) : waitTime_(kDefaultWaitTicks), scene_(scene) {}

// The scene isn't taken over: this step stays where it belongs.
void CORVStep::Copy(const CORVStep& other)
{
    fadeTime_ = other.fadeTime_;
    waitTime_ = other.waitTime_;
    dimmer_ = other.dimmer_;
    levels_ = other.levels_;
    if (fixtures_.IsEmpty()) {
        fixtures_ = other.fixtures_;
        return;
    }
    for (const CFixtureDmx& values : other.fixtures_)
        fixtures_.SetFixtureDmx(values);
}

CDmxUniverses CORVStep::GetDmxData() const
{
    CDmxUniverses levels;
    GetDmxData(levels);
    return levels;
}

void CORVStep::GetDmxData(CDmxUniverses& levels) const
{
    for (const CFixtureDmx& values : fixtures_) {
        values.Prefetch();
        prefetch(values.GetFixture());
    }
    // Replaces all that the caller's object held, so one object can serve for many steps, as in
    // mergeSimilarSteps.
    levels = levels_;
    for (const CFixtureDmx& values : fixtures_) {
        const CORVFixture& fixture = *values.GetFixture();
        // A fixture that isn't patched has no place in the universes, though its values may still
        // be here.
        if (!fixture.IsPatched()) continue;
        levels.SetValues(fixture.GetAddress(), values.GetOutputData(), values.GetNbChannel());
        if (dimmer_ == kFullDimmer) continue;
        // Only intensity channels are scaled, rounding down: 255 at a dimmer of 50 gives 127. Free
        // channels are never dimmed.
        for (int i = 0; i < values.GetNbChannel(); ++i)
            if (fixture.GetPatchChannel(i)->IsIntensity())
                levels.SetValue(fixture.GetAddress() + i,
                                static_cast<uchar>(values.GetOutputValue(i) * dimmer_ / kFullDimmer));
    }
}

uchar CORVStep::GetDmxValue(const CDmxAddr& address) const
{
    // A patched fixture that covers the address answers even with 0, and the free level is not
    // looked at.
    for (const CFixtureDmx& values : fixtures_)
        if (values.GetFixture()->IsPatched() && values.GetFixture()->ContainsAddress(address))
            return values.GetOutputValue(address);
    return levels_.GetValue(address);
}

void CORVStep::SetDmxValue(const CDmxAddr& address, uchar level, CORVFixture* fixture)
{
    if (fixture)
        fixtures_.EntryOf(fixture).SetValue(address, level);
    else
        levels_.SetValue(address, level);
}

const CFixtureDmx& CORVStep::GetFixtureDmx(const CORVFixture* fixture) const
{
    const CFixtureDmx* own = fixtures_.Find(fixture);
    return own ? *own : fixture->GetDarkDmx();
}

void CORVStep::SetFixtureValues(CORVFixture* fixture, const uchar* levels, int count)
{
    CFixtureDmx& values = fixtures_.EntryOf(fixture);
    values.SetValues(levels, count);
    // Comes after the levels, so that the colour follows the new ones.
    values.UpdateBeamColor();
}

void CORVStep::SetFixtureDimmer(const CFixtureDmx& values, int beam)
{
    // Without an entry the step takes all the given values, levels included. With one, only this
    // beam's dimmer changes.
    if (fixtures_.IndexOf(values.GetFixture()) < 0)
        fixtures_.SetFixtureDmx(values);
    else
        fixtures_.SetFixtureDimmer(values.GetFixture(), values.GetBeamDimmer(beam), beam);
}

void CORVStep::GetParameters(CORVStepParam& parameters) const
{
    parameters = {fadeTime_, waitTime_, dimmer_};
}

void CORVStep::SetParameters(const CORVStepParam& parameters)
{
    fadeTime_ = parameters.fadeTime;
    waitTime_ = parameters.waitTime;
    // Checked once both times are set, since either alone may be zero.
    if (GetTotalTicks() == 0) waitTime_ = ORVTime(1);
    SetDimmer(parameters.dimmer);
}

// Each step is compared with the first of its run, not with its neighbour. With a tolerance of 2,
// levels of 100, 101, 102 and 103 make two runs, the second starting at 103. A first step with
// fade 10 and wait 25, then an equal one of 35 ticks and a similar one of 20, becomes fade 30 and
// wait 60.
CORVStepList mergeSimilarSteps(CORVStepList steps, uchar tolerance)
{
    if (steps.size() < 2) return steps;

    CORVStepList merged;
    CDmxUniverses keptLevels;
    CDmxUniverses levels;
    ORVTime fade;
    ORVTime wait;
    const auto finishRun = [&] {
        merged.back()->SetFadeTime(fade);
        merged.back()->SetWaitTime(wait);
    };
    for (std::shared_ptr<CORVStep>& step : steps) {
        step->GetDmxData(levels);
        // Equal levels also pass the test with the tolerance, so this one has to come first.
        if (!merged.empty() && levels.IsSimilar(keptLevels, 0)) {
            wait = wait.addTicks(step->GetTotalTicks());
        } else if (!merged.empty() && levels.IsSimilar(keptLevels, tolerance)) {
            fade = fade.addTicks(step->GetTotalTicks());
        } else {
            if (!merged.empty()) finishRun();
            fade = step->GetFadeTime();
            wait = step->GetWaitTime();
            keptLevels = levels;
            merged.push_back(std::move(step));
        }
    }
    // No later step closes the last run. There is one, since shorter lists have returned above.
    finishRun();
    return merged;
}

void CORVStep::GiveLevelsToFixtures(const CORVShow& show)
{
    constexpr uchar kDarkUniverse[CDmxAddr::kChannelsPerUniverse]{};
    // Taken before the loop adds entries. With fixtures_ itself, a fixture lit on two free
    // channels would get the first level, then count as having its own values and lose the second.
    const CFixtureDmxList ownValues = fixtures_;
    const CDmxUniverses before = levels_;
    for (int universe = 0; universe < before.GetCount(); ++universe) {
        const uchar* levels = before.GetUniverse(universe);
        if (isSimilarLevels(levels, kDarkUniverse, CDmxAddr::kChannelsPerUniverse, 0)) continue;
        for (int i = 0; i < CDmxAddr::kChannelsPerUniverse; ++i) {
            if (levels[i] == 0) continue;
            // Addresses count from 1 through all universes: with 512 channels in each, the first
            // of universe 1 is 513.
            const CDmxAddr address(universe * CDmxAddr::kChannelsPerUniverse + i + 1);
            CORVFixture* fixture = show.GetFixtureByAddress(address);
            if (!fixture) continue;
            // The fixture's own values in the step take precedence.
            if (!ownValues.Find(fixture)) fixtures_.SetFixtureValue(fixture, address, levels[i]);
            // Cleared also where the fixture's own values won, so that no free level stays under a
            // fixture.
            levels_.SetValue(address, 0);
        }
    }
}
