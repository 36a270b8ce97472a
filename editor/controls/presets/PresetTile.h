// How the tile of one preset looks, and what its tool tips say.
#pragma once

#include <QPixmap>

namespace zephora {

class Catalogues;
class CPreset;
struct PresetZones;

enum class PresetTileState { Plain, Hovered, Pressed };

void drawPresetTile(QPainter& painter, const PresetZones& zones, const CPreset& preset, const Catalogues& catalogues,
                    PresetTileState state);

// The catalogue's icon for a preset, tinted for a gobo; never null.
QPixmap presetIcon(const CPreset& preset, const Catalogues& catalogues);

// Empty where the tile has nothing to explain.
QString presetToolTip(const PresetZones& zones, const CPreset& preset, const QPoint& point);

} // namespace zephora
