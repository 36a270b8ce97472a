// The window that shows, live, what is sent on each universe. The main window makes it once and shows it when asked; it
// reads the show's output frame and changes nothing. GUI thread.
#pragma once

#include <QBasicTimer>
#include <QDialog>

class QControlDmxOut;
class QTabBar;

class QDialogDmxOut : public QDialog
{
    Q_OBJECT

public:
    explicit QDialogDmxOut(QWidget* parent = nullptr);

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    void timerEvent(QTimerEvent* event) override;

private:
    void showUniverses(int count);

    QTabBar* tabs_;
    QControlDmxOut* levels_;
    QBasicTimer refresh_;
};
