/*
 * Computes steps by letting the layers write into the fixtures' live values, which are swapped out
 * before and put back after. The caller must hold effectMutex during generate, or playback would
 * meet the swapped values. Construct it only after canGenerate returned true, since the
 * constructor dereferences what that checks.
 */
#include "scenebuilder/generate/StepGenerator.h"

#include "Core/show/CORVShow.h"
#include "scenebuilder/generate/EffectLayer.h"

bool StepGenerator::canGenerate(const CORVShow& show)
{
    return show.GetCurrentScene() && show.GetCurrentScene()->GetCurrentStep() && !show.GetSelectedSteps().isEmpty();
}

StepGenerator::StepGenerator(const CORVShow& show, const QList<EffectLayer*>& layers)
    : layers_(layers), base_(*show.GetCurrentScene()->GetCurrentStep())
{
    base_.SetParameters({ORVTime(1), ORVTime(0), CORVStep::kFullDimmer});
    // The fixtures under the effects start from the last selected step, the rest keep the values
    // of the current one.
    const CORVStep& selected = *show.GetSelectedSteps().constLast();
    CFixtureDmxList starts;
    for (const EffectLayer* layer : layers)
        for (const CORVFixtureBeam* beam : layer->beams)
            starts.SetFixtureDmx(selected.GetFixtureDmx(beam->GetFixture()));
    // A fixture may have several beams but needs a single player: a second exchange in generate
    // would save the start values as its live ones.
    for (const CFixtureDmx& start : starts) {
        base_.SetFixtureDmx(start);
        players_.push_back({start, {}, base_.GetFixtureDmx().IndexOf(start.GetFixture())});
    }
}

std::shared_ptr<CORVStep> StepGenerator::generate(int tick, CORVScene* scene)
{
    // Each tick begins at the start values, not at the result of the tick before.
    for (Player& player : players_)
        player.live = std::exchange(player.start.GetFixture()->GetDmx(), player.start);
    for (EffectLayer* layer : qAsConst(layers_)) {
        layer->apply(tick);
        layer->forgetFrame(tick);
    }
    // A copy of the list in which the entries were looked up, so the indices still fit.
    CFixtureDmxList values = base_.GetFixtureDmx();
    for (Player& player : players_)
        values.Replace(player.entry, std::exchange(player.start.GetFixture()->GetDmx(), std::move(player.live)));

    auto step = std::make_shared<CORVStep>(base_);
    step->SetScene(scene);
    step->SetFixtureDmxList(values);
    return step;
}
