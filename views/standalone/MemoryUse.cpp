#include "views/standalone/MemoryUse.h"

#include "Core/show/CORVShow.h"
#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"

#include <algorithm>
#include <climits>

MemoryLimits MemoryLimits::of(VAK_DmxComputedStandAloneInterface* memory, const CORVShow& show)
{
    if (memory)
        return {memory->getMemorySize(), int(memory->getMaxChannels()), int(memory->getMaxPortScenes()),
                int(memory->getMaxTimeTriggers()), int(memory->getMaxScenes())};
    MemoryLimits limits;
    limits.channels = show.GetNbUnivers() * CDmxAddr::kChannelsPerUniverse;
    return limits;
}

MemoryUse::MemoryUse(const CORVShow& show, const MemoryLimits& limits, int channels)
    : portScenes{show.GetNumberofPortScene(), limits.portScenes},
      timeTriggers{show.GetNumberofTimeTriggerScene(), limits.timeTriggers}, scenes{show.GetNumberofScene(true),
                                                                                    limits.scenes},
      steps{show.GetNumberofEnabledStep(),
            show.GetNbStepCapacity(int(std::min<std::uint64_t>(limits.bytes, INT_MAX)), channels)}
{
}

bool MemoryUse::canBeWritten() const
{
    return steps.used > 0 && steps.fits() && scenes.fits() && timeTriggers.fits() && portScenes.fits();
}

int MemoryUse::percent() const
{
    return steps.maximum == 0 ? 0 : int(100LL * std::min(steps.used, steps.maximum) / steps.maximum);
}
