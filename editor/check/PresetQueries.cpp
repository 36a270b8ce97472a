/*
 * Answers questions about presets without changing them; the pointers it returns are to presets
 * that the channel still owns.
 */
#include "editor/check/PresetQueries.h"

#include "editor/model/TypePresets.h"

namespace zephora {

CZFLPreset* findFunction(const CZFLChannel& channel, EnumSet<PresetFunction> functions)
{
    return findPreset(channel, [functions](const CZFLPreset& preset) { return functions.contains(preset.function); });
}

CZFLPreset* findLinearPresetWithoutRange(const CZFLChannel& channel)
{
    if (!channel.takesPresets()) return nullptr;
    // Only the first single-value preset is judged. If its function has no fixed variant, the
    // result is null even when a later preset would qualify.
    CZFLPreset* const first = findPreset(channel, [](const CZFLPreset& p) { return p.dmxStart == p.dmxEnd; });
    return first && fixedVariant(first->function) ? first : nullptr;
}

// Only fields that matter to the shared function are compared: two Color presets of equal colour
// match whatever their icons, while two Strobe presets need equal icons.
bool haveSameEffect(const CZFLPreset& a, const CZFLPreset& b)
{
    if (a.function != b.function) return false;
    switch (a.function) {
    case PresetFunction::Color:
        return a.color == b.color;
    case PresetFunction::HalfColor:
        return a.color == b.color && a.color2 == b.color2;
    case PresetFunction::Gobo:
        return a.indexed == b.indexed && a.random == b.random && a.rotary == b.rotary && a.selfRotary == b.selfRotary &&
               a.shake == b.shake && a.icon == b.icon;
    case PresetFunction::Strobe:
        return a.random == b.random && a.icon == b.icon;
    default:
        return a.icon == b.icon;
    }
}

bool isZoom(const CZFLPreset& preset)
{
    return preset.function == PresetFunction::Zoom || preset.function == PresetFunction::ZoomFix;
}

} // namespace zephora
