// Edits a preset that acts on another channel: a rotation, a shake, an index or a speed.
#pragma once

#include "editor/dialogs/preset/PropertiesDialog.h"

class QComboBox;

namespace zephora {

class CMode;

class CRotPresetPropertiesDlg : public PropertiesDialog
{
    Q_OBJECT

public:
    CRotPresetPropertiesDlg(CPreset& preset, const CMode& mode, QWidget* parent);

private:
    void addTargetChoice();
    void addLevelRange();
    void store(CZFLPreset& preset) const override;

    const CMode& mode_;
    QComboBox* target_ = nullptr; // each entry's data is the position of its channel
    CKorButton* priority_ = nullptr;
    EitherOr* random_ = nullptr;
    QComboBox* levelMin_ = nullptr;
    QComboBox* levelMax_ = nullptr;
};

} // namespace zephora
