// The dialog that changes the type of a channel: the effect palette as a picker.
#pragma once

#include "editor/controls/channels/CDrawEffects.h"

#include <QDialog>

namespace zephora {

// A click selects a row, where the palette would start a drag.
class CSelChannel : public CDrawEffects
{
    Q_OBJECT

public:
    using CDrawEffects::CDrawEffects;

    void selectRow(int row);
    int selectedRow() const { return selectedRow_; }
    bool wasRowClicked() const { return wasRowClicked_; }

signals:
    void rowDoubleClicked();

protected:
    void paintLive(QPainter& painter) override;
    void onMousePress(const MouseInput& mouse) override;
    void onDoubleClick(const MouseInput& mouse) override;

private:
    int selectedRow_ = 0;
    bool wasRowClicked_ = false;
};

class CChannelDlg : public QDialog
{
    Q_OBJECT

public:
    CChannelDlg(EditorContext& context, int rowIndex, QWidget* parent = nullptr);

    // A row of the channel type table.
    int rowIndex() const { return picker_->selectedRow(); }
    bool wasRowClicked() const { return picker_->wasRowClicked(); }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    CSelChannel* const picker_;
};

} // namespace zephora
