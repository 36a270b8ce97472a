#include "editor/dialogs/server/CProgressDlg.h"

#include <QLabel>
#include <QProgressBar>
#include <QVBoxLayout>

namespace zephora {

CProgressDlg::CProgressDlg(const QString& title, int steps, QWidget* parent)
    : QDialog(parent), bar_(new QProgressBar), percentage_(new QLabel)
{
    setWindowTitle(title);
    setMinimumWidth(360);
    bar_->setRange(0, steps);
    bar_->setTextVisible(false);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(bar_);
    layout->addWidget(percentage_, 0, Qt::AlignCenter);
    stepTo(0);
}

void CProgressDlg::stepTo(int step)
{
    bar_->setValue(qMin(step, bar_->maximum()));
    percentage_->setText(QString::number(qint64(bar_->value()) * 100 / bar_->maximum()) + '%');
}

} // namespace zephora
