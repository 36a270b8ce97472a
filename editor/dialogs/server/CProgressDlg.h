// Shows how far a download has come. Modeless.
#pragma once

#include <QDialog>

class QLabel;
class QProgressBar;

namespace zephora {

class CProgressDlg : public QDialog
{
    Q_OBJECT

public:
    CProgressDlg(const QString& title, int steps, QWidget* parent);

    void stepTo(int step);

private:
    QProgressBar* const bar_;
    QLabel* const percentage_;
};

} // namespace zephora
