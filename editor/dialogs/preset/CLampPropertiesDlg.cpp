/*
 * Maps two radio buttons and a seconds field onto effect and paramMin; showDelay() fills the field
 * from the preset, and store() reads the controls back into the copy that the base class hands it.
 */
#include "editor/dialogs/preset/CLampPropertiesDlg.h"

#include "editor/model/CPreset.h"

#include <QBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QRadioButton>
#include <QRegularExpressionValidator>

namespace zephora {

CLampPropertiesDlg::CLampPropertiesDlg(CPreset& preset, QWidget* parent)
    : PropertiesDialog(preset, parent), after_(new QRadioButton(getWordText(Word::After))), seconds_(new QLineEdit)
{
    QRadioButton* const classic = add(new QRadioButton(getWordText(Word::Classic)));
    // Nine digits at most keep the number within the range of toInt(); an empty field is stored as
    // 0.
    seconds_->setValidator(new QRegularExpressionValidator(QRegularExpression("[0-9]{0,9}"), this));
    seconds_->setAlignment(Qt::AlignCenter);
    seconds_->setFixedWidth(60);
    auto* row = new QHBoxLayout;
    row->addWidget(after_);
    row->addWidget(seconds_);
    row->addWidget(new QLabel("s."), 1);
    column().addLayout(row);

    (preset.effect ? after_ : classic)->setChecked(true);
    connect(after_, &QRadioButton::toggled, this, &CLampPropertiesDlg::showDelay);
    showDelay();
    addButtons();
}

void CLampPropertiesDlg::showDelay()
{
    seconds_->setEnabled(after_->isChecked());
    // preset_ doesn't change before OK, so switching away and back shows the original seconds
    // again, not the ones typed meanwhile.
    seconds_->setText(after_->isChecked() ? QString::number(preset_.paramMin) : QString());
}

void CLampPropertiesDlg::store(CZFLPreset& preset) const
{
    preset.effect = after_->isChecked();
    if (preset.effect) preset.paramMin = seconds_->text().toInt();
}

} // namespace zephora
