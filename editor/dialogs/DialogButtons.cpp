#include "editor/dialogs/DialogButtons.h"

#include "editor/support/Words.h"

#include <QBoxLayout>
#include <QDialog>
#include <QPushButton>

namespace zephora {

QPushButton* makeDialogButton(const QString& text)
{
    auto* button = new QPushButton(text);
    button->setMinimumSize(button->sizeHint().expandedTo({80, 25}));
    return button;
}

QLayout* makeOkCancelRow(QDialog& dialog)
{
    QPushButton* const ok = makeDialogButton(getWordText(Word::Ok));
    QPushButton* const cancel = makeDialogButton(getWordText(Word::Cancel));
    ok->setParent(&dialog);
    ok->setDefault(true);
    QObject::connect(ok, &QPushButton::clicked, &dialog, &QDialog::accept);
    QObject::connect(cancel, &QPushButton::clicked, &dialog, &QDialog::reject);

    auto* row = new QHBoxLayout;
    row->setSpacing(10);
    row->addStretch();
    row->addWidget(ok);
    row->addWidget(cancel);
    return row;
}

} // namespace zephora
