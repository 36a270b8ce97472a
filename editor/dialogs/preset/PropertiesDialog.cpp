/*
 * Holds the layout and the saving that the property dialogs share. A derived constructor fills the
 * column and finishes with addButtons(). The first showEvent() records what the untouched controls
 * would store; accept() asks them again and copies into the preset just the fields that differ
 * between the two answers. So store() runs at least once before the user does anything, and must
 * depend on nothing but the preset and the controls.
 */
#include "editor/dialogs/preset/PropertiesDialog.h"

#include "editor/context/CatalogueLookups.h"
#include "editor/controls/basic/CEditValue.h"
#include "editor/controls/basic/CKorButton.h"
#include "editor/controls/basic/CKorInfo.h"
#include "editor/controls/basic/Painting.h"
#include "editor/dialogs/DialogButtons.h"
#include "editor/model/CPreset.h"
#include "support/dialogs/WindowPlacement.h"

#include <QBoxLayout>
#include <QPainter>

namespace zephora {
namespace {

constexpr int kMargin = 12;

// Suppose a file holds 150 and the control can only show 100: before and after are both 100, so
// the preset keeps 150. Once the user sets 80, the two differ and 80 is written.
template <typename... Fields>
void copyChanges(const CZFLPreset& before, const CZFLPreset& after, CZFLPreset& preset, Fields... fields)
{
    ((before.*fields != after.*fields ? void(preset.*fields = after.*fields) : void()), ...);
}

} // namespace

EitherOr::EitherOr(Word::Id first, Word::Id second, bool isSecond)
    : first_(new CKorButton(getWordText(first))), second_(new CKorButton(getWordText(second)))
{
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    for (CKorButton* box : {first_, second_}) {
        // Auto-exclusion works among buttons with the same parent. Each pair has its own EitherOr
        // as parent, so several pairs in one dialog don't disturb each other.
        box->setAutoExclusive(true);
        row->addWidget(box, 1);
        // Unlike toggled, clicked isn't emitted by setSecond(), and comes once per click instead
        // of once for each button.
        connect(box, &QAbstractButton::clicked, this, &EitherOr::changed);
    }
    setSecond(isSecond);
}

bool EitherOr::isSecond() const
{
    return second_->isChecked();
}

void EitherOr::setSecond(bool isSecond)
{
    (isSecond ? second_ : first_)->setChecked(true);
}

PropertiesDialog::PropertiesDialog(CPreset& preset, QWidget* parent)
    : QDialog(parent), preset_(preset), column_(new QVBoxLayout)
{
    setWindowTitle(preset.name);
    auto* whole = new QVBoxLayout(this);
    // The dialog keeps to the size its contents ask for, so it grows and shrinks as controls are
    // shown or hidden.
    whole->setSizeConstraint(QLayout::SetFixedSize);
    whole->setContentsMargins(0, 0, 0, 0);
    whole->setSpacing(0);
    column_->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    column_->setSpacing(10);
    // In a vertical box a strut sets a least width: 246, or 270 with both margins.
    column_->addStrut(246);
    whole->addLayout(column_);
}

void PropertiesDialog::addButtons()
{
    QLayout* const buttons = makeOkCancelRow(*this);
    buttons->setContentsMargins(kMargin, kMargin / 2, kMargin, kMargin);
    static_cast<QBoxLayout*>(layout())->addLayout(buttons);
    focusNextChild();
}

void PropertiesDialog::addWidget(QWidget* widget)
{
    column_->addWidget(widget);
}

void PropertiesDialog::addHelpText()
{
    auto* info = new CKorInfo(effectHelpText(preset_.function));
    info->setMinimumHeight(70);
    // Goes into the outer layout, above the column and outside its margins, whenever it is called.
    // The cast holds because the constructor installed a QVBoxLayout.
    static_cast<QBoxLayout*>(layout())->insertWidget(0, info);
}

QWidget* PropertiesDialog::addSeparator()
{
    auto* line = new QFrame;
    line->setObjectName("separator");
    line->setFixedHeight(1);
    return add(line);
}

void PropertiesDialog::addValueRows(const ValueScale& scale, const QPixmap& strip, bool singleValue)
{
    minimum_ = add(new ValueRow(singleValue ? ValueRow::Bound::Only : ValueRow::Bound::Minimum, this));
    minimum_->configure(scale, strip, preset_.paramMin);
    // maximum_ stays null here, which makes storeValues() leave paramMax alone.
    if (singleValue) return;
    maximum_ = add(new ValueRow(ValueRow::Bound::Maximum, this));
    maximum_->configure(scale, strip, preset_.paramMax);
}

void PropertiesDialog::storeValues(CZFLPreset& preset) const
{
    // Requires that addValueRows() has run; a dialog without value rows must not call this.
    preset.paramMin = minimum_->value();
    if (maximum_) preset.paramMax = maximum_->value();
}

CZFLPreset PropertiesDialog::answer() const
{
    // Starting from a copy of the preset makes fields that store() doesn't touch equal in both
    // answers, so they are never copied back.
    CZFLPreset edited(preset_);
    store(edited);
    return edited;
}

void PropertiesDialog::showEvent(QShowEvent*)
{
    // Can't be done in the constructor, where the derived store() and its controls don't exist
    // yet. Only the first showing counts; otherwise a dialog hidden and shown again would take
    // edited values as its starting point.
    if (!openedWith_) openedWith_.emplace(answer());
}

void PropertiesDialog::accept()
{
    // Typed text must be committed before answer() reads the controls. If that fails, the dialog
    // stays open and the preset unchanged.
    if (!CEditValue::commitAll(*this)) return;
    using P = CZFLPreset;
    // A field missing from this list isn't saved, even if store() sets it. If the dialog was never
    // shown, the preset itself serves for comparison.
    copyChanges(openedWith_.value_or(preset_), answer(), preset_, &P::paramMin, &P::paramMax, &P::levelMin,
                &P::levelMax, &P::effect, &P::random, &P::priority, &P::rotary, &P::shake, &P::indexed, &P::selfRotary,
                &P::showDimmer, &P::color, &P::color2, &P::target, &P::targetChannel);
    QDialog::accept();
}

void PropertiesDialog::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    fillVerticalGradient(painter, rect(), kDialogGradient);
}

void PropertiesDialog::mousePressEvent(QMouseEvent*)
{
    // A click on the bare ground of the dialog commits typed text as well; here a failure has no
    // further effect.
    CEditValue::commitAll(*this);
}

void PropertiesDialog::resizeEvent(QResizeEvent*)
{
    // The size also changes while the dialog is open, when rows appear, and could push its lower
    // edge off the screen.
    keepOnScreen(*this);
}

} // namespace zephora
