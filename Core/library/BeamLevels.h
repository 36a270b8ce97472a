// Which levels a beam's channels need to give it a colour, to choose a preset, and to let its light out; and the colour
// of given levels. Those, and the lamp's levels `now`, are one for each channel of the mode.
#pragma once

#include "Core/library/SplitColor.h"

#include <QVarLengthArray>

class CZFLBeam;
class CZFLChannel;
class CZFLPreset;

struct ChannelLevel
{
    const CZFLChannel* channel;
    uchar level;
};
using ChannelLevels = QVarLengthArray<ChannelLevel, 8>;

// Mixes the colour, or turns the wheel to the preset that comes nearest. Channels that have no say in it are left out.
ChannelLevels levelsOfColor(const CZFLBeam& beam, const QColor& color, const uchar* now);
// The way back. Black for a beam that has no colours.
SplitColor colorOfLevels(const CZFLBeam& beam, const uchar* levels);
// A level of one of the channel's presets. A selector channel moves along if it has another list of presets in force.
ChannelLevels levelsOfPreset(const CZFLChannel& channel, const CZFLPreset& preset, uchar level, const uchar* now);
// The colour made darker or brighter, in the mix that the lamp has now: white alone stays white alone. Wheels stay,
// unless they show a ready-made colour that red, green and blue can mix.
ChannelLevels levelsOfBrightness(const CZFLBeam& beam, const uchar* levels, int from, int to);
// Opens dimmers, shutters and irises, lights red, green and blue, and turns a wheel from where it may be dark.
ChannelLevels levelsOfOpenBeam(const CZFLBeam& beam, const uchar* now);
// The level of a channel that lets most light out; -1 if it has none, or nothing to do with it.
int openLevel(const CZFLChannel& channel);
// The dimmer or iris preset that goes through all values; null when the channel has none of the type. Libraries that
// come from text files have presets of the same type for fixed values, too.
const CZFLPreset* proportionalPreset(const CZFLChannel& channel, int type);
