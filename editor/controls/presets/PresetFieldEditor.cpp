/*
 * Lays a text box over one field of a preset's tile and writes what was typed back to the channel.
 * Opening a box first commits the former one, while the stored channel, index and field still
 * belong to it. A commit checks a number against the possible range, closes the box or leaves it
 * open, applies the text, then signals and at last reports a refusal. The preset is remembered by
 * its index, so a box has to be committed or cancelled before presets move.
 */
#include "editor/controls/presets/PresetFieldEditor.h"

#include "editor/controls/basic/CEditName.h"
#include "editor/controls/basic/Fonts.h"
#include "editor/controls/presets/PresetEditing.h"
#include "editor/controls/presets/PresetLayout.h"
#include "editor/controls/presets/PresetRanges.h"
#include "editor/dialogs/Refusals.h"

#include <QRegularExpressionValidator>

namespace zephora {
namespace {

// The zones of the numbers are too tight for three digits and a caret.
QRect roomy(const QRect& zone)
{
    constexpr QSize kSize(28, 18);
    // A zone 19 wide and 13 high gets a box of 28 by 18. It ends two pixels further right, and the
    // other seven extra pixels go to the left.
    return {QPoint(zone.right() + 3 - kSize.width(), zone.center().y() + 1 - kSize.height() / 2), kSize};
}

} // namespace

PresetFieldEditor::PresetFieldEditor(QWidget& editor)
    : nameEdit_(new CEditName(&editor)), valueEdit_(new CEditName(&editor))
{
    nameEdit_->useFont(sharedFont(2));
    valueEdit_->useFont(sharedFont(1));
    valueEdit_->setValidator(new QRegularExpressionValidator(QRegularExpression("[0-9]*"), valueEdit_));
    for (CEditName* box : {nameEdit_, valueEdit_}) {
        box->hide();
        connect(box, &CEditName::enterPressed, this, [this] { commit(true); });
    }
}

PresetField PresetFieldEditor::fieldAt(const PresetZones& zones, const QPoint& point, bool isFirst, bool isLast)
{
    if (zones.name.contains(point)) return PresetField::Name;
    if (zones.defaultValue.contains(point)) return PresetField::Default;
    // possibleStarts() reads the preset before this one and possibleEnds() the one after it, so
    // these two fields must not be offered where that neighbour doesn't exist.
    if (!isFirst && zones.start.contains(point)) return PresetField::Start;
    if (!isLast && zones.end.contains(point)) return PresetField::End;
    return PresetField::None;
}

void PresetFieldEditor::open(CChannel& channel, int index, PresetField field, const PresetZones& zones)
{
    commit();
    channel_ = &channel;
    index_ = index;
    field_ = field;
    const CPreset& preset = channel.preset(index);
    if (field == PresetField::Name) nameEdit_->open(zones.name.adjusted(-1, -1, 1, 1), preset.name);
    if (field == PresetField::Default) valueEdit_->open(roomy(zones.defaultValue), QString::number(preset.dmxDefault));
    if (field == PresetField::Start) valueEdit_->open(roomy(zones.start), QString::number(preset.dmxStart));
    if (field == PresetField::End) valueEdit_->open(roomy(zones.end), QString::number(preset.dmxEnd));
}

bool PresetFieldEditor::commit(bool keepsRefusedValue)
{
    // cancel() resets field_, so the steps after it need this copy.
    const PresetField field = field_;
    if (field == PresetField::None) return false;
    if (field == PresetField::Name) {
        cancel();
        if (nameEdit_->isChanged()) commitRename(nameEdit_->text());
        emit committed();
        return true;
    }
    bool isNumber = false;
    const int typed = valueEdit_->text().toInt(&isNumber);
    // The validator admits digits of any length. A number too long for an int fails to convert and
    // becomes -1, which lies below the DMX values and is refused just like 300.
    const int value = isNumber ? typed : -1;
    const ValueRange possible = possibleValues(field);
    // A box that was left untouched or emptied is neither refused nor applied; it just closes.
    const bool isTyped = valueEdit_->isChanged() && !valueEdit_->text().isEmpty();
    const bool isRefused = isTyped && !possible.contains(value);
    if (isRefused && keepsRefusedValue)
        // As if it had been opened with this value, so that nothing happens when it is left.
        valueEdit_->open(valueEdit_->geometry(), valueEdit_->text());
    else
        cancel();
    if (isTyped) commitNumber(field, value);
    emit committed();
    // Last, since anything can happen while the message is open.
    if (isRefused) refuseNumber(valueEdit_->parentWidget(), possible.lowest, possible.highest);
    return true;
}

void PresetFieldEditor::cancel()
{
    // Reset before the focus moves, so that a commit called in the meantime finds no open box and
    // returns false.
    field_ = PresetField::None;
    for (CEditName* box : {nameEdit_, valueEdit_}) {
        // Qt would hand the focus of a hidden widget to the next one in the tab order. The editor
        // takes it instead.
        if (box->hasFocus()) box->parentWidget()->setFocus();
        box->hide();
    }
}

void PresetFieldEditor::commitRename(const QString& text)
{
    if (text.isEmpty()) return;
    CPreset& preset = channel_->preset(index_);
    preset.name = text;
    makeNameUnique(*channel_, preset);
}

ValueRange PresetFieldEditor::possibleValues(PresetField field) const
{
    if (field == PresetField::Start) return possibleStarts(*channel_, index_);
    if (field == PresetField::End) return possibleEnds(*channel_, index_);
    return possibleDefaults(channel_->preset(index_));
}

void PresetFieldEditor::commitNumber(PresetField field, int value)
{
    if (field == PresetField::Default) setTypedDefault(channel_->preset(index_), value);
    if (field == PresetField::Start) setTypedStart(*channel_, index_, value);
    if (field == PresetField::End) setTypedEnd(*channel_, index_, value);
}

} // namespace zephora
