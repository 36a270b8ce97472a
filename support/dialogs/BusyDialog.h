// Says what is going on while another thread does the work, and keeps the user away from the program meanwhile. Nobody
// can close it before the work is done. Lives on the GUI thread's stack.
#pragma once

#include <QProgressDialog>

#include <functional>

class QLabel;
class QProgressBar;

class BusyDialog : public QProgressDialog
{
public:
    BusyDialog(const QString& text, QWidget* parent);

    // Shows the dialog, and returns when the work has ended in a thread of the pool.
    void run(const std::function<void()>& work);
    // For what goes on until the user stops it: shows the dialog with that button.
    void runUntilStopped(const QString& buttonText);

    // With a maximum of 0 the bar only shows that something is happening. The text is plain.
    void showProgress(unsigned value, unsigned maximum, const QString& text);

    void reject() override;

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    QLabel* label_;
    QProgressBar* bar_;
    bool working_ = false;
};
