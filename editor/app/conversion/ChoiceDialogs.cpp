/*
 * Builds a small modal question from two radio buttons and an OK/Cancel row, and turns the button
 * left checked into an enum value. The base class lays out the dialog; each derived class gives
 * the texts, checks its default and reads the answer after the dialog has closed.
 */
#include "editor/app/conversion/ChoiceDialogs.h"

#include "editor/dialogs/DialogButtons.h"
#include "editor/support/Words.h"

#include <QRadioButton>
#include <QVBoxLayout>

namespace zephora {

TwoChoicesDialog::TwoChoicesDialog(QWidget* parent, const QString& title, const QString& firstText,
                                   const QString& secondText)
    : QDialog(parent), first_(new QRadioButton(firstText)), second_(new QRadioButton(secondText))
{
    constexpr int kSmallestWidth = 280;
    setWindowTitle(title);
    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->setContentsMargins(18, 18, 18, 14);
    layout->setSpacing(10);
    // The fixed size constraint makes the dialog follow its content, so this strut keeps short
    // captions from narrowing it below 280 plus margins.
    layout->addStrut(kSmallestWidth);
    layout->addWidget(first_);
    layout->addWidget(second_);
    layout->addSpacing(8);
    layout->addLayout(makeOkCancelRow(*this));
}

CConvertDlg::CConvertDlg(QWidget* parent)
    : TwoChoicesDialog(parent, "Folders conversion ", "'ZFL 2002'  =>  'ZFL 2008'", "'ZFL 2008'  =>  'ZFL 2002'")
{
    first_->setChecked(true);
}

CConvertDlg::Direction CConvertDlg::direction() const
{
    // The first caption is 2002 to 2008, hence ToZfl2, although the enum names ToZfl first.
    return first_->isChecked() ? Direction::ToZfl2 : Direction::ToZfl;
}

CSaveAsModeDlg::CSaveAsModeDlg(QWidget* parent)
    : TwoChoicesDialog(parent, getWordText(Word::Options), getWordText(Word::SaveColorsAsIcons),
                       getWordText(Word::SaveColorsAsRgb))
{
    second_->setChecked(true);
}

ColorExport CSaveAsModeDlg::colorExport() const
{
    return first_->isChecked() ? ColorExport::NearestIcons : ColorExport::RgbValues;
}

} // namespace zephora
