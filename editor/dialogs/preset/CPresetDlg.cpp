/*
 * Runs a single-choice preset palette as a dialog. restoreChoice() selects what the preset has and
 * remembers the resulting choice in restored_; choice() reads the palette's present state, and
 * newChoice() compares the two. On accept, a choice that differs becomes the one entry of
 * context.drag.curPresets. The preset itself isn't changed here.
 */
#include "editor/dialogs/preset/CPresetDlg.h"

#include "editor/context/EditorContext.h"
#include "editor/controls/palette/CColorManufacturer.h"
#include "editor/controls/palette/CColorPicker.h"
#include "editor/dialogs/DialogButtons.h"
#include "editor/dialogs/DialogWindow.h"
#include "editor/model/CPreset.h"
#include "editor/support/Words.h"

#include <QBoxLayout>

#include <algorithm>
#include <tuple>

namespace zephora {
namespace {

// The icon decides: positions shift when a catalogue is read again, and only tell apart entries with the same icon.
int findEntry(const QVector<CCurPreset>& entries, const QString& iconPath, int position)
{
    // The first entry with the icon is taken, and a later one replaces it only if its position
    // matches. With the same icon at positions 3 and 7, a search for 7 gives the second entry and
    // a search for 9 the first. No match on the icon gives -1.
    int found = -1;
    for (int index = 0; index < entries.size(); ++index)
        if (entries[index].iconPath.compare(iconPath, Qt::CaseInsensitive) == 0 &&
            (found < 0 || entries[index].position == position))
            found = index;
    return found;
}

// The palette has one entry for all rotations and one for all indexations.
PresetFunction paletteFunction(PresetFunction function)
{
    using F = PresetFunction;
    if (function == F::GoboRotation || function == F::GoboWheelRotation || function == F::PrismRotation)
        return F::ColorRotation;
    return function == F::PrismIndex ? F::GoboIndex : function;
}

// Searches the families in order from Dimmer, and the first that lists the function wins. The
// function is translated for the palette first, so PrismRotation is looked up as ColorRotation.
// Free is the answer when no family lists it.
PresetFamily familyOf(PresetFunction function, const Catalogues& catalogues)
{
    const auto hasFunction = [&](const CPresetParam& entry) { return entry.kind == paletteFunction(function); };
    for (int family = int(PresetFamily::Dimmer); family < kPresetFamilyCount; ++family) {
        const QVector<CPresetParam>& entries = catalogues.presets(PresetFamily(family));
        if (std::any_of(entries.begin(), entries.end(), hasFunction)) return PresetFamily(family);
    }
    return PresetFamily::Free;
}

// Two absent choices count as equal, an absent and a present one don't. The name is left out of
// the comparison.
bool isSame(const std::optional<CCurPreset>& a, const std::optional<CCurPreset>& b)
{
    const auto values = [](const CCurPreset& entry) {
        return std::tuple(entry.family, entry.kind, entry.iconPath, entry.position, entry.color, entry.color2);
    };
    return a && b ? values(*a) == values(*b) : !a && !b;
}

} // namespace

CSelPreset::CSelPreset(EditorContext& context, QWidget* parent)
    : CDrawPresets(context, parent, PaletteMode::SingleChoice), context_(context)
{
    setFixedSize(356, 394);
    connect(this, &CDrawPresets::familyShown, this, &CSelPreset::highlightChoice);
    connect(&icons(), &CellGrid::chosen, this, [this](int index) {
        // A copy of the entry is kept and not its index, because an index means nothing once the
        // grid shows another family.
        chosenIcon_ = icons().entries().at(index);
        colorFilters().clearSelection();
    });
}

void CSelPreset::restoreChoice(const CPreset& preset)
{
    if (preset.function == PresetFunction::Color) {
        colorPicker().setColor(preset.color);
    } else if (preset.function == PresetFunction::HalfColor) {
        colorPicker().setTwoColors(preset.color, preset.color2);
    } else {
        // The family has to be shown first: the search below runs over the entries that the grid
        // holds at that moment.
        selectFamily(familyOf(preset.function, context_.catalogues));
        const int index = findEntry(icons().entries(), preset.icon, preset.cataloguePosition);
        if (index >= 0) chosenIcon_ = icons().entries().at(index);
        // Needed although familyShown leads here too: when the page was switched, chosenIcon_
        // wasn't set yet.
        highlightChoice();
    }
    // Read back from the palette rather than from the preset, so that a value which the palette
    // shows differently doesn't pass for a new choice.
    restored_ = choice();
}

void CSelPreset::highlightChoice()
{
    // On the page of another family the grid is left alone, and chosenIcon_ is kept until its own
    // page is shown again.
    if (chosenIcon_ && chosenIcon_->family == family())
        icons().selectOnly(findEntry(icons().entries(), chosenIcon_->iconPath, chosenIcon_->position));
}

std::optional<CCurPreset> CSelPreset::choice() const
{
    if (family() == PresetFamily::Color) return colorPicker().preset();
    return family() == PresetFamily::ColorFilters ? colorFilters().chosenFilter() : chosenIcon_;
}

std::optional<CCurPreset> CSelPreset::newChoice() const
{
    const std::optional<CCurPreset> chosen = choice();
    return isSame(chosen, restored_) ? std::nullopt : chosen;
}

CPresetDlg::CPresetDlg(EditorContext& context, const CPreset& preset, QWidget* parent)
    : QDialog(parent), context_(context), name_(preset.name), picker_(new CSelPreset(context, this))
{
    setWindowTitle(getWordText(Word::Presets));
    auto* column = new QVBoxLayout(this);
    column->setSizeConstraint(QLayout::SetFixedSize);
    column->addWidget(picker_);
    column->addLayout(makeOkCancelRow(*this, untranslatedText("OK"), untranslatedText("Annuler")));

    picker_->restoreChoice(preset);
    connect(&picker_->icons(), &CellGrid::confirmed, this, &QDialog::accept);
    connect(&picker_->colorFilters().grid(), &CellGrid::confirmed, this, &QDialog::accept);
    connect(&picker_->colorPicker(), &CColorPicker::confirmed, this, &QDialog::accept);
}

void CPresetDlg::accept()
{
    // Cleared before the test, so that OK with an unchanged choice leaves the list empty instead
    // of keeping earlier entries.
    context_.drag.curPresets.clear();
    if (std::optional<CCurPreset> entry = picker_->newChoice()) {
        entry->name = name_;
        context_.drag.curPresets += *entry;
    }
    QDialog::accept();
}

void CPresetDlg::paintEvent(QPaintEvent*)
{
    paintPaletteGround(*this, {88, 183, 239});
}

} // namespace zephora
