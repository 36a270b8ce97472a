/*
 * Lets the user choose a master channel and edit the DMX ranges, both in controls of the dialog.
 * The channel itself is written only in accept(), so Cancel has nothing to undo. The ranges as
 * first shown are kept, to tell later whether the user has changed them.
 */
#include "editor/dialogs/channel/C2PresetsPropertiesDlg.h"

#include "editor/controls/basic/CKorStatic.h"
#include "editor/controls/basic/Painting.h"
#include "editor/controls/channels/CDmxRange.h"
#include "editor/dialogs/DialogButtons.h"
#include "editor/dialogs/WorkGuard.h"
#include "editor/model/CMode.h"
#include "editor/support/Words.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QPainter>

namespace zephora {

C2PresetsPropertiesDlg::C2PresetsPropertiesDlg(const CMode& mode, CChannel& channel, QWidget* parent)
    : QDialog(parent), mode_(mode), channel_(channel), masterList_(new QComboBox), ranges_(new CDmxRange)
{
    setWindowTitle(channel.name);
    auto* question = new CKorStatic(getWordText(Word::MasterChannelQuestion));
    question->setAlignment(Qt::AlignCenter);
    masterList_->setMinimumWidth(194);
    listMasterCandidates();
    ranges_->setFixedSize(474, 60);
    ranges_->setRanges(channel.ranges);
    // Read back from the control rather than from the channel, since the control may hold the
    // ranges in another form. It has to follow setRanges().
    openedWith_ = ranges_->segments().ranges();

    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->setSpacing(10);
    layout->addWidget(question);
    layout->addWidget(masterList_, 0, Qt::AlignHCenter);
    layout->addWidget(ranges_);
    layout->addLayout(makeOkCancelRow(*this));
    new WorkGuard(*this, [this] { return ranges_->segments().ranges() != openedWith_; });
}

void C2PresetsPropertiesDlg::listMasterCandidates()
{
    // The first entry added becomes the current one, so this stays chosen if no candidate is the
    // master.
    masterList_->addItem(getWordText(Word::NoChannels), -1);
    for (int i = 0; i < mode_.channelCount(); ++i) {
        const CChannel& candidate = mode_.channel(i);
        // A file may have chosen another master than we would offer.
        const bool isChosen = &candidate == channel_.masterChannel;
        if (!isChosen && (candidate.lsb || &candidate == &channel_)) continue;
        // Skipped channels make the entry's place differ from the channel's position, so the
        // position is stored. If channel 1 is being edited and channel 2 is an LSB, entry 1 is
        // channel 3 with the data 2.
        masterList_->addItem(QString("%1 (Ch %2)").arg(candidate.name, QString::number(i + 1)), i);
        if (isChosen) masterList_->setCurrentIndex(masterList_->count() - 1);
    }
}

void C2PresetsPropertiesDlg::accept()
{
    channel_.masterChannel = mode_.channelAt(masterList_->currentData().toInt());
    const QVector<zflDmxRange> ranges = ranges_->segments().ranges();
    // Ranges are written if the channel isn't a two-presets channel yet, has none, or the user
    // changed them. Otherwise its own stay exactly as they were.
    if (!channel_.twoPresets || channel_.ranges.isEmpty() || ranges != openedWith_) channel_.ranges = ranges;
    QDialog::accept();
}

void C2PresetsPropertiesDlg::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    fillVerticalGradient(painter, rect(), kDialogGradient);
}

} // namespace zephora
