// Where the parts of the channel strip lie, in its own coordinates. All of it follows from the strip's width, the
// number of channels and the scroll position.
#pragma once

#include <QRect>

namespace zephora {

constexpr int kChannelTileWidth = 172;
// The panel with the title, the tabs and the tiles. Below it there is only the preset editor.
constexpr int kStripBandHeight = 168;

struct StripLayout
{
    int width = 0;
    int channelCount = 0;
    int scrollPos = 0;

    int visibleWidth() const;
    bool scrolls() const { return visibleWidth() < channelCount * kChannelTileWidth; }
    // The highest scroll position.
    int scrollLimit() const { return scrolls() ? channelCount * kChannelTileWidth - visibleWidth() + 1 : 0; }

    QRect tabs() const;
    QRect scrollBar() const;
    // In which the tiles are shown.
    QRect area() const;
    QRect tile(int index) const;
    // -1 where no tile is shown.
    int tileAt(const QPoint& point) const;
    // The part of the area behind the last tile.
    QRect freeArea() const;

    // -1 or 1 near the left or right edge of the area, where a drag scrolls; else 0.
    int autoScrollDirection(const QPoint& point) const;
};

// The parts of one channel's tile.
struct ChannelZones
{
    explicit ChannelZones(const QRect& tile);

    QRect tile;
    QRect body;
    QRect bar;
    QRect icon;
    QRect number;
    QRect name;
    QRect errorMark;
    QRect microMark;
};

} // namespace zephora
