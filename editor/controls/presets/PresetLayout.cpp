/*
 * Turns the ranges of a channel's presets into tile rectangles, and pointer positions back into
 * DMX values. The tiles are stacked from the ranges on each call, and the parts of a tile are then
 * derived from its edges. The functions for dragging invert the same formulas, so a change to a
 * tile's height or to the thumb has to be made in both directions. Nothing is cached, and the
 * channel is only read.
 */
#include "editor/controls/presets/PresetLayout.h"

#include "editor/controls/basic/Painting.h"
#include "editor/model/CChannel.h"

namespace zephora {
namespace {

constexpr int kTileLeft = 8;
constexpr int kTileRight = 164;
constexpr int kScrolledTileRight = 148;
constexpr int kThumbHeight = 19;
constexpr int kFlagBoxSize = 12;
// Header and footer, 27 pixels each, and two more.
constexpr int kHeightBesidesPage = 56;

// A preset with a target needs a line more.
int fixedHeight(const CPreset& preset)
{
    return preset.targetChannel ? 80 : 60;
}

int valueCount(const CPreset& preset)
{
    // A range of 0 to 127 counts 128 values. One that ends before it starts still counts as one,
    // so its tile never gets lower than the fixed height.
    return qMax(0, preset.dmxEnd - preset.dmxStart) + 1;
}

QRect placeThumb(const QRect& track, const CPreset& preset)
{
    const int span = preset.dmxEnd - preset.dmxStart;
    const int value = qBound(0, preset.dmxDefault - preset.dmxStart, qMax(0, span));
    // The thumb's top travels over the track's height less its own. With a track of 165, a range
    // of 0 to 127 and a default of 64, that is 146 * 64 / 127 = 73. A single value would divide by
    // zero, so its thumb stays at the top.
    const int offset = span > 0 ? (track.height() - kThumbHeight) * value / span : 0;
    return {track.left(), track.top() + offset, track.width(), kThumbHeight};
}

} // namespace

QVector<QRect> layoutPresets(const CChannel& channel)
{
    const int right = channel.stripScrolled ? kScrolledTileRight : kTileRight;
    QVector<QRect> tiles;
    int top = kPresetFrameHeight;
    for (int i = 0; i < channel.presetCount(); ++i) {
        const CPreset& preset = channel.preset(i);
        const int bottom = top + fixedHeight(preset) + valueCount(preset);
        tiles += rectFromEdges(kTileLeft, top, right, bottom);
        top = bottom;
    }
    // The last tile reaches the footer, also where the ranges of a file leave gaps.
    if (!tiles.isEmpty()) tiles.last().setBottom(kPresetFrameHeight + presetStripHeight(channel) + 1);
    return tiles;
}

int presetStripHeight(const CChannel& channel)
{
    int fixed = 0;
    int values = 0; // more than 256 where the ranges of a file overlap
    for (int i = 0; i < channel.presetCount(); ++i) {
        fixed += fixedHeight(channel.preset(i));
        values += valueCount(channel.preset(i));
    }
    // Two presets without targets that share all values give 120 + 255 = 375. Ranges with gaps
    // don't make the strip lower than that.
    return fixed + qMax(255, values - 1);
}

bool offersFlag(const CPreset& preset, PresetFlag flag)
{
    if (flag == PresetFlag::Default || flag == PresetFlag::Proportional) return true;
    // A gobo offers all five flags, a prism all but shake, and other presets just the two above.
    return preset.isGobo() || (preset.isPrism() && flag != PresetFlag::Shake);
}

bool isFlagSet(const CPreset& preset, PresetFlag flag)
{
    // Indexed by the enum's value, so the order must be that of PresetFlag.
    const bool flags[] = {preset.isDefault, preset.showDimmer, preset.rotary, preset.shake, preset.indexed};
    return flags[int(flag)];
}

PresetZones::PresetZones(const QRect& tile, const CPreset& preset) : tile(tile)
{
    const int l = tile.left();
    const int t = tile.top();
    const int r = rightEdge(tile);
    const int b = bottomEdge(tile);
    name = rectFromEdges(l + 4, t + 4, r - 41, t + 20);
    icon = rectFromEdges(l + 3, t + 23, l + 29, t + 49);
    badge = rectFromEdges(l + 18, t + 38, l + 38, t + 58);
    flags = rectFromEdges(l + 31, t + 23, r - 40, t + 59);
    targetLine = rectFromEdges(l + 5, t + 61, r - 41, t + 77);
    // The thumb is placed on the track, and the number beside the thumb, so these three are set in
    // this order. A tile's fixed height of at least 60 keeps the track longer than the thumb.
    track = rectFromEdges(r - 38, t + 12, r - 25, b - 11);
    thumb = placeThumb(track, preset);
    defaultValue = QRect(rightEdge(track) + 2, thumb.top(), 20, 18);
    start = rectFromEdges(r - 22, t + 3, r - 3, t + 16);
    end = rectFromEdges(r - 22, b - 15, r - 3, b - 2);
}

QRect PresetZones::flagBox(PresetFlag flag) const
{
    // Column and row, in the order of PresetFlag.
    constexpr QPoint kCells[] = {{0, 0}, {1, 0}, {0, 1}, {2, 1}, {1, 1}};
    // The free width is split into five gaps. A zone 85 wide gives (85 - 48) / 5 = 7 and a step of
    // 17 between cells; one 69 wide gives 4 and 14.
    const int gap = (flags.width() - 4 * kFlagBoxSize) / 5;
    const QPoint first = flags.topLeft() + QPoint(gap + kFlagBoxSize, 6);
    return {first + kCells[int(flag)] * (gap + 10), QSize(kFlagBoxSize, kFlagBoxSize)};
}

QRect boundaryBand(const QRect& tile)
{
    return {tile.left(), bottomEdge(tile) - 2, tile.width(), 4};
}

QRect bandBelow(const QRect& lastTile)
{
    return {lastTile.left(), bottomEdge(lastTile), lastTile.width(), 70};
}

int defaultValueAt(const CPreset& preset, const QRect& track, int y)
{
    const int travel = track.height() - kThumbHeight;
    // The pointer holds the thumb by its middle. On a track of 165, 82 pixels below its top give
    // an offset of 73, and in a range of 0 to 127 the value 127 * 73 / 146 = 63.
    const int offset = qBound(0, y - track.top() - kThumbHeight / 2, travel);
    return preset.dmxStart + (preset.dmxEnd - preset.dmxStart) * offset / travel;
}

int boundaryValueAt(const CChannel& channel, int upper, int y)
{
    const QVector<QRect> tiles = layoutPresets(channel);
    const CPreset& above = channel.preset(upper);
    const CPreset& below = channel.preset(upper + 1);
    // Both limits count value pixels only, as if one of the two presets had none left. For 0 to
    // 127 and 128 to 255 without targets, at the top of the strip, they are 87 and 343. A pointer
    // at 215 gives an offset of 128, and 128 * 255 / 256 = 127. The offset stays between 1 and
    // 255, so the result goes from 0 to 254 and the lower preset keeps a value.
    const int highest = tiles[upper].top() + fixedHeight(above);
    const int lowest = tiles[upper + 1].top() + valueCount(below);
    const int offset = qBound(highest + 1, y, lowest - 1) - highest;
    return above.dmxStart + offset * (below.dmxEnd - above.dmxStart) / (lowest - highest);
}

QRect presetEditorRect(const QRect& channelTile, const QRect& strip, int contentHeight)
{
    const int top = bottomEdge(channelTile);
    const int height = qMin(bottomEdge(strip) - 20 - top, contentHeight + kHeightBesidesPage);
    const int centred = (channelTile.left() + rightEdge(channelTile)) / 2 - kPresetEditorWidth / 2;
    // The right limit is applied last, so it wins where the strip is too narrow for both margins.
    const int left = qMin(qMax(centred, strip.left() + 16), rightEdge(strip) - 10 - kPresetEditorWidth);
    return {left, top, kPresetEditorWidth, height};
}

int pageHeight(int editorHeight)
{
    return editorHeight - kHeightBesidesPage;
}

} // namespace zephora
