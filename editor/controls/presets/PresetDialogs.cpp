#include "editor/controls/presets/PresetDialogs.h"

namespace zephora {

bool runPresetSelectionDialog(const PresetSite&, const CPreset&)
{
    return false;
}

bool runRotationTypeDialog(const PresetSite&, CPreset&, bool)
{
    return false;
}

bool runRotationPropertiesDialog(const PresetSite&, CPreset&)
{
    return false;
}

bool runGoboPropertiesDialog(const PresetSite&, CPreset&)
{
    return false;
}

bool runLampPropertiesDialog(const PresetSite&, CPreset&)
{
    return false;
}

bool runPresetPropertiesDialog(const PresetSite&, CPreset&)
{
    return false;
}

} // namespace zephora
