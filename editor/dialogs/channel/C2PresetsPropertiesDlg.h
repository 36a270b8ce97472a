// The dialog of a two-presets channel: its master channel, and which ranges of the master select which preset group.
// OK writes both into the channel.
#pragma once

#include "editor/model/CZFLChannel.h"

#include <QDialog>

class QComboBox;

namespace zephora {

class CChannel;
class CDmxRange;
class CMode;

class C2PresetsPropertiesDlg : public QDialog
{
    Q_OBJECT

public:
    C2PresetsPropertiesDlg(const CMode& mode, CChannel& channel, QWidget* parent = nullptr);

    void accept() override;

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    void listMasterCandidates();

    const CMode& mode_;
    CChannel& channel_;
    QComboBox* const masterList_; // an entry's data is the channel's position, or -1
    CDmxRange* const ranges_;
    QVector<zflDmxRange> openedWith_; // can differ from a file's, which stay unless the user changes something
};

} // namespace zephora
