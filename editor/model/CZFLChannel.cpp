/*
 * Copies and frees a channel's two preset groups and numbers new group labels.
 */
#include "editor/model/CZFLChannel.h"

#include <limits>

namespace zephora {

void CZFLChannel::copyFrom(const CZFLChannel& source)
{
    copyValues(source);
    for (const auto& preset : source.presets)
        presets.push_back(std::make_unique<CZFLPreset>(*preset));
    // Unlike the presets, which are appended, an old second group goes even if the source has none
    // to replace it.
    secondPresets.reset();
    if (twoPresets && source.secondPresets) secondPresets = std::make_unique<CZFLChannel>(*source.secondPresets);
}

void CZFLChannel::freePresets()
{
    secondPresets.reset();
    presets.clear();
}

QString CZFLChannel::nextPresetGroupId()
{
    // The counter comes from a file and may hold any number.
    if (minPresetId == std::numeric_limits<int>::max()) minPresetId = 0;
    // Incrementing the largest int would overflow, hence the restart at 0 above.
    return presetGroupId(minPresetId++);
}

QString presetGroupId(int number)
{
    return "GRP" + QString::number(number);
}

} // namespace zephora
