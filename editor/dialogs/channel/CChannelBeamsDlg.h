// The dialog that chooses the beams on which one channel acts.
#pragma once

#include <QDialog>

class QCheckBox;

namespace zephora {

class CChannelBeamsDlg : public QDialog
{
    Q_OBJECT

public:
    // An empty list of beams means all of them, here and in the result.
    CChannelBeamsDlg(const QVector<quint8>& beams, int beamCount, QWidget* parent = nullptr);

    QVector<quint8> beams() const;

private:
    void showChoice();
    void onBeamBox(int beam, bool checked);

    QCheckBox* const allBeams_;
    QVector<QCheckBox*> beamBoxes_;
    QVector<bool> beamChecked_; // kept while "All" is ticked; at least one is set
};

} // namespace zephora
