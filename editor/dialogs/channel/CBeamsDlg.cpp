/*
 * Keeps the number of beams in the slider, which the edit box and the plan follow. A typed number
 * goes to the slider, whose change signal then updates the box and lays out a new grid. The
 * positions live in the plan, and the caller fetches them with layoutPositions().
 */
#include "editor/dialogs/channel/CBeamsDlg.h"

#include "editor/controls/basic/CKorStatic.h"
#include "editor/controls/fixture/CBeamsCtrl.h"
#include "editor/dialogs/DialogButtons.h"
#include "editor/dialogs/Refusals.h"
#include "editor/dialogs/WorkGuard.h"
#include "editor/model/ChannelBeams.h"
#include "editor/support/Words.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QLineEdit>
#include <QRegularExpressionValidator>
#include <QSlider>

namespace zephora {

CBeamsDlg::CBeamsDlg(const QVector<zflBeamPos>& positions, QWidget* parent)
    : QDialog(parent), slider_(new QSlider(Qt::Horizontal)), countEdit_(new QLineEdit), plan_(new CBeamsCtrl)
{
    setWindowTitle(getWordText(Word::LightBeam));
    // Positions beyond kMaxBeamCount are dropped here, so that the plan and the slider's range
    // agree.
    plan_->setBeams(positions.mid(0, kMaxBeamCount));
    slider_->setRange(1, kMaxBeamCount);
    // Set before the signals are connected, or the change would replace the given positions with a
    // grid. With no positions, the slider's range turns 0 into 1.
    slider_->setValue(plan_->beams().size());
    countEdit_->setText(QString::number(beamCount()));
    countEdit_->setAlignment(Qt::AlignCenter);
    countEdit_->setFixedWidth(48);
    // Six digits always fit into an int. The empty text is allowed while typing and counts as 0.
    countEdit_->setValidator(new QRegularExpressionValidator(QRegularExpression("[0-9]{0,6}"), this));
    auto* freePositioning = new QCheckBox(getWordText(Word::FreePositioning));
    connect(slider_, &QSlider::valueChanged, this, &CBeamsDlg::onCountChanged);
    connect(countEdit_, &QLineEdit::textEdited, this, &CBeamsDlg::onCountTyped);
    connect(freePositioning, &QCheckBox::toggled, this, [this](bool on) { plan_->freePlacement = on; });

    auto* countRow = new QHBoxLayout;
    countRow->addWidget(slider_);
    countRow->addWidget(countEdit_);
    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(new CKorStatic(getWordText(Word::SetBeams)));
    layout->addLayout(countRow);
    layout->addWidget(plan_);
    layout->addWidget(freePositioning);
    layout->addLayout(makeOkCancelRow(*this));
    // On the slider, an arrow key would lay out the beams anew.
    plan_->setFocus();
    // The layout is captured in its stored form once the plan is filled, so merely opening the
    // dialog doesn't count as a change.
    new WorkGuard(*this, [this, shown = layoutPositions()] { return layoutPositions() != shown; });
}

int CBeamsDlg::beamCount() const
{
    return slider_->value();
}

QVector<zflBeamPos> CBeamsDlg::layoutPositions() const
{
    return beamCount() > 1 ? plan_->positions() : QVector<zflBeamPos>();
}

void CBeamsDlg::onCountTyped(const QString& text)
{
    // The slider limits the number to its range, so a difference afterwards shows that the text
    // was out of range: 0 or an empty box gives 1. setText() doesn't emit textEdited, so
    // correcting the box doesn't lead back here.
    slider_->setValue(text.toInt());
    if (text.toInt() == beamCount()) return;
    // Selected, so that emptying the box and typing 8 gives 8 beams, not 18.
    countEdit_->setText(QString::number(beamCount()));
    countEdit_->selectAll();
    if (!text.isEmpty()) showLimits(*countEdit_, slider_->minimum(), slider_->maximum());
}

void CBeamsDlg::onCountChanged(int count)
{
    // Compared as numbers, so that a typed "08" isn't rewritten to "8" under the cursor.
    if (countEdit_->text().toInt() != count) countEdit_->setText(QString::number(count));
    plan_->setGrid(count);
}

} // namespace zephora
