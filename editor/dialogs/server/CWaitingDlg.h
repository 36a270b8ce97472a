// Stands while the server or the disk is busy for a time that isn't known. Modeless.
#pragma once

#include <QDialog>

namespace zephora {

class CWaitingDlg : public QDialog
{
    Q_OBJECT

public:
    CWaitingDlg(const QString& title, QWidget* parent);

protected:
    void paintEvent(QPaintEvent* event) override;
};

} // namespace zephora
