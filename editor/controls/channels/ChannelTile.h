// How the tile of one channel looks, and what its tool tips say.
#pragma once

#include "editor/controls/channels/ChannelTypeTable.h"

namespace zephora {

class CChannel;
struct ChannelZones;

constexpr int kChannelNameFont = 3;

struct ChannelTileState
{
    IconState pointer = IconState::Normal;
    bool leftHalf = true; // the half of a two-presets tile that the pointer is on
    bool showErrorMark = true;
};

// `number` counts from 1.
void drawChannelTile(QPainter& painter, const ChannelZones& zones, const CChannel& channel, int number,
                     const ChannelTileState& state);

// Empty where the tile has nothing to explain.
QString channelToolTip(const ChannelZones& zones, const CChannel& channel, const QPoint& point);

} // namespace zephora
