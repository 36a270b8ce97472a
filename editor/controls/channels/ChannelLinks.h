// Links between the channels of a mode are pointers while it is edited and positions in a file. These functions turn
// one form into the other.
#pragma once

#include "editor/model/CMode.h"

namespace zephora {

// Calls `visit` with every preset of both groups of a channel.
template <typename Visit>
void forEachPreset(CZFLChannel& channel, Visit visit)
{
    for (const auto& preset : channel.presets)
        visit(*preset);
    if (channel.secondPresets) forEachPreset(*channel.secondPresets, visit);
}

// Derives every position from the pointers. A missing link becomes -1.
void storeLinks(CZFLMode& mode);
// The same for the positions of the channels and the targets of their presets only.
void storePresetLinks(CZFLMode& mode);

// Derives every pointer from the positions. Unlike CZFLMode::resolveLinks it gives a master no link back, which the
// editor would take for that channel's own master, and it links a second preset group that has no master.
void resolveEditorLinks(CMode& mode);

// Clears every link of the mode that points at `channel`.
void clearLinksTo(CZFLMode& mode, const CZFLChannel& channel);
// Clears every link that starts at `channel` or at one of its presets.
void clearLinksFrom(CZFLChannel& channel);

} // namespace zephora
