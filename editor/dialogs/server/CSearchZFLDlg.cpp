#include "editor/dialogs/server/CSearchZFLDlg.h"

#include "editor/dialogs/DialogButtons.h"
#include "editor/dialogs/server/CLibUploader.h"
#include "editor/dialogs/server/ServerSession.h"
#include "editor/server/ServerProtocol.h"
#include "support/StoredPath.h"
#include "support/dialogs/Dialogs.h"

#include <QDir>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>

namespace zephora {
namespace {

constexpr int kAddressRole = Qt::UserRole;

void addEntries(QListWidget& list, const QStringList& addresses)
{
    for (const QString& address : addresses)
        (new QListWidgetItem(nameInAddress(address), &list))->setData(kAddressRole, address);
}

} // namespace

CSearchZFLDlg::CSearchZFLDlg(EditorContext& context, QWidget* parent)
    : QDialog(parent), context_(context), words_(new QLineEdit), certified_(new QListWidget), others_(new QListWidget)
{
    setWindowTitle("Enter key word(s) to search an ZFL file");
    QPushButton* button = makeDialogButton("Search");
    button->setDefault(true);
    connect(button, &QPushButton::clicked, this, &CSearchZFLDlg::search);

    auto* results = new QGroupBox("Results");
    auto* lists = new QVBoxLayout(results);
    for (const auto& [label, list] : {std::pair("Certified :", certified_), std::pair("Not certified :", others_)}) {
        lists->addWidget(new QLabel(label));
        lists->addWidget(list);
        connect(list, &QListWidget::itemDoubleClicked, this, &CSearchZFLDlg::download);
    }
    auto* layout = new QGridLayout(this);
    layout->addWidget(words_, 0, 0);
    layout->addWidget(button, 0, 1);
    layout->addWidget(results, 1, 0, 1, 2);
    layout->addWidget(new QLabel("Double click on a file to download it and save it"), 2, 0, 1, 2, Qt::AlignCenter);
    resize(440, 440);
}

void CSearchZFLDlg::search()
{
    certified_->clear();
    others_->clear();
    QStringList certified, others;
    if (words_->text().isEmpty() || !ServerSession(context_, this)->serverSearch(certified, others, words_->text()))
        return;
    addEntries(*certified_, certified);
    addEntries(*others_, others);
}

void CSearchZFLDlg::download(const QListWidgetItem* entry)
{
    // The name is the server's: it must not lead out of the library folder.
    QDir().mkpath(libraryFolder());
    const QString proposed = StoredPath::place(libraryFolder(), entry->text());
    if (proposed.isEmpty() || !QDir().mkpath(QFileInfo(proposed).path()))
        return Dialogs::critical(this, "Error", "Cannot download this file");

    const QString path = Dialogs::saveFileName(this, {}, proposed, "ZFL Files (*.zfl2 *.zfl)", "zfl2");
    if (!path.isEmpty() && CLibUploader(context_, this).downloadFile(path, entry->data(kAddressRole).toString()))
        emit libraryDownloaded(path);
}

} // namespace zephora
