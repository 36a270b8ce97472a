// Logs an administrator in at the library server. It closes as accepted whether or not that worked: the context's
// login tells.
#pragma once

#include <QDialog>

class QLineEdit;

namespace zephora {

class EditorContext;

class CLogAdminDlg : public QDialog
{
    Q_OBJECT

public:
    CLogAdminDlg(EditorContext& context, QWidget* parent);

    void accept() override;

private:
    EditorContext& context_;
    QLineEdit* const login_;
    QLineEdit* const password_;
};

} // namespace zephora
