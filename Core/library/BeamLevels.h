// Which levels a beam's channels need to give it a colour, and to let its light out; and the colour of given levels.
#pragma once

#include <QVarLengthArray>

class CZFLBeam;
class CZFLChannel;
class CZFLPreset;
class QColor;

struct ChannelLevel
{
    const CZFLChannel* channel;
    uchar level;
};
using ChannelLevels = QVarLengthArray<ChannelLevel, 8>;

// Mixes the colour, or turns the wheel to the preset that comes nearest. Channels that have no say in it are left out.
ChannelLevels levelsOfColor(const CZFLBeam& beam, const QColor& color);
// The way back, from one level for each channel of the mode. Black for a beam that has no colours.
QColor colorOfLevels(const CZFLBeam& beam, const uchar* levels);
// Opens dimmers, shutters and irises, and lights red, green and blue.
ChannelLevels levelsOfOpenBeam(const CZFLBeam& beam);
// The dimmer or iris preset that goes through all values; null when the channel has none of the type. Libraries that
// come from text files have presets of the same type for fixed values, too.
const CZFLPreset* proportionalPreset(const CZFLChannel& channel, int type);
