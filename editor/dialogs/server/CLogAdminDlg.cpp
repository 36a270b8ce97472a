#include "editor/dialogs/server/CLogAdminDlg.h"

#include "editor/context/EditorContext.h"
#include "editor/dialogs/DialogButtons.h"
#include "editor/dialogs/server/ServerSession.h"
#include "editor/server/ServerProtocol.h"

#include <QFormLayout>
#include <QLineEdit>
#include <QPushButton>

namespace zephora {

CLogAdminDlg::CLogAdminDlg(EditorContext& context, QWidget* parent)
    : QDialog(parent), context_(context), login_(new QLineEdit(context.login.adminLogin)),
      password_(new QLineEdit(context.login.adminPassword))
{
    setWindowTitle("Admin" + QString(46, ' ') + "Version:" + kServerProtocolVersion);
    setMinimumWidth(380);
    password_->setEchoMode(QLineEdit::Password);
    QPushButton* ok = makeDialogButton("OK");
    connect(ok, &QPushButton::clicked, this, &QDialog::accept);
    auto* form = new QFormLayout(this);
    form->addRow("Login :", login_);
    form->addRow("Password :", password_);
    form->addRow(ok);
    form->setAlignment(ok, Qt::AlignRight);
}

void CLogAdminDlg::accept()
{
    Login& login = context_.login;
    login.adminLogin = login_->text();
    login.adminPassword = password_->text();
    ServerSession server(context_, this);
    if (!server->serverLogin(login.adminLogin, login.adminPassword, login.adminId)) login.adminId = 0;
    if (login.isLoggedIn()) server->serverFetchMailData(login.serverMailData, login.adminId);
    QDialog::accept();
}

} // namespace zephora
