#include "scenebuilder/generate/StepGenerator.h"

#include "Core/show/CORVShow.h"
#include "scenebuilder/generate/EffectLayer.h"

bool StepGenerator::canGenerate(const CORVShow& show)
{
    return show.GetCurrentScene() && show.GetCurrentScene()->GetCurrentStep() && !show.GetSelectedSteps().isEmpty();
}

StepGenerator::StepGenerator(const CORVShow& show, const QList<EffectLayer*>& layers)
    : layers_(layers), working_(show.GetCurrentScene()->GetCurrentStep()->GetFixtureDmx())
{
    const CORVStep& selected = *show.GetSelectedSteps().constLast();
    for (const EffectLayer* layer : layers)
        for (const CORVFixtureBeam* beam : layer->beams)
            start_.SetFixtureDmx(selected.GetFixtureDmx(beam->GetFixture()));
}

std::unique_ptr<CORVStep> StepGenerator::generate(int tick, CORVScene* scene)
{
    std::vector<CFixtureDmx> live;
    live.reserve(start_.GetCount());
    for (const CFixtureDmx& values : start_)
        live.push_back(std::exchange(values.GetFixture()->GetDmx(), values));
    for (EffectLayer* layer : qAsConst(layers_))
        layer->apply(tick);
    for (const CFixtureDmx& values : live)
        working_.SetFixtureDmx(std::exchange(values.GetFixture()->GetDmx(), values));

    auto step = std::make_unique<CORVStep>(scene);
    step->SetWaitTime(ORVTime(0));
    step->SetFadeTime(ORVTime(1));
    step->SetFixtureDmxList(working_);
    return step;
}
