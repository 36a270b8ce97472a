// The dialog that sets how many beams a fixture has and where they lie. It works on a copy of the positions.
#pragma once

#include "editor/model/CLibZFL.h"

#include <QDialog>

class QLineEdit;
class QSlider;

namespace zephora {

class CBeamsCtrl;

class CBeamsDlg : public QDialog
{
    Q_OBJECT

public:
    explicit CBeamsDlg(const QVector<zflBeamPos>& positions, QWidget* parent = nullptr);

    int beamCount() const;
    // As a fixture type stores them: moved to the origin, and none for a single beam.
    QVector<zflBeamPos> layoutPositions() const;

private:
    void onCountTyped(const QString& text);
    void onCountChanged(int count);

    QSlider* const slider_;
    QLineEdit* const countEdit_;
    CBeamsCtrl* const plan_;
};

} // namespace zephora
