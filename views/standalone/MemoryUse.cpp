/*
 * Sets what a show uses against what a memory takes. MemoryLimits::of collects the limits, and the
 * constructor of MemoryUse pairs them with the counts of the show. After that, obstacle and
 * percent work on the stored numbers alone and need neither the show nor its mutex.
 */
#include "views/standalone/MemoryUse.h"

#include "Core/show/CORVShow.h"
#include "StandAlone/computed/VAK_CsaShow.h"
#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"
#include "views/standalone/MemoryTexts.h"

#include <algorithm>
#include <climits>

namespace {

// The step count is overwritten on each pass, so that of the last enabled scene remains. For the
// triggers only the length that ToBytes returns matters; the record itself is thrown away.
VAK_CsaShow::Outline outlineOf(const CORVShow& show, int channels)
{
    VAK_CsaShow::Outline outline;
    outline.channels = channels;
    for (const CORVScene* scene : show.GetScenes(true)) {
        ++outline.scenes;
        outline.stepsOfLastScene = scene->GetSteps().size();
        uchar record[CTimeTrigger::kMaxBytes];
        if (scene->IsTimeTriggerOn())
            outline.triggerBytes += scene->GetTimeTrigger().ToBytes(record) + VAK_TimeTrigger::OneByteSceneNumber;
    }
    return outline;
}

// An image has room for an exact number of steps. The show's own estimate is for files, which also hold the fades.
int stepCapacity(const CORVShow& show, const MemoryLimits& limits, int channels)
{
    if (limits.keepsImage) return int(VAK_CsaShow::stepCapacity(outlineOf(show, channels), limits.bytes));
    // The estimate takes an int: a bigger memory is cut to INT_MAX instead of turning negative.
    return show.GetNbStepCapacity(int(std::min<std::uint64_t>(limits.bytes, INT_MAX)), channels);
}

} // namespace

MemoryLimits MemoryLimits::of(VAK_DmxComputedStandAloneInterface* memory, std::uint64_t size, const CORVShow& show)
{
    if (memory)
        return {size,
                int(memory->getMaxChannels()),
                int(memory->getMaxPortScenes()),
                int(memory->getMaxTimeTriggers()),
                int(memory->getMaxScenes()),
                memory->getShowFormatVersion() == StandAloneLimits::ComputedImage};
    MemoryLimits limits;
    // Port and time triggers keep their limit of 0 here, so a show that has some exceeds it.
    limits.channels = show.GetNbUnivers() * CDmxAddr::kChannelsPerUniverse;
    return limits;
}

MemoryUse::MemoryUse(const CORVShow& show, const MemoryLimits& limits, int channels)
    : channels{show.GetNbUsedChannel(), channels}, portScenes{show.GetNumberofPortScene(), limits.portScenes},
      timeTriggers{show.GetNumberofTimeTriggerScene(), limits.timeTriggers},
      scenes{show.GetNumberofScene(true), limits.scenes}, steps{show.GetNumberofEnabledStep(),
                                                                stepCapacity(show, limits, channels)},
      fault(limits.bytes == 0 ? MemoryTexts::whyUnusable(!limits.keepsImage) : nullptr)
{
}

// The order decides which text wins: a memory that can't be used comes before anything about the
// show. Excess channels are no obstacle.
const char* MemoryUse::obstacle() const
{
    if (fault) return fault;
    if (steps.used == 0) return MemoryTexts::kNoScene;
    if (!scenes.fits()) return MemoryTexts::kTooManyScenes;
    if (!timeTriggers.fits()) return MemoryTexts::kTooManyTimeTriggers;
    if (!portScenes.fits()) return MemoryTexts::kTooManyPortTriggers;
    return steps.fits() ? nullptr : MemoryTexts::kTooLong;
}

int MemoryUse::percent() const
{
    // 30 of 40 steps give 75, and 50 of 40 are cut to 40 and give 100. The long long factor keeps
    // the product from overflowing an int.
    return steps.maximum == 0 ? 0 : int(100LL * std::min(steps.used, steps.maximum) / steps.maximum);
}
