/*
 * Answers what a universe can do and what share of its frames is dropped, from the capabilities
 * given at construction and the frame counters.
 */
#include "devices/dmx/VAK_DmxUniverse.h"

#include "runtime/VAK_Error.h"

#include <algorithm>

VAK_DmxUniverse::VAK_DmxUniverse(const VAK_DmxCapabilities& capabilities)
    : VAK_Object("VAK_DmxUniverse"), capabilities(capabilities)
{
}

bool VAK_DmxUniverse::hasCapability(unsigned mode)
{
    switch (mode) {
    case Input:
    case InputEvents:
        return capabilities.input;
    case Output:
        return capabilities.output;
    // Unassigned is -1, arrives here as a huge unsigned number and is refused.
    default:
        return false;
    }
}

VAK_DmxTuning* VAK_DmxUniverse::getDmxTuning()
{
    createError(VAK_NotSupported);
    return nullptr;
}

unsigned VAK_DmxUniverse::getChannelCount()
{
    return std::min(getSize(), capabilities.maximumChannelCount);
}

double VAK_DmxUniverse::getSkipRatio()
{
    const double skipped = getSkippedFrameCount();
    double frames = 0;
    // 10 dropped and 90 counted give 10 / 100 = 0.1 in an input mode, but 10 / 90, about 0.11, in
    // Output. Without a mode the result is 0.
    switch (getMode()) {
    case Input:
    case InputEvents:
        frames = skipped + getFrameCount();
        break;
    case Output:
        frames = getFrameCount();
        break;
    }
    return frames > 0 ? skipped / frames : 0;
}
