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
    CZFLPreset* const first = findPreset(channel, [](const CZFLPreset& p) { return p.dmxStart == p.dmxEnd; });
    return first && fixedVariant(first->function) ? first : nullptr;
}

quint8 expectedDefaultValue(const CZFLPreset& preset)
{
    constexpr EnumSet<PresetFunction> kOpening{PresetFunction::Dimmer, PresetFunction::Iris, PresetFunction::Zoom};
    if (!kOpening.contains(preset.function)) return preset.dmxDefault;
    return preset.paramMax > preset.paramMin ? preset.dmxEnd : preset.dmxStart;
}

int indexOfUnknownBeam(const CZFLChannel& channel, int beamCount)
{
    for (int i = 0; i < channel.beams.size(); ++i)
        if (channel.beams[i] >= beamCount) return i;
    return -1;
}

} // namespace zephora
