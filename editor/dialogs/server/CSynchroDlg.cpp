#include "editor/dialogs/server/CSynchroDlg.h"

#include "editor/dialogs/DialogButtons.h"
#include "editor/server/LibraryServer.h"
#include "support/dialogs/Dialogs.h"

#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

namespace zephora {

CSynchroDlg::CSynchroDlg(QWidget* parent) : QDialog(parent), folder_(new QLineEdit(libraryFolder()))
{
    setWindowTitle("Synchro ZFL");
    folder_->setReadOnly(true);
    folder_->setFocusPolicy(Qt::ClickFocus);
    QPushButton* browse = makeDialogButton("Browse...");
    browse->setAutoDefault(false);
    connect(browse, &QPushButton::clicked, this, [this] {
        const QString chosen = Dialogs::existingFolder(this, windowTitle(), folder());
        if (!chosen.isEmpty()) folder_->setText(chosen);
    });

    auto* layout = new QGridLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->setSpacing(10);
    layout->addWidget(new QLabel("Click on the \"Browse\" button if you want to choose another directory.\n"
                                 "By default the files contained in your Zephora folder will be replaced...\n\n"
                                 "Click OK to start the synchro process (this may take some minutes)."),
                      0, 0, 1, 2);
    layout->addWidget(folder_, 1, 0);
    layout->addWidget(browse, 1, 1);
    layout->addLayout(makeOkCancelRow(*this), 2, 0, 1, 2);
}

QString CSynchroDlg::folder() const
{
    return folder_->text();
}

} // namespace zephora
