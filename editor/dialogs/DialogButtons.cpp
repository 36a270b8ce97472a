/*
 * Builds the buttons of a dialog and wires OK and Cancel to its accept and reject, so a dialog
 * that overrides accept() has its own version called.
 */
#include "editor/dialogs/DialogButtons.h"

#include "editor/support/Words.h"

#include <QBoxLayout>
#include <QDialog>
#include <QPushButton>

namespace zephora {

QPushButton* makeDialogButton(const QString& text)
{
    auto* button = new QPushButton(text);
    // A text that needs 130 pixels gets 130; one that needs 50 gets 80.
    button->setMinimumSize(button->sizeHint().expandedTo({80, 25}));
    return button;
}

QLayout* makeOkCancelRow(QDialog& dialog)
{
    return makeOkCancelRow(dialog, getWordText(Word::Ok), getWordText(Word::Cancel));
}

QLayout* makeOkCancelRow(QDialog& dialog, const QString& okText, const QString& cancelText)
{
    QPushButton* const ok = makeDialogButton(okText);
    QPushButton* const cancel = makeDialogButton(cancelText);
    // setDefault() registers the button with the dialog that it finds among its parents, so the
    // parent has to be set first.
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
