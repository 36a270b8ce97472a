#include "editor/dialogs/server/CLibUploader.h"

#include "editor/context/EditorContext.h"
#include "editor/dialogs/server/CSendLibDlg.h"
#include "editor/dialogs/server/CSynchroDlg.h"
#include "editor/dialogs/server/ServerSession.h"
#include "support/dialogs/Dialogs.h"

#include <QFileInfo>

namespace zephora {

bool CLibUploader::refuse(const QString& text)
{
    Dialogs::critical(parent_, "Error", text);
    return false;
}

bool CLibUploader::prepare()
{
    if (!context_.login.isLoggedIn()) return refuse("Invalid Login or Password");
    DocumentBase* document = context_.activeDocument();
    if (!document) return refuse("No document !!");
    if (!document->pathName().isEmpty() && QFileInfo(document->pathName()).suffix().toLower() != "zfl2")
        return refuse("You must have an zfl2 file !!");
    document_ = document;
    return true;
}

bool CLibUploader::canSend() const
{
    return document_ && !document_->pathName().isEmpty();
}

LibraryFiles CLibUploader::files() const
{
    return LibraryFiles::of(document_->pathName(), document_->library.modeCount());
}

void CLibUploader::sendToServer()
{
    if (!canSend()) return;
    const Login& login = context_.login;
    document_->library.creator = login.adminLogin;
    document_->SetModifiedFlag();
    if (!document_->saveForUpload()) return;
    ServerSession server(context_, parent_);
    if (server.report(server->serverUpload(files(), login.adminId, login.certifiedLibrary), "Send server successful !!",
                      "Send server failed !!"))
        emit context_.serverStateChanged(document_);
}

void CLibUploader::sendByEmail()
{
    if (!canSend()) return;
    Login& login = context_.login;
    CSendLibDlg dialog(login, document_->title(), parent_);
    // A letter that wasn't sent opens again as it was written.
    do {
        if (Dialogs::exec(dialog) != QDialog::Accepted) return;
    } while (!send(dialog.mail()));
    if (dialog.mail().requestId > 0) login.serverMailData.removeMailRequest(dialog.request());
    if (login.certifiedLibrary) emit context_.serverStateChanged(document_);
}

bool CLibUploader::send(const Mail& mail)
{
    if (!document_->saveForUpload()) return false;
    const Login& login = context_.login;
    ServerSession server(context_, parent_);
    const bool isSent =
        server->serverSendMail(mail, files(), login.adminId, login.certifiedLibrary, login.certifiedLibrary);
    return server.report(isSent, "Send email successful !!", "Send email failed !!");
}

void CLibUploader::synchronize()
{
    CSynchroDlg dialog(parent_);
    if (Dialogs::exec(dialog) != QDialog::Accepted) return;
    ServerSession server(context_, parent_);
    server.report(server->serverSynchronize(dialog.folder()), "Synchro successful !!", "Synchro failed !!");
    emit context_.libraryReplaced();
}

bool CLibUploader::downloadFile(const QString& path, const QString& url)
{
    ServerSession server(context_, parent_);
    return server.report(server->serverDownload(url, path), "Download successful", "Cannot download this file");
}

bool queryServerState(const EditorContext& context, DocumentBase& document, int modeCount, QWidget* parent)
{
    ServerCopies copies;
    if (document.pathName().isEmpty()) return true;
    const LibraryFiles files = LibraryFiles::of(document.pathName(), modeCount);
    if (!ServerSession(context, parent)->serverQueryFileState(context.login.adminId, files, copies)) return false;
    document.serverDateZfl = copies.zfl.date;
    document.serverPathZfl = copies.zfl.url;
    document.serverDateZfl2 = copies.zfl2.date;
    document.serverPathZfl2 = copies.zfl2.url;
    return true;
}

} // namespace zephora
