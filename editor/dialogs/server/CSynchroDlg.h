// Asks whether, and into which folder, the server's whole library shall be unpacked.
#pragma once

#include <QDialog>

class QLineEdit;

namespace zephora {

class CSynchroDlg : public QDialog
{
    Q_OBJECT

public:
    explicit CSynchroDlg(QWidget* parent);

    QString folder() const;

private:
    QLineEdit* const folder_;
};

} // namespace zephora
