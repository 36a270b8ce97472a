// Turns what was picked in a palette into presets of a channel.
#pragma once

#include "editor/context/CPresetParam.h"
#include "editor/controls/presets/PresetSite.h"
#include "editor/model/ChannelType.h"

#include <QVector>

namespace zephora {

class CPreset;

// The function of a rotation or index preset on a channel of that type; Undefined if the type doesn't tell.
PresetFunction linkedPresetKind(ChannelType type, bool indexed);

// Gives a preset the parameters with which its function starts.
void applyFunctionDefaults(CPreset& preset, int beamOpening);

// Fills a preset from an entry and gives it the start values of its function; its range stays. The caller makes the
// name unique. The user is asked for the kind of a rotation that the channel's type doesn't tell; false if he doesn't
// answer, and the preset is then a free one.
bool initFromPending(const PresetSite& site, CPreset& preset, const CCurPreset& entry);

// Inserts the entries behind the preset at `after`, or behind the last one for -1, and on request shares out all values
// anew, unless somebody has sized the ranges. Returns false, after a message, if there is no room.
bool insertPendingPresets(const PresetSite& site, const QVector<CCurPreset>& entries, int after, bool shareEqually);

} // namespace zephora
