// Asks for the fade time and the wait time of a step. It changes nothing itself: the caller takes the times after an
// accepted run. GUI thread.
#pragma once

#include "Core/show/ORVTime.h"

#include <QDialog>

class CORVStep;
class QControlTimeEditor;

class QDialogStepSettings : public QDialog
{
    Q_OBJECT

public:
    explicit QDialogStepSettings(const CORVStep& step, QWidget* parent = nullptr);

    // Zero until the dialog is accepted.
    const ORVTime& fadeTime() const { return fadeTime_; }
    const ORVTime& waitTime() const { return waitTime_; }

public slots:
    void accept() override;

private:
    ORVTime fadeTime_;
    ORVTime waitTime_;
    QControlTimeEditor* fadeEditor_;
    QControlTimeEditor* waitEditor_;
};
