// Searches the library server and downloads what the user picks.
#pragma once

#include <QDialog>

class QLineEdit;
class QListWidget;
class QListWidgetItem;

namespace zephora {

class EditorContext;

class CSearchZFLDlg : public QDialog
{
    Q_OBJECT

public:
    CSearchZFLDlg(EditorContext& context, QWidget* parent);

signals:
    void libraryDownloaded(const QString& path);

private:
    void search();
    void download(const QListWidgetItem* entry);

    EditorContext& context_;
    QLineEdit* const words_;
    QListWidget* const certified_;
    QListWidget* const others_;
};

} // namespace zephora
