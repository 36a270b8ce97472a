// Where the preset editor shows the presets of a channel. The tiles are stacked, each a fixed height plus one pixel
// per DMX value, so all geometry follows from the ranges and none is stored. Coordinates are those before scrolling.
#pragma once

#include <QRect>
#include <QVector>

namespace zephora {

class CChannel;
class CPreset;

constexpr int kPresetEditorWidth = 172;
// The height of the editor's header, and of its footer.
constexpr int kPresetFrameHeight = 27;

// The tile of each preset, in order. The tiles are narrower while the channel's `stripScrolled` is set.
QVector<QRect> layoutPresets(const CChannel& channel);
int presetStripHeight(const CChannel& channel);

// The five check boxes of a tile.
enum class PresetFlag { Default, Proportional, Rotary, Shake, Index };
constexpr PresetFlag kPresetFlags[] = {PresetFlag::Default, PresetFlag::Proportional, PresetFlag::Rotary,
                                       PresetFlag::Shake, PresetFlag::Index};

bool offersFlag(const CPreset& preset, PresetFlag flag);
bool isFlagSet(const CPreset& preset, PresetFlag flag);

// The parts of one tile.
struct PresetZones
{
    PresetZones(const QRect& tile, const CPreset& preset);

    QRect flagBox(PresetFlag flag) const;

    QRect tile;
    QRect name;
    QRect icon;
    QRect badge;
    QRect flags; // around the check boxes
    QRect targetLine;
    QRect track; // the slider of the default value
    QRect thumb;
    QRect defaultValue;
    QRect start;
    QRect end;
};

// The band around the lower edge of a tile in which its boundary can be gripped.
QRect boundaryBand(const QRect& tile);
// The band below the last tile. Presets dropped there share out all values anew, unless somebody has sized the ranges.
QRect bandBelow(const QRect& lastTile);

// The default value for a slider thumb that is dragged to `y`.
int defaultValueAt(const CPreset& preset, const QRect& track, int y);
// The end of the preset at `upper`, which is not the last, when its lower edge is dragged to `y`.
int boundaryValueAt(const CChannel& channel, int upper, int y);

// The editor's place in the channel strip: below `channelTile` and within `strip`, as high as its content allows.
QRect presetEditorRect(const QRect& channelTile, const QRect& strip, int contentHeight);
// The height in which an editor of the given height shows tiles.
int pageHeight(int editorHeight);

} // namespace zephora
