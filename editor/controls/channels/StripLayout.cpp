/*
 * Derives each rectangle of the channel strip from its width, channel count and scroll position,
 * without storing any of them. The tiles hang on area(), whose top depends on whether the strip
 * scrolls. ChannelZones then splits one tile into its parts.
 */
#include "editor/controls/channels/StripLayout.h"

#include "editor/controls/basic/Painting.h"

namespace zephora {
namespace {

constexpr int kLeftMargin = 16;
constexpr int kRightMargin = 10;
constexpr int kAutoScrollReach = 100;

} // namespace

int StripLayout::visibleWidth() const
{
    return width - kLeftMargin - kRightMargin;
}

QRect StripLayout::tabs() const
{
    return {kLeftMargin, 34, visibleWidth(), 26};
}

QRect StripLayout::scrollBar() const
{
    return {kLeftMargin + 2, 60, visibleWidth() - 4, 16};
}

QRect StripLayout::area() const
{
    return rectFromEdges(kLeftMargin, scrolls() ? 76 : 59, width - kRightMargin, 152);
}

QRect StripLayout::tile(int index) const
{
    const QRect tiles = area();
    return {tiles.left() + index * kChannelTileWidth - scrollPos, tiles.top(), kChannelTileWidth, tiles.height()};
}

int StripLayout::tileAt(const QPoint& point) const
{
    // The division rounds towards zero, so x = 10 in an unscrolled strip also gives index 0. The
    // test against area() rejects such points.
    const int index = (point.x() - kLeftMargin + scrollPos) / kChannelTileWidth;
    return area().contains(point) && index < channelCount ? index : -1;
}

QRect StripLayout::freeArea() const
{
    QRect free = area();
    // The index channelCount is one past the last tile. If the tiles reach beyond the area, the
    // left edge passes the right one and the rectangle is empty.
    free.setLeft(tile(channelCount).left());
    return free;
}

int StripLayout::autoScrollDirection(const QPoint& point) const
{
    const QRect tiles = area();
    const auto isNear = [&](int edge) {
        return QRect(edge - kAutoScrollReach, tiles.top(), 2 * kAutoScrollReach, tiles.height()).contains(point);
    };
    // In an area narrower than 200 pixels both zones overlap, and the left one wins.
    return isNear(tiles.left()) ? -1 : isNear(rightEdge(tiles)) ? 1 : 0;
}

ChannelZones::ChannelZones(const QRect& tile) : tile(tile)
{
    const int l = tile.left();
    const int t = tile.top();
    const int r = rightEdge(tile);
    const int b = bottomEdge(tile);
    body = rectFromEdges(l, t, r, b - 24);
    bar = rectFromEdges(l, b - 24, r, b);
    icon = rectFromEdges(l + 5, t + 5, l + 43, t + 43);
    number = rectFromEdges(l + 46, t + 9, l + 70, t + 38);
    name = rectFromEdges(l + 70, t + 10, r - 10, t + 37);
    // Below the name, for which the low tiles of a strip that scrolls leave just enough room.
    const int markTop = qMax(b - 49, t + 38);
    // A tile from 76 to 152 has its mark from 114, cut at 128 where the bar begins; one from 59
    // has it from 103 to 119.
    errorMark = rectFromEdges(r - 28, markTop, r - 2, qMin(markTop + 16, b - 24));
    microMark = rectFromEdges(l + 25, t + 23, l + 41, t + 39);
}

} // namespace zephora
