// Short ways to build fixture types in tests and benchmarks.
#pragma once

#include "editor/model/CLibZFL.h"

namespace zephora {

// Builds fixture models for tests from the outside in: addMode extends a fixture, addChannel a
// mode and addPreset a channel. These three return a reference to the new part, so a caller can go
// on to set its other fields, as sampleHead does. It calls resolveLinks last, when the modes,
// channels and presets are all in place.
inline CZFLMode& addMode(CLibZFL& fixture)
{
    return *fixture.modes.emplace_back(std::make_unique<CZFLMode>());
}

inline CZFLChannel& addChannel(CZFLMode& mode, ChannelType type)
{
    CZFLChannel& channel = mode.insertChannel(mode.channelCount());
    channel.type = type;
    channel.name = channelTypeName(type);
    return channel;
}

// The channel's first preset becomes its default.
inline CZFLPreset& addPreset(CZFLChannel& channel, PresetFunction function, const QString& name = "Preset",
                             int start = 0, int end = 255)
{
    CZFLPreset& preset = channel.appendPreset();
    preset.function = function;
    preset.name = name;
    // The default value follows the start of the range until a caller changes it, as sampleHead
    // does for red: from 10 to 15, inside 10 to 19.
    preset.dmxStart = preset.dmxDefault = start;
    preset.dmxEnd = end;
    preset.isDefault = channel.presetCount() == 1;
    return preset;
}

inline void addPair(CZFLMode& mode, ChannelType type)
{
    CZFLChannel& coarse = addChannel(mode, type);
    CZFLChannel& fine = addChannel(mode, type);
    // The halves refer to each other by index, so both must exist first. The coarse reference is
    // used after the second insertion, so a mode must not move its channels in memory as it grows.
    coarse.msb = fine.lsb = true;
    coarse.index16 = fine.index;
    fine.index16 = coarse.index;
}

// Pan and tilt in 16 bits, a colour wheel with white and red, and a dimmer.
inline CLibZFL sampleHead()
{
    CLibZFL fixture;
    CZFLMode& mode = addMode(fixture);
    addPair(mode, ChannelType::Pan);
    addPair(mode, ChannelType::Tilt);
    CZFLChannel& wheel = addChannel(mode, ChannelType::Color);
    addPreset(wheel, PresetFunction::Color, "White", 0, 9);
    CZFLPreset& red = addPreset(wheel, PresetFunction::Color, "Red", 10, 19);
    red.dmxDefault = 15;
    red.color = makeColorRef(255, 0, 0);
    CZFLPreset& dimmer = addPreset(addChannel(mode, ChannelType::Dimmer), PresetFunction::Dimmer, "Dimmer");
    dimmer.icon = R"(Zephora\icon\Presets\Dimmer\Dimmer)";
    dimmer.paramMax = 100;
    fixture.resolveLinks();
    return fixture;
}

} // namespace zephora
