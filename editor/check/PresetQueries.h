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

// Whether two presets differ in nothing but their names, ranges and labels.
bool haveSameEffect(const CZFLPreset& a, const CZFLPreset& b);

// Whether the preset's parameters are the angles of a zoom.
bool isZoom(const CZFLPreset& preset);

} // namespace zephora
