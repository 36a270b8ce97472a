// What a rule and its correction both look for, so that they always agree.
#pragma once

#include "editor/model/CZFLChannel.h"
#include "editor/model/EnumSet.h"

namespace zephora {

// The name, or icon file name, of a preset that has no function on purpose.
constexpr QLatin1String kNoFunction("NoFunction", 10);

// The first preset that matches, or null.
template <typename Predicate>
CZFLPreset* findPreset(const CZFLChannel& channel, Predicate matches)
{
    for (const auto& preset : channel.presets)
        if (matches(*preset)) return preset.get();
    return nullptr;
}

CZFLPreset* findFunction(const CZFLChannel& channel, EnumSet<PresetFunction> functions);

// The first preset that covers a single DMX value, if its function is linear; otherwise null.
CZFLPreset* findLinearPresetWithoutRange(const CZFLChannel& channel);

// The open end of a linear dimmer, iris or zoom; for any other preset, its present default value.
quint8 expectedDefaultValue(const CZFLPreset& preset);

// The first entry of the channel's beams that the fixture doesn't have, or -1.
int indexOfUnknownBeam(const CZFLChannel& channel, int beamCount);

} // namespace zephora
