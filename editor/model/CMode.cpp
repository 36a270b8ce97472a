/*
 * Builds an editable mode as a deep copy, then derives anew its channel indexes, links and beam
 * marks.
 */
#include "editor/model/CMode.h"

#include "editor/model/ChannelBeams.h"
#include "editor/model/ChannelLinks.h"
#include "editor/model/CopiedObjects.h"

namespace zephora {

CMode::CMode(const CZFLMode& source)
{
    for (const auto& channel : source.channels)
        channels.push_back(std::make_unique<CChannel>(*channel));
    renumberChannels();
    resolveLinks(*this);
    findGivenBeams(*this);
}

CMode::CMode(const CMode& source) : CMode(static_cast<const CZFLMode&>(source))
{
    // Channel copies don't carry this mark, and findGivenBeams also marks a channel whose own
    // choice merely matches the rule.
    for (int i = 0; i < channelCount(); ++i)
        channel(i).hasGivenBeams = source.channel(i).hasGivenBeams;
}

CMode::~CMode()
{
    if (copiedObjects().copiedMode == this) copiedObjects().copiedMode = nullptr;
}

} // namespace zephora
