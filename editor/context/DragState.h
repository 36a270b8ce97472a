// What is being dragged between the controls of a view. The source sets a flag and fills in what it carries; the
// control that gets the release calls EditorContext::endDrag. Whatever takes the release, nothing is dragged
// afterwards.
#pragma once

#include "editor/context/CPresetParam.h"
#include "editor/context/DragCursors.h"

#include <QVector>

namespace zephora {

// The control that got the release.
enum class DragSource { View, EffectPalette, PresetPalette, ChannelStrip, PresetEditor, FixtureSummary };

enum class DragKind { ChannelType, PendingPresets, TileOut, PresetOut };

// The channel type chosen for the next insertion.
struct ChannelTemplate
{
    // 0 to 26: a row of the effect palette. -1 to -8: Pan, Tilt, Red, Green, Blue, Cyan, Magenta, Yellow.
    int listPosition = 0;
    QString name;
};

struct DragState
{
    bool dragChannelType = false;    // currentChannelTypeRow, from the effect palette
    bool dragPendingPresets = false; // curPresets, from the preset palette or a colour control
    bool dragTileOut = false;        // a channel, out of the strip
    bool dragPresetOut = false;      // a preset, out of the preset editor

    ChannelTemplate currentChannelTypeRow;
    QVector<CCurPreset> curPresets;

    DragCursors cursors;

    void letGo()
    {
        dragChannelType = dragPendingPresets = dragTileOut = dragPresetOut = false;
        cursors.releaseDragCursors();
    }
};

} // namespace zephora
