// The administrator's panel: sends the active library, and searches and synchronises with the library server.
#pragma once

#include "editor/dialogs/server/CLibUploader.h"

#include <QDialog>

namespace zephora {

class CAdminDlg : public QDialog
{
    Q_OBJECT

public:
    CAdminDlg(EditorContext& context, QWidget* parent);

signals:
    void libraryDownloaded(const QString& path);

private:
    void OnSearchLibrary();

    EditorContext& context_;
    CLibUploader uploader_;
};

} // namespace zephora
