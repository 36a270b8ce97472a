/*
 * Edits how a gobo or prism moves, and whether its speed follows the DMX level. The constructor
 * fills the controls from the preset. Clicks go through onMovementClicked or
 * onProportionalClicked, which keep the boxes consistent, and then through showMovement, which
 * works out what is visible, enabled and on which scale. The controls hold the state until store()
 * writes it into the preset that it is given.
 */
#include "editor/dialogs/preset/CGoboPropertiesDlg.h"

#include "editor/controls/basic/CEditValue.h"
#include "editor/controls/basic/CKorButton.h"
#include "editor/controls/basic/CKorStatic.h"
#include "editor/controls/basic/Painting.h"
#include "editor/controls/palette/Eyedropper.h"
#include "editor/model/CPreset.h"
#include "support/dialogs/Dialogs.h"

#include <QColorDialog>
#include <QGridLayout>
#include <QPainter>
#include <QToolButton>

#include <tuple>

namespace zephora {

CGoboPropertiesDlg::CGoboPropertiesDlg(CPreset& preset, QWidget* parent) : PropertiesDialog(preset, parent)
{
    if (preset.isGobo()) addColorRow();
    addMovements();
    // details_ collects the widgets that showMovement shows only while the speed follows the
    // level.
    details_ += addSeparator();
    // An indexed preset opens as linear whatever its flag says, which fits the control being
    // disabled for it.
    random_ = add(new EitherOr(Word::Linear, Word::Random, preset.random && !preset.indexed));
    counterClockwise_ = add(new EitherOr(Word::Clockwise, Word::CounterClockwise, preset.effect));
    details_ += addSeparator();
    // The scale and strip given here are only a start; showMovement sets those of the actual
    // movement when the rows are shown.
    addValueRows(ValueScale::frequency(), effectStrip("gobo"), false);
    details_ += {random_, counterClockwise_, minimum_, maximum_};

    // A change of direction swaps the strip but must keep the values, hence no reset.
    connect(counterClockwise_, &EitherOr::changed, this, [this] { showMovement(false); });
    showMovement(false);
    // Has to follow showMovement, which enables this control for everything but a shake.
    if (preset.indexed) counterClockwise_->setEnabled(false); // until a movement is clicked
    addButtons();
}

void CGoboPropertiesDlg::addColorRow()
{
    auto* eyedropper = new Eyedropper;
    connect(eyedropper, &Eyedropper::picked, this, &CGoboPropertiesDlg::setColor);
    colorButton_ = new QToolButton;
    colorButton_->setIconSize({48, 20});
    connect(colorButton_, &QToolButton::clicked, this, [this] {
        QColorDialog dialog(color_, this);
        if (Dialogs::exec(dialog) == Accepted) setColor(dialog.currentColor());
    });
    setColor(toQColor(preset_.color));

    auto* row = new QHBoxLayout;
    row->addWidget(new CKorStatic(getWordText(Word::HelpGoboColor)), 1);
    row->addWidget(eyedropper);
    row->addWidget(colorButton_);
    column().addLayout(row);
}

// The starting colour, the eyedropper and the colour dialog all come through here, which keeps
// color_ and the swatch in step. The button must exist before the first call.
void CGoboPropertiesDlg::setColor(const QColor& color)
{
    color_ = color;
    QPixmap swatch(colorButton_->iconSize());
    swatch.fill(color);
    {
        // The inner block ends the painter before the pixmap is handed to the icon.
        QPainter painter(&swatch);
        drawFrame(painter, swatch.rect(), Qt::gray);
    }
    colorButton_->setIcon(swatch);
}

void CGoboPropertiesDlg::addMovements()
{
    const bool isGobo = preset_.isGobo();
    auto* grid = new QGridLayout;
    column().addLayout(grid);
    const auto addMovement = [&](Movement movement, Word::Id word, bool checked) {
        CKorButton* const box = movements_[movement] = new CKorButton(getWordText(word));
        box->setChecked(checked);
        // The number of the movement is both its index in movements_ and its place in the grid,
        // two to a row.
        grid->addWidget(box, movement / 2, movement % 2);
        connect(box, &QAbstractButton::clicked, this, [this, movement] { onMovementClicked(movement); });
    };
    addMovement(Rotating, isGobo ? Word::RotatingGobo : Word::RotatingPrism, preset_.rotary);
    addMovement(Shaking, Word::GoboShake, preset_.shake);
    addMovement(Indexed, isGobo ? Word::GoboIndexation : Word::Index, preset_.indexed);
    // A prism gets this box too, only hidden, because is() and keepOnly() use every entry of
    // movements_.
    movements_[Shaking]->setVisible(isGobo);

    proportional_ = add(new CKorButton(getWordText(isGobo ? Word::GoboSpeedFollowsDmx : Word::PrismSpeedFollowsDmx)));
    proportional_->setWrapWidth(246);
    proportional_->setChecked(preset_.showDimmer && moves());
    connect(proportional_, &QAbstractButton::clicked, this, &CGoboPropertiesDlg::onProportionalClicked);
}

bool CGoboPropertiesDlg::is(Movement movement) const
{
    return movements_[movement]->isChecked();
}

void CGoboPropertiesDlg::keepOnly(Movement movement)
{
    // setChecked() doesn't emit clicked(), so this can't lead back into onMovementClicked.
    for (CKorButton* box : movements_)
        box->setChecked(box == movements_[movement]);
}

// Runs after the box has changed. If the speed follows the level, only the movement just switched
// on remains. For example, with Rotating active, a click on Shaking clears Rotating, sets the
// direction back to clockwise and opens the full frequency range.
void CGoboPropertiesDlg::onMovementClicked(Movement movement)
{
    // Once the last movement is off, there is no speed left to follow the level.
    if (!moves()) proportional_->setChecked(false);
    if (is(movement)) {
        if (proportional_->isChecked()) keepOnly(movement);
        if (proportional_->isChecked() || movement != Rotating) counterClockwise_->setSecond(false);
        if (movement == Indexed) random_->setSecond(false);
    }
    showMovement(true);
}

void CGoboPropertiesDlg::onProportionalClicked()
{
    // Several movements may be checked up to now, but the value rows describe just one. Rotating
    // wins over Shaking, and Shaking over Indexed. The box is enabled only while something moves,
    // so the last case needs no test.
    if (proportional_->isChecked()) keepOnly(is(Rotating) ? Rotating : is(Shaking) ? Shaking : Indexed);
    showMovement(true);
}

// With reset, the values open to the whole range of the scale; without it, they stay as they are.
void CGoboPropertiesDlg::showMovement(bool reset)
{
    proportional_->setEnabled(moves());
    random_->setEnabled(!is(Indexed));
    counterClockwise_->setEnabled(!is(Shaking));
    for (QWidget* widget : qAsConst(details_))
        widget->setVisible(proportional_->isChecked());
    if (!proportional_->isChecked()) return;

    // Takes over what is still being typed before the values are read and the scale may change.
    CEditValue::commitAll(*this);
    // A stored preset may be both indexed and shaking; the shake then decides the scale and the
    // strip.
    const ValueScale scale = is(Indexed) && !is(Shaking) ? ValueScale::angle() : ValueScale::frequency();
    const QPixmap strip =
        is(Shaking) ? effectStrip("shake")
                    : effectStrip(preset_.isGobo() ? "gobo" : "prism", counterClockwise_->isSecond() && !is(Indexed));
    minimum_->configure(scale, strip, reset ? 0 : minimum_->value());
    maximum_->configure(scale, strip, reset ? scale.maximum : maximum_->value());
}

void CGoboPropertiesDlg::store(CZFLPreset& preset) const
{
    storeValues(preset);
    // What stands still may be shown with a level, too; that isn't ours to change.
    const bool movesOrMoved = moves() || preset.rotary || preset.shake || preset.indexed;
    if (movesOrMoved) preset.showDimmer = proportional_->isChecked();
    preset.rotary = is(Rotating);
    preset.shake = is(Shaking);
    preset.indexed = is(Indexed);
    preset.random = random_->isSecond();
    preset.effect = counterClockwise_->isSecond();
    // A file may hold a level without a speed that follows it. The box shows only one of them, so the other joins it
    // when the movement is changed.
    const auto movement = [](const CZFLPreset& p) {
        return std::tuple(p.paramMin, p.paramMax, p.rotary, p.shake, p.indexed, p.effect, p.showDimmer);
    };
    // Compares the result with preset_, so the argument must be a different object, or no change
    // would ever show. If a preset has a level but no speed that follows it, a new colour leaves
    // selfRotary alone, while a new maximum sets it.
    if (movesOrMoved && movement(preset) != movement(preset_)) preset.selfRotary = proportional_->isChecked();
    // A prism has no colour row, so color_ was never filled for it.
    if (preset_.isGobo()) preset.color = toColorRef(color_);
}

} // namespace zephora
