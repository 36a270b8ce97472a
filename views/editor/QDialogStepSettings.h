// Asks for the fade time and the wait time of steps, beginning with those of one. It changes nothing itself: the caller
// takes what was entered after an accepted run. GUI thread.
#pragma once

#include <QDialog>

class CORVStep;
class QControlTimeEditor;
struct CORVStepParam;

class QDialogStepSettings : public QDialog
{
    Q_OBJECT

public:
    explicit QDialogStepSettings(const CORVStep& step, QWidget* parent = nullptr);

    // What the user left alone stays as each step has it.
    void takeEntries(CORVStepParam& parameters) const;

private:
    QControlTimeEditor* fadeEditor_;
    QControlTimeEditor* waitEditor_;
};
