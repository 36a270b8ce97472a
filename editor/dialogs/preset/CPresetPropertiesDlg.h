// Edits the levels of a dimmer, iris, zoom, focus, frost, filter or smoke preset, or the frequencies of one that
// pulses, strobes or rolls.
#pragma once

#include "editor/dialogs/preset/PropertiesDialog.h"

namespace zephora {

class CPresetPropertiesDlg : public PropertiesDialog
{
    Q_OBJECT

public:
    // The fixture's beam opening is the widest zoom.
    CPresetPropertiesDlg(CPreset& preset, int beamOpening, QWidget* parent);

private:
    void store(CZFLPreset& preset) const override;

    EitherOr* random_ = nullptr;
    EitherOr* pulse_ = nullptr;
};

} // namespace zephora
