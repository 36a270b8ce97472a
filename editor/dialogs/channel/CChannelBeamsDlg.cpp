/*
 * Offers one check box for each beam and one for all of them. The choice is held in beamChecked_,
 * and the boxes only display it: each click updates that list, and showChoice() then sets the
 * boxes from it. So the single beams come back when "All" is unticked.
 */
#include "editor/dialogs/channel/CChannelBeamsDlg.h"

#include "editor/controls/basic/CKorStatic.h"
#include "editor/dialogs/DialogButtons.h"
#include "editor/model/ChannelBeams.h"
#include "editor/support/Words.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>

namespace zephora {
namespace {

constexpr int kBoxesPerColumn = 20;

// Thirteen columns in a language of long words are wider than a laptop's screen.
QWidget* scrollingSideways(QWidget* content, int maximumWidth)
{
    // Content that fits is returned as it is. Otherwise the area takes ownership of it and is made
    // higher by the scroll bar, which would else cover the last row and force vertical scrolling
    // too.
    const QSize size = content->sizeHint();
    if (size.width() <= maximumWidth) return content;
    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setWidget(content);
    area->setFixedSize(maximumWidth, size.height() + area->horizontalScrollBar()->sizeHint().height());
    return area;
}

} // namespace

CChannelBeamsDlg::CChannelBeamsDlg(const QVector<quint8>& beams, int beamCount, QWidget* parent)
    : QDialog(parent), allBeams_(new QCheckBox(getWordText(Word::All)))
{
    setWindowTitle(getWordText(Word::LightBeam));
    auto* boxes = new QWidget;
    auto* grid = new QGridLayout(boxes);
    grid->setContentsMargins({});
    grid->setVerticalSpacing(2);
    for (int beam = 0; beam < qBound(1, beamCount, kMaxBeamCount); ++beam) {
        auto* box = new QCheckBox(getWordText(Word::LightBeam) + ' ' + QString::number(beam + 1));
        // clicked, unlike toggled, isn't emitted by setChecked(), so showChoice() can set the
        // boxes without calling onBeamBox().
        connect(box, &QCheckBox::clicked, this, [=](bool checked) { onBeamBox(beam, checked); });
        // Filled column by column: beam 45 goes to row 5 of column 2.
        grid->addWidget(box, beam % kBoxesPerColumn, beam / kBoxesPerColumn);
        beamBoxes_ += box;
        beamChecked_ += beams.contains(beam);
    }
    // Nothing is set if the list is empty or names only beams beyond the count. At least one box
    // exists, so index 0 is valid.
    if (!beamChecked_.contains(true)) beamChecked_[0] = true;
    allBeams_->setChecked(beams.isEmpty());
    connect(allBeams_, &QCheckBox::toggled, this, &CChannelBeamsDlg::showChoice);
    showChoice();

    auto* title = new CKorStatic(getWordText(Word::SelectChannelBeams) + ':');
    title->setMinimumWidth(200);
    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(title);
    layout->addWidget(allBeams_);
    layout->addWidget(scrollingSideways(boxes, screen()->availableSize().width() - 60));
    layout->addLayout(makeOkCancelRow(*this));
}

void CChannelBeamsDlg::showChoice()
{
    const bool all = allBeams_->isChecked();
    for (int beam = 0; beam < beamBoxes_.size(); ++beam) {
        beamBoxes_[beam]->setEnabled(!all);
        beamBoxes_[beam]->setChecked(!all && beamChecked_[beam]);
    }
}

void CChannelBeamsDlg::onBeamBox(int beam, bool checked)
{
    // Counted before the change: if the only chosen beam is unticked, it stays chosen, and
    // showChoice() puts back the tick that the click removed.
    const bool isLast = beamChecked_.count(true) == 1;
    beamChecked_[beam] = checked || isLast;
    showChoice();
}

QVector<quint8> CChannelBeamsDlg::beams() const
{
    QVector<quint8> chosen;
    // With "All" ticked the loop doesn't start and the list stays empty. Ticking each beam singly
    // gives the full list instead.
    for (int beam = 0; beam < beamChecked_.size() && !allBeams_->isChecked(); ++beam)
        if (beamChecked_[beam]) chosen += beam;
    return chosen;
}

} // namespace zephora
