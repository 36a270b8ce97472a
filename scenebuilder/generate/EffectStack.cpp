#include "scenebuilder/generate/EffectStack.h"

#include "Core/show/CORVShow.h"
#include "scenebuilder/effects/EffectLocker.h"
#include "scenebuilder/generate/EffectLayer.h"

namespace {

// More than a year, and room for the phasing above it.
constexpr int kTickLimit = 1 << 30;

} // namespace

void EffectStack::add(EffectLayer* layer)
{
    const EffectLocker locker("EffectStack::add ");
    layers_.append(layer);
}

void EffectStack::remove(EffectLayer* layer)
{
    const EffectLocker locker("EffectStack::remove ");
    layers_.removeOne(layer);
}

void EffectStack::setPaused(Pause reason, bool paused)
{
    const EffectLocker locker("EffectStack::setPaused ");
    pauses_ = paused ? pauses_ | reason : pauses_ & ~reason;
}

void EffectStack::processTask(CORVShow& show)
{
    const EffectLocker locker("EffectStack::processTask ");
    if (pauses_ & Hidden) return;
    const int tick = std::exchange(previewTick_, (previewTick_ + 1) % kTickLimit);
    if (pauses_ || layers_.isEmpty()) return;
    restoreFixtures(show);
    for (EffectLayer* layer : qAsConst(layers_))
        layer->preview(tick);
}

void EffectStack::withdrawPreview(CORVShow& show) const
{
    if (!layers_.isEmpty()) restoreFixtures(show);
}

void EffectStack::restoreFixtures(CORVShow& show)
{
    const EffectLocker locker("EffectStack::restoreFixtures ");
    if (show.GetSelectedSteps().isEmpty()) return;
    const CORVStep& step = *show.GetSelectedSteps().constLast();
    for (CORVFixture* fixture : show.GetFixtures())
        fixture->SetDmx(step.GetFixtureDmx(fixture));
}
