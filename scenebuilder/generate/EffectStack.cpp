/*
 * Applies the layers to the live values once per tick, starting afresh from the selected step. The
 * lock is taken again by functions called under it, so it has to be recursive.
 */
#include "scenebuilder/generate/EffectStack.h"

#include "Core/show/CORVShow.h"
#include "app/ORV.h"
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
    // Once the lock is obtained, no tick is still using the layer.
    const EffectLocker locker("EffectStack::remove ");
    layers_.removeOne(layer);
}

void EffectStack::setPaused(Pause reason, bool paused)
{
    const EffectLocker locker("EffectStack::setPaused ");
    // One bit per reason: ending Generating while Hidden is set still leaves the preview paused.
    pauses_ = paused ? pauses_ | reason : pauses_ & ~reason;
}

void EffectStack::setChannelsChanged(bool changing)
{
    const EffectLocker locker("EffectStack::setChannelsChanged ");
    // Must precede setPaused: with the pause set, withdrawPreview does nothing. For the same
    // reason the call with false keeps the changes made by hand.
    withdrawPreview();
    setPaused(ChannelsChanged, changing);
}

void EffectStack::processTask()
{
    const EffectLocker locker("EffectStack::processTask ");
    // While hidden the tick stands still; under the other pauses it counts on.
    if (pauses_ & Hidden) return;
    const int tick = std::exchange(previewTick_, (previewTick_ + 1) % kTickLimit);
    if (pauses_ || layers_.isEmpty()) return;
    // Effects may build on the present value, as a hue shift does, and would add up from tick to
    // tick without this.
    restoreFixtures();
    for (EffectLayer* layer : qAsConst(layers_))
        layer->apply(tick);
}

void EffectStack::withdrawPreview() const
{
    // There are none while something is being changed by hand.
    if (!layers_.isEmpty() && !(pauses_ & ChannelsChanged)) restoreFixtures();
}

void EffectStack::restoreFixtures()
{
    const EffectLocker locker("EffectStack::restoreFixtures ");
    theApp()->currentShow()->HoldSelectedStep();
}
