/*
 * Offers a choice of rotation types from the catalogue and writes the chosen one straight into the
 * preset. The constructor narrows the list by the indexed argument and by preset.effect. OK and
 * Cancel both end in done(), which resets the preset's catalogue place and mark in either case.
 */
#include "editor/dialogs/preset/CRotTypeDlg.h"

#include "editor/context/EditorContext.h"
#include "editor/controls/palette/CellGrid.h"
#include "editor/controls/presets/PendingPresets.h"
#include "editor/dialogs/DialogButtons.h"
#include "editor/model/CPreset.h"
#include "editor/support/Words.h"

#include <QBoxLayout>

namespace zephora {

CRotTypeDlg::CRotTypeDlg(EditorContext& context, CPreset& preset, bool indexed, QWidget* parent)
    : QDialog(parent), context_(context), preset_(preset), grid_(new CellGrid(context, PaletteMode::SingleChoice, this))
{
    // The catalogue holds the two indexations, and then each rotation to the left and to the right.
    const QVector<CPresetParam>& types = context.catalogues.rotationTypes();
    // Rotations alternate in direction, so a step of 2 keeps to one. With eight types, effect set
    // gives 2, 4 and 6, effect unset 3, 5 and 7; indexed gives 0 and 1.
    const int first = indexed ? 0 : preset.effect ? 2 : 3;
    QVector<CCurPreset> entries;
    for (int index = first; index < (indexed ? 2 : types.size()); index += indexed ? 1 : 2)
        entries += CCurPreset(types.at(index), PresetFamily::Rotation);
    grid_->setMinimumSize(180, 40);
    grid_->resize(grid_->minimumSize());
    grid_->setEntries(entries);
    // done() takes the first selected entry after OK, so something has to be selected from the
    // start.
    grid_->selectOnly(0);
    connect(grid_, &CellGrid::confirmed, this, &QDialog::accept);

    setWindowTitle(getWordText(Word::Rotation));
    auto* column = new QVBoxLayout(this);
    column->setSizeConstraint(QLayout::SetFixedSize);
    column->addWidget(grid_);
    column->addLayout(makeOkCancelRow(*this, untranslatedText("OK"), untranslatedText("Annuler")));
}

void CRotTypeDlg::done(int result)
{
    preset_.catalogueGroup = preset_.cataloguePosition = -1;
    preset_.marked = false;
    if (result == Accepted || preset_.function == PresetFunction::Undefined) {
        // value(0) gives a default entry, not an error, if the family is empty.
        const CPresetParam entry = result == Accepted ? CPresetParam(grid_->entries().at(grid_->selection().first()))
                                                      : context_.catalogues.presets(PresetFamily::Free).value(0);
        preset_.function = entry.kind;
        preset_.icon = entry.iconPath;
        preset_.cataloguePosition = entry.position;
        // After OK the preset keeps its own name; only the fallback brings one along.
        if (result != Accepted) preset_.name = entry.name;
        preset_.showDimmer = false;
        // Comes after the function is set, because the start values depend on it.
        applyFunctionDefaults(preset_, context_.getActiveBeamOpening());
    }
    QDialog::done(result);
}

} // namespace zephora
