// Links between the channels of a mode: the other half of a 16-bit pair, the master of a two-presets channel and the
// channel on which a preset acts. They are pointers while a mode is edited and positions in a file. Only these
// functions turn one form into the other.
#pragma once

#include "editor/model/CZFLMode.h"

namespace zephora {

// Calls `visit` with every preset of both groups of a channel.
template <typename Visit>
void forEachPreset(CZFLChannel& channel, Visit visit)
{
    for (const auto& preset : channel.presets)
        visit(*preset);
    if (channel.secondPresets) forEachPreset(*channel.secondPresets, visit);
}

// Null if there is none. A file may name any channel as the partner; only a fine channel counts.
CZFLChannel* fineHalfOf(const CZFLChannel& channel);

// Derives every pointer from the positions. A position that is out of range gives no link.
void resolveLinks(CZFLMode& mode);
// Derives every position from the pointers. A missing link becomes -1.
void storeLinks(CZFLMode& mode);

// Clears every link of the mode that points at `channel`.
void clearLinksTo(CZFLMode& mode, const CZFLChannel& channel);

// These link a copy that was inserted into a channel of `mode` as its source is linked. A link to the source's own
// channel leads to the copy's, and one into another mode to the channel that plays the same part here, if there is one.
void copyLinks(const CZFLMode& mode, const CZFLChannel& source, CZFLChannel& copy);
void copyLinks(const CZFLMode& mode, const CZFLPreset& source, CZFLPreset& copy, CZFLChannel& owner);

} // namespace zephora
