// On which channels a rotation, index, shake or speed preset can act.
#pragma once

#include "editor/model/CZFLMode.h"

namespace zephora {

// A speed acts on position and on colour mixing as a whole, for which their first channel stands.
bool canBeTarget(PresetFunction function, const CZFLChannel& channel);

// The channel on which such a preset usually acts: the first one of its wheel, or the movement for a speed. Null if the
// mode has none.
CZFLChannel* usualTarget(const CZFLMode& mode, PresetFunction function);

} // namespace zephora
