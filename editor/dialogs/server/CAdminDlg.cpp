#include "editor/dialogs/server/CAdminDlg.h"

#include "editor/context/EditorContext.h"
#include "editor/dialogs/server/CSearchZFLDlg.h"
#include "editor/dialogs/server/CSendLibDlg.h"
#include "support/dialogs/Dialogs.h"

#include <QCheckBox>
#include <QGroupBox>
#include <QPushButton>
#include <QVBoxLayout>

namespace zephora {

CAdminDlg::CAdminDlg(EditorContext& context, QWidget* parent)
    : QDialog(parent), context_(context), uploader_(context, this)
{
    setWindowTitle("Admin ZFL");
    const bool isBound = uploader_.prepare();
    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    const auto addGroup = [layout](QString title) {
        auto* group = new QGroupBox(title.replace('&', "&&"));
        layout->addWidget(group);
        return new QVBoxLayout(group);
    };
    const auto addButton = [this](QLayout* group, const char* text, bool enabled, auto handler) {
        auto* button = new QPushButton(text);
        button->setAutoDefault(false);
        button->setEnabled(enabled);
        group->addWidget(button);
        connect(button, &QPushButton::clicked, this, handler);
    };

    auto* certified = new QCheckBox(kCertifiedText);
    certified->setChecked(context.login.certifiedLibrary);
    connect(certified, &QCheckBox::toggled, this, [this](bool on) { context_.login.certifiedLibrary = on; });

    QLayout* send =
        addGroup(isBound ? QString("Send Library (%1)").arg(context.activeDocument()->title()) : "Send Library");
    addButton(send, "Send by email", uploader_.canSend(), [this, certified] {
        uploader_.sendByEmail();
        certified->setChecked(context_.login.certifiedLibrary);
    });
    addButton(send, "Send to the server", uploader_.canSend(), [this] { uploader_.sendToServer(); });
    send->addWidget(certified);
    QLayout* receive = addGroup("Receive Library");
    addButton(receive, "Search ZFL", isBound, [this] { OnSearchLibrary(); });
    addButton(receive, "Synchro ZFL", isBound, [this] { uploader_.synchronize(); });
}

void CAdminDlg::OnSearchLibrary()
{
    CSearchZFLDlg dialog(context_, this);
    connect(&dialog, &CSearchZFLDlg::libraryDownloaded, this, &CAdminDlg::libraryDownloaded);
    Dialogs::exec(dialog);
}

} // namespace zephora
