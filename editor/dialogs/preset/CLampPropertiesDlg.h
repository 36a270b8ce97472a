// Sets whether a lamp preset takes effect at once, or after it has been held for some seconds.
#pragma once

#include "editor/dialogs/preset/PropertiesDialog.h"

class QLineEdit;
class QRadioButton;

namespace zephora {

class CLampPropertiesDlg : public PropertiesDialog
{
    Q_OBJECT

public:
    CLampPropertiesDlg(CPreset& preset, QWidget* parent);

private:
    void showDelay();
    void store(CZFLPreset& preset) const override;

    QRadioButton* const after_;
    QLineEdit* const seconds_;
};

} // namespace zephora
