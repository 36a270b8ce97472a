/*
 * Lets a computed scene be exported as sampled frames by rendering it at whatever time is asked
 * for. No levels are kept here, so a change to the computed scene shows in the next sample.
 */
#include "StandAlone/sampled/VAK_SsaSceneCsaSceneBind.h"

#include "StandAlone/sampled/VAK_SsaShow.h"

VAK_SsaSceneCsaSceneBind::VAK_SsaSceneCsaSceneBind(const VAK_SsaShow& show, VAK_CsaScene& computed)
    : VAK_AbstractSsaScene("VAK_SsaSceneCsaSceneBind", show), computed(computed)
{
}

std::uint32_t VAK_SsaSceneCsaSceneBind::entryFadeTime() const
{
    // The first step is read only after hasSteps() has confirmed that there is one.
    return computed.hasSteps() && flag2() ? computed.step(0)->arrivalTick() * VAK_CsaStep::kTickMilliseconds : 0;
}

std::size_t VAK_SsaSceneCsaSceneBind::byteSize() const
{
    std::size_t size = 0;
    for (std::size_t i = 0; i < computed.stepCount(); ++i) {
        const VAK_CsaStep& step = *computed.step(i);
        size += std::size_t(step.fadeTimeMs() / sampledShow().frequency() + 1) * (step.valueCount() + 2);
    }
    return size;
}

std::uint8_t VAK_SsaSceneCsaSceneBind::getValueAt(unsigned channel, std::uint64_t milliseconds) const
{
    return computed.getValueAt(channel, milliseconds);
}

unsigned VAK_SsaSceneCsaSceneBind::getValuesAt(std::uint8_t* levels, std::uint64_t milliseconds) const
{
    // The caller's buffer must have room for channelCount() bytes, as the whole frame is rendered
    // into it.
    computed.render(levels, channelCount(), milliseconds);
    return channelCount();
}
