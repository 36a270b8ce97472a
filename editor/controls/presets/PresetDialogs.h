// The modal dialogs that the preset editor opens. Each returns whether it was confirmed; the caller then marks the
// document as modified, runs the check and repaints.
#pragma once

#include "editor/controls/presets/PresetSite.h"

namespace zephora {

class CPreset;

// Leaves the choice in the context's drag.curPresets.
bool runPresetSelectionDialog(const PresetSite& site, const CPreset& preset);

// These write into the preset.
bool runRotationTypeDialog(const PresetSite& site, CPreset& preset, bool indexed);
bool runRotationPropertiesDialog(const PresetSite& site, CPreset& preset);
bool runGoboPropertiesDialog(const PresetSite& site, CPreset& preset); // also for prisms
bool runLampPropertiesDialog(const PresetSite& site, CPreset& preset);
bool runPresetPropertiesDialog(const PresetSite& site, CPreset& preset);

} // namespace zephora
