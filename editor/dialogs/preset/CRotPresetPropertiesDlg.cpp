/*
 * Builds a dialog whose controls depend on the preset's function. A target channel and a priority
 * button are there for every function; frequencies add a linear or random choice, and the two
 * wheel rotations a DMX level range. store() reads them back and takes a null pointer as a control
 * that wasn't built. The target is kept both as a position in the mode and as a pointer to the
 * channel.
 */
#include "editor/dialogs/preset/CRotPresetPropertiesDlg.h"

#include "editor/controls/basic/CKorButton.h"
#include "editor/controls/basic/CKorStatic.h"
#include "editor/model/CMode.h"
#include "editor/model/PresetTargets.h"

#include <QBoxLayout>
#include <QComboBox>

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;

bool isIndex(F function)
{
    return function == F::GoboIndex || function == F::PrismIndex;
}

bool turnsPrism(F function)
{
    return function == F::PrismRotation || function == F::PrismIndex;
}

QPixmap stripOf(const CPreset& preset)
{
    const F function = preset.function;
    if (isSpeed(function)) return effectStrip("speed");
    if (function == F::GoboShake) return effectStrip("shake");
    const char* const name = turnsPrism(function)               ? "prism"
                             : function == F::ColorRotation     ? "colorWheel"
                             : function == F::GoboWheelRotation ? "goboWheel"
                                                                : "gobo";
    // For an index the effect flag is ignored, so the strip is the same whatever the flag holds.
    return effectStrip(name, preset.effect && !isIndex(function));
}

// Pan, Red and Cyan are labelled as the group they stand for, other channels by their own name.
QString targetName(const CZFLChannel& channel)
{
    if (channel.type == T::Pan) return "X / Y ";
    if (channel.type == T::Red) return "RGB ";
    return channel.type == T::Cyan ? "CMY " : channel.name;
}

} // namespace

CRotPresetPropertiesDlg::CRotPresetPropertiesDlg(CPreset& preset, const CMode& mode, QWidget* parent)
    : PropertiesDialog(preset, parent), mode_(mode)
{
    const F function = preset.function;
    // What is neither a speed nor an index, such as a rotation or a shake, is measured as a
    // frequency and so gets the random choice below.
    const ValueScale scale = isSpeed(function)   ? ValueScale::percent()
                             : isIndex(function) ? ValueScale::angle()
                                                 : ValueScale::frequency();
    addHelpText();
    addTargetChoice();
    if (scale.isFrequency()) random_ = add(new EitherOr(Word::Linear, Word::Random, preset.random));
    addSeparator();
    addValueRows(scale, stripOf(preset), function == F::SpeedFix);
    if (function == F::ColorRotation || function == F::GoboWheelRotation) addLevelRange();
    addButtons();
}

void CRotPresetPropertiesDlg::addTargetChoice()
{
    add(new CKorStatic(getWordText(Word::SelectTargetChannel)));
    target_ = new QComboBox;
    target_->setObjectName("target");
    // The first item added becomes the current one, so this entry stays selected if the loop
    // doesn't meet the preset's channel. store() then writes -1 as the target.
    target_->addItem(getWordText(Word::NoChannels), -1);
    for (int position = 0; position < mode_.channelCount(); ++position) {
        const CChannel& channel = mode_.channel(position);
        // A file may have chosen another channel than we would offer.
        const bool isChosen = &channel == preset_.targetChannel;
        if (!isChosen && !canBeTarget(preset_.function, channel)) continue;
        // Skipped channels make rows and positions differ, hence the position as data. If only
        // positions 2 and 5 qualify, they land in rows 1 and 2 and read Ch 3 and Ch 6.
        target_->addItem(targetName(channel) + QString(" (Ch %1)").arg(position + 1), position);
        if (isChosen) target_->setCurrentIndex(target_->count() - 1);
    }
    priority_ = new CKorButton(getWordText(Word::Priority));
    priority_->setChecked(preset_.priority);

    auto* row = new QHBoxLayout;
    row->addWidget(target_, 1);
    row->addWidget(priority_, 1);
    column().addLayout(row);
}

void CRotPresetPropertiesDlg::addLevelRange()
{
    addSeparator();
    auto* row = new QHBoxLayout;
    const auto addLevel = [row](const char* caption, int selected) {
        auto* box = new QComboBox;
        // The entries run from 0 without gaps, so an index is the level itself, and store() can
        // narrow it to quint8 without loss.
        for (int level = 0; level <= 255; ++level)
            box->addItem(QString::number(level));
        box->setCurrentIndex(selected);
        row->addWidget(new QLabel(caption));
        row->addWidget(box, 1);
        return box;
    };
    levelMin_ = addLevel("Dmx Min :", preset_.levelMin);
    levelMax_ = addLevel("Dmx Max :", preset_.levelMax);
    column().addLayout(row);
}

void CRotPresetPropertiesDlg::store(CZFLPreset& preset) const
{
    storeValues(preset);
    if (random_) preset.random = random_->isSecond();
    preset.priority = priority_->isChecked();
    // Position and pointer have to change together, as accept() copies them as separate fields.
    preset.target = target_->currentData().toInt();
    preset.targetChannel = mode_.channelAt(preset.target);
    // Both level boxes are built together, so one test covers them. Without them the preset's
    // levels stay.
    if (!levelMin_) return;
    preset.levelMin = quint8(levelMin_->currentIndex());
    preset.levelMax = quint8(levelMax_->currentIndex());
}

} // namespace zephora
