// An entry of a preset catalogue, and a preset that is on its way from a catalogue or a colour control into a channel.
#pragma once

#include "editor/model/PresetFunction.h"
#include "editor/support/ColorRef.h"

#include <QPixmap>

namespace zephora {

// The pages of the preset palette. The two colour families have no catalogue entries.
enum class PresetFamily : int {
    Color = 0,
    ColorFilters = 1,
    Dimmer = 2,
    Gobo = 3,
    Iris = 4,
    Zoom = 5,
    Shutter = 6,
    Focus = 7,
    Frost = 8,
    Prism = 9,
    Rotation = 10,
    Speed = 11,
    Lamp = 12,
    Filter = 13,
    Roller = 14,
    Smoke = 15,
    Free = 16, // every icon of the preset folders, without a function
};
constexpr int kPresetFamilyCount = 17;

struct CPresetParam
{
    PresetFunction kind = PresetFunction::Undefined;
    QString name;
    QString iconPath;  // as presets store it: "Zephora\icon\Presets\Dimmer\DimOpen"
    QPixmap icon;      // 26 x 26; null if the file is missing
    int position = 0;  // the order of loading; the index in the catalogue, except for gobos
    int parameter = 0; // variant of the function: left or right, open or close, the kind of prism
};

struct CCurPreset : CPresetParam
{
    CCurPreset() = default;
    CCurPreset(const CPresetParam& entry, PresetFamily family) : CPresetParam(entry), family(family) {}

    PresetFamily family = PresetFamily::Color;
    ColorRef color = kWhite;
    ColorRef color2 = kWhite;
};

} // namespace zephora
