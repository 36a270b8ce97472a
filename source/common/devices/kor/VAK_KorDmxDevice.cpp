#include "devices/kor/VAK_KorDmxDevice.h"

#include "devices/dmx/VAK_DmxTuning.h"
#include "runtime/VAK_Error.h"

VAK_KorDmxDevice::VAK_KorDmxDevice() : VAK_Object("VAK_KorDmxDevice")
{
    offerInterface(VAK_DmxIoInterfaceId, static_cast<VAK_DmxIoInterface*>(this));
}

bool VAK_KorDmxDevice::applyDmxTimings()
{
    bool stored = false;
    for (unsigned int index = 0; index < getUniverseCount(); ++index) {
        VAK_DmxUniverse* universe = getUniverse(index);
        if (!universe || !universe->hasDmxTuning()) continue;
        VAK_DmxTuning* tuning = universe->getDmxTuning();
        VAK_DmxTimingRecord timing = {};
        if (!tuning || !tuning->getMarkAfterBreak(timing.markAfterBreak) ||
            !tuning->getFrameSpacing(timing.frameSpacing) || !tuning->getInterSlotTime(timing.interSlotTime) ||
            !tuning->getBreakTime(timing.breakTime))
            return false;
        storeDmxTiming(index, timing);
        stored = true;
    }
    if (stored) return commitSettings();
    createError(VAK_NotSupported);
    return false;
}
