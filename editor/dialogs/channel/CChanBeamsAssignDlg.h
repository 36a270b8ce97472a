// A table of the channels of a mode against the fixture's beams, with a tick where a channel acts on a beam. It only
// shows; the mode must outlive it.
#pragma once

#include <QDialog>

namespace zephora {

class CZFLMode;

class CChanBeamsAssignDlg : public QDialog
{
    Q_OBJECT

public:
    CChanBeamsAssignDlg(int beamCount, const CZFLMode& mode, QWidget* parent = nullptr);
};

} // namespace zephora
