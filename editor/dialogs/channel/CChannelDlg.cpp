/*
 * Shows the channel types as a drawn palette and lets the user pick one row. Mouse input reaches
 * the picker, which keeps the selected row. The dialog turns a double click into acceptance and
 * passes the picker's state on through its accessors.
 */
#include "editor/dialogs/channel/CChannelDlg.h"

#include "editor/controls/channels/ChannelTypeTable.h"
#include "editor/dialogs/DialogButtons.h"
#include "editor/dialogs/DialogWindow.h"
#include "editor/support/Words.h"

#include <QBoxLayout>

namespace zephora {

void CSelChannel::selectRow(int row)
{
    selectedRow_ = row;
    update();
}

void CSelChannel::paintLive(QPainter& painter)
{
    // The selected row is drawn last, so it looks pressed even while the pointer is over it.
    if (hotEntry() >= 0) drawIcon(painter, hotEntry(), IconState::Hot);
    drawIcon(painter, selectedRow_, IconState::Pressed);
}

void CSelChannel::onMousePress(const MouseInput& mouse)
{
    trackPointer(mouse.point);
    // A press that hits no entry leaves both the selection and wasRowClicked() as they were.
    if (!mouse.isLeft() || hotEntry() < 0) return;
    wasRowClicked_ = true;
    selectRow(hotEntry());
}

void CSelChannel::onDoubleClick(const MouseInput& mouse)
{
    if (mouse.isLeft()) emit rowDoubleClicked();
}

CChannelDlg::CChannelDlg(EditorContext& context, int rowIndex, QWidget* parent)
    : QDialog(parent), picker_(new CSelChannel(context))
{
    setWindowTitle(getWordText(Word::Channel));
    // Calling selectRow directly leaves wasRowClicked() false, so a row that was merely
    // preselected can be told from one that the user pressed.
    picker_->selectRow(rowIndex);
    connect(picker_, &CSelChannel::rowDoubleClicked, this, &QDialog::accept);

    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(picker_);
    layout->addLayout(makeOkCancelRow(*this));
}

void CChannelDlg::paintEvent(QPaintEvent*)
{
    paintPaletteGround(*this, {137, 202, 246});
}

} // namespace zephora
